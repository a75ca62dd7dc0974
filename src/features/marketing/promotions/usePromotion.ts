/*
 * Backs the page that edits one promotion. An `active_id` in the page's query loads an existing
 * promotion; without one, or with 0, the form starts blank and saving creates a promotion. One
 * form object runs through everything: the loaded record fills it, the page and the functions here
 * change it, `promotionFaults` checks it and `storedPromotion` turns it into the request.
 */
import { computed } from 'vue'
import { checkActive, setActive } from '@/api/marketing'
import { locale, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { firstFree, priorityTaken } from '@/shared/campaign/schedule'
import { checksOf } from '@/shared/page/formFault'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { toast } from '@/ui/notice'
import { useOfferQuestion } from './useOfferQuestion'
import { pickPromotionGoods } from './pickPromotionGoods'
import { ranges } from '../ranges'
import { blankPromotion, promotionFaults, promotionMerges, readPromotion, storedPromotion } from './promotionForm'

export function usePromotion() {
  const query = usePageQuery()
  const active_id = query.number('active_id') ?? 0
  const isNew = !active_id
  const taken = query.list('has_priority') ?? []
  // The promotion list passes `has_priority` only when it adds a promotion. On an edit from there
  // `taken` is empty, so a clash of priorities shows up only when the server refuses the save.
  const typed = useForm({ ...blankPromotion(), priority: firstFree(taken) }, promotionMerges)
  const form = typed.values
  const { scroll, foot, faults, save } = useEditor({
    form: typed,
    load: () => checkActive({ active_id }),
    fill: readPromotion,
    isNew,
    called: () => form.name,
    may: isNew ? 'activityAdd' : 'activityEdit',
    ...(!isNew && { record: ['promotion', active_id] }),
  })

  const question = useOfferQuestion(typed)
  const inTenths = computed(() => locale.value === 'zh')

  /** Switches from communities to machines. The user then has to choose the machines, and goods that they sell. */
  function chooseMachines() {
    // Replaces range, ids and goods together, because ids of communities mean nothing as machines.
    // If the range is already machines, the selection stays.
    if (form.targets.range !== ranges.machines) form.targets = { range: ranges.machines, ids: [], goods: [] }
  }
  async function pickGoods() {
    const { targets } = form
    if (!targets.ids.length) return toast(t('pages.machine.selectMachineTip'), { duration: 2000 })
    const goods = await pickPromotionGoods({ targets, goods: targets.goods })
    // Without a result the earlier goods stay.
    if (goods) form.targets.goods = goods
  }

  const confirm = () =>
    save({
      checks: () => checksOf(promotionFaults(form, { taken, inTenths: inTenths.value })),
      question,
      indicator: 'mask',
      send: () => setActive({ active_id, active_agent_id: agent.agent_info.agent_id, ...storedPromotion(form) }),
      creates: isNew,
      done: { text: t('tips.addSuccess'), icon: 'success', duration: 1500 },
      // `taken` can be out of date by the time of the save, so the server's refusal gets its own
      // message.
      refused: msg => t(msg === priorityTaken ? 'pages.market.sequenceTip' : 'tips.operateError'),
      backAfter: 700,
    })

  return { form, inTenths, scroll, foot, faults, chooseMachines, pickGoods, confirm }
}
