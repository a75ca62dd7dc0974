import { computed } from 'vue'
import { changeRecharge, getRechargeList, getVipCardList, type RechargePlan } from '@/api/members'
import { mapped, orNone, type Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { inSameGroup } from '@/api/request'
import { minus } from '@/domain/money'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import type { GivenCoupon } from '@/shared/coupons/pickCoupons'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { byMeaning, byRows, type Merge } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { useLevelChoice } from '../useLevelChoice'
import { amountsOf, type PlanAmounts } from './planAmounts'
import { couponIds, readGivenCoupons } from './readGivenCoupons'

/** Values that depend on each other share a field, to be merged together. */
interface PlanForm {
  title: string
  amounts: PlanAmounts
  level: { isGiven: boolean; id: Id }
  coupons: { areGiven: boolean; given: readonly GivenCoupon[] }
}
const blank: PlanForm = {
  title: '',
  amounts: { paid: '', credited: '' },
  level: { isGiven: false, id: 0 },
  coupons: { areGiven: false, given: [] },
}
const mergedGiven = byRows<GivenCoupon>(({ coupon_id }) => coupon_id)
/** Merges coupon by coupon. While `areGiven` is false, `given` keeps the coupons in case the user switches them on again. */
const mergedCoupons: Merge<PlanForm['coupons']> = (mine, base, theirs) => {
  const givenIn = ({ areGiven, given }: PlanForm['coupons']) => (areGiven ? given : [])
  const all = mergedGiven(givenIn(mine), givenIn(base), givenIn(theirs))
  const isToggled = mine.areGiven !== base.areGiven
  const areGiven = isToggled ? mine.areGiven : theirs.areGiven || all.length > 0
  return { areGiven, given: areGiven ? all : (isToggled ? mine : theirs).given }
}
const newPlan = 0
const leastPaid = 0.02

interface ReadPlan {
  plan: RechargePlan
  /** Missing until the coupons have loaded. */
  coupons?: readonly GivenCoupon[]
}

export function useRechargePlan() {
  const old = usePageQuery().json<RechargePlan>('recharge_item')
  const typed = useForm(blank, { level: byMeaning(({ isGiven, id }) => isGiven && id), coupons: mergedCoupons })
  const form = typed.values
  const levelId = computed({ get: () => form.level.id, set: id => (form.level.id = id) })
  const level = useLevelChoice(levelId, () => orNone(getVipCardList({ state: 1 }), []))
  void level.read()

  async function load(): Promise<Answer<ReadPlan>> {
    const ask = inSameGroup()
    const found = handedRow(old!, 'recharge_id', await getRechargeList())
    if (!found.ok) return found
    const plan = found.value
    return mapped(await ask(() => readGivenCoupons(couponIds(plan.recharge_coupon_id))), coupons => ({ plan, coupons }))
  }
  const { value, scroll, foot, faults, save } = useEditor({
    form: typed,
    load,
    fill: ({ plan, coupons }: ReadPlan) => ({
      title: plan.recharge_title || '',
      amounts: amountsOf(plan),
      level: { isGiven: Number(plan.recharge_level_id) > 0, id: plan.recharge_level_id || 0 },
      ...(coupons && { coupons: { areGiven: coupons.length > 0, given: coupons } }),
    }),
    handed: old && { plan: old },
    isNew: !old,
    called: () => form.title,
    may: 'rechargePlan',
    ...(old && { record: ['recharge', old.recharge_id] }),
  })
  function checks() {
    const { paid, credited } = form.amounts
    return [
      !form.title && { text: t('pages.refund.rechargePlanNameTip'), at: 'title' },
      paid === '' && { text: t('pages.refund.rechargePlanTip3'), at: 'paid' },
      Number(paid) < leastPaid && { text: t('pages.refund.manRechargeMoneyTip', { money: leastPaid }), at: 'paid' },
      credited === '' && { text: t('pages.market.amountReceivedTip'), at: 'credited' },
      Number(paid) > Number(credited) && { text: t('pages.refund.rechargePlanTip4'), at: 'credited' },
      form.level.isGiven &&
        !Number(level.toSave()) && { text: t('own.select', [t('own.vipDetail.memberLevel')]), at: 'level' },
      form.coupons.areGiven &&
        !form.coupons.given.length && { text: t('own.newUserGiftDetail.couponTip'), at: 'coupons' },
    ]
  }
  const confirm = () =>
    save({
      checks,
      indicator: 'mask',
      send: () =>
        changeRecharge({
          recharge_id: old?.recharge_id ?? newPlan,
          recharge_title: form.title,
          recharge_money: Number(form.amounts.paid),
          recharge_free: minus(form.amounts.credited, form.amounts.paid),
          card_id: form.level.isGiven ? level.toSave() : 0,
          coupon_id: form.coupons.areGiven ? form.coupons.given.map(({ coupon_id }) => coupon_id).join() : '',
        }),
      creates: !old,
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })
  return {
    form,
    level,
    /** Whether the plan's coupons have loaded, so that they can be changed. */
    hasCoupons: computed(() => !old || value.value !== undefined),
    scroll,
    foot,
    faults,
    confirm,
  }
}
