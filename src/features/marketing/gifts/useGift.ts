/*
 * Backs the editor shared by both kinds of gift, with the page's path deciding which one it is.
 * `readGift` turns the stored record into the form, `giftFaults` checks it, and `storedGift` turns
 * it back into fields for the server.
 */
import { checkActive, setActive } from '@/api/marketing'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { mergedSpan } from '@/shared/campaign/schedule'
import { checksOf } from '@/shared/page/formFault'
import { useEditor } from '@/shared/page/useEditor'
import { byKind, byMeaning, byIds, byRows, inParts } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { effectiveLimit } from '../times'
import { blankGift, giftFaults, leastOf, readGift, storedGift } from './giftForm'
import { giftKinds, useGiftKind } from './giftKind'

export function useGift() {
  const { type } = useGiftKind()
  const isPaid = type === giftKinds.paid.type
  const active_id = usePageQuery().number('active_id') ?? 0
  const isNew = !active_id
  // Threshold and times are compared by what they mean: with kind 3, money '2' and pieces '5',
  // only 3 and 2 count. Targets go by range first, because the same id can be a machine or a
  // community.
  const typed = useForm(blankGift(), {
    days: mergedSpan,
    threshold: byMeaning(threshold => [threshold.kind, leastOf(threshold)]),
    times: byMeaning(effectiveLimit),
    targets: byKind(({ range }) => range, inParts({ ids: byIds })),
    coupons: byRows(({ coupon_id }) => coupon_id),
  })
  const form = typed.values
  const { scroll, foot, faults, save } = useEditor({
    form: typed,
    load: () => checkActive({ active_id }),
    fill: readGift,
    isNew,
    called: () => form.title,
    may: isNew ? 'activityAdd' : 'activityEdit',
    ...(!isNew && { record: ['gift', active_id] }),
  })
  const confirm = () =>
    save({
      checks: () => checksOf(giftFaults(form, isPaid)),
      indicator: 'mask',
      // Reads the form only when called, so the request carries values merged in until then.
      send: () =>
        setActive({ active_id, active_agent_id: agent.agent_info.agent_id, type, ...storedGift(form, isPaid) }),
      creates: isNew,
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })
  return { isPaid, form, scroll, foot, faults, confirm }
}
