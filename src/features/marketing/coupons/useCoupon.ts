/*
 * Backs the page that creates a coupon or edits a stored one, depending on whether the page query
 * carries a `coupon_id`. The editor fills the form from the loaded record, `errors` judges what is
 * typed, and `confirm` sends either a whole new coupon or just title, added number and limit.
 */
import { computed } from 'vue'
import { createCoupon, getCouponInfo, updateCoupon } from '@/api/marketing'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { checksOf } from '@/shared/page/formFault'
import { useEditor } from '@/shared/page/useEditor'
import { byMeaning } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { readLimit } from '../times'
import { blankCoupon, couponFaults, limitFault, newCoupon, storedLimit } from './couponForm'

export function useCoupon() {
  const id = usePageQuery().number('coupon_id')
  const isNew = !id
  // The limit is compared by `isLimited && count`, so text left behind in a switched-off limit
  // doesn't count: off with '3' and off with '' both give false.
  const typed = useForm(
    { ...blankCoupon(), /** The number of coupons to add. */ added: '' },
    { limit: byMeaning(({ isLimited, count }) => isLimited && count) },
  )
  const form = typed.values
  const { value, scroll, foot, faults, save } = useEditor({
    form: typed,
    load: () => getCouponInfo({ id }),
    fill({ coupon_title, coupon_limit }) {
      const count = readLimit(coupon_limit === undefined ? '' : coupon_limit || 0) // null: no limit; missing: unknown
      return { title: coupon_title, limit: { isLimited: count !== undefined, count: count ?? '' } }
    },
    isNew,
    called: () => form.title,
    may: isNew ? 'couponAdd' : 'couponEdit',
    ...(!isNew && { record: ['coupon', id] }),
  })
  // For a stored coupon, an empty `added` is fine and adds none, but '0' is refused because it is
  // below 1.
  const errors = () =>
    isNew
      ? couponFaults(form)
      : [
          !form.title && ({ at: 'title', text: 'pages.market.couponNameTip' } as const),
          form.added !== '' && Number(form.added) < 1 && ({ at: 'added', text: 'pages.market.addNumTip' } as const),
          limitFault(form.limit),
        ]
  const confirm = () =>
    save({
      checks: () => checksOf(errors()),
      ...(!isNew && { question: question('common.change') }),
      indicator: 'mask',
      send: () =>
        isNew
          ? createCoupon(newCoupon(form))
          : updateCoupon({ id, title: form.title, num: form.added, limit: storedLimit(form.limit) }),
      // Adding coupons counts as creating, because repeating the request would add them again,
      // while a repeated title or limit changes nothing more.
      creates: () => isNew || form.added !== '',
      done: t('tips.setSuccess'),
      backAfter: 700,
    })
  return {
    isNew,
    /** An existing name can't be changed. */
    hasName: computed(() => Boolean(value.value?.coupon_title)),
    form,
    scroll,
    foot,
    faults,
    confirm,
  }
}
