import { computed, toRef } from 'vue'
import { changeRecharge, getRechargeList, getVipCardList, type RechargePlan } from '@/api/members'
import { mapped, orNone, type Answer } from '@/api/operation'
import type { Amount, Id } from '@/api/records'
import { continued } from '@/api/request'
import { minus, plus } from '@/domain/money'
import { typedNumber } from '@/domain/numbers'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import type { GivenCoupon } from '@/shared/coupons/pickCoupons'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { useLevelChoice } from '../useLevelChoice'
import { couponIds, readGivenCoupons } from './readGivenCoupons'

interface PlanForm {
  title: string
  /** What a member pays, and what he gets for it. */
  paid: Amount
  credited: Amount
  givesLevel: boolean
  level: Id
  givesCoupons: boolean
  coupons: readonly GivenCoupon[]
}
const blank: PlanForm = {
  title: '',
  paid: '',
  credited: '',
  givesLevel: false,
  level: 0,
  givesCoupons: false,
  coupons: [],
}
const newPlan = 0
const leastPaid = 0.02

/** A stored amount. 0 is one; what is missing or no number, such as "1,000.00", has to be typed anew. */
const known = (stored: Amount | null | undefined): Amount => typedNumber(stored ?? '') ?? ''
/** Without one of the two nobody knows it. */
const creditedBy = ({ recharge_money, recharge_free }: Partial<RechargePlan>): Amount => {
  const [paid, free] = [known(recharge_money), known(recharge_free)]
  return paid === '' || free === '' ? '' : plus(paid, free)
}

interface ReadPlan {
  plan: RechargePlan
  /** Missing until they were read. */
  coupons?: readonly GivenCoupon[]
}

/** A new recharge plan, or the one that the address brings, as the list has it by now. */
export function useRechargePlan() {
  const old = usePageQuery().json<RechargePlan>('recharge_item')
  const { values: form, take } = useForm(blank)
  const level = useLevelChoice(toRef(form, 'level'), () => orNone(getVipCardList({ state: 1 }), []))
  void level.read()

  async function load(): Promise<Answer<ReadPlan>> {
    const ask = continued()
    const found = handedRow(old!, 'recharge_id', await getRechargeList())
    if (!found.ok) return found
    const plan = found.value
    return mapped(await ask(() => readGivenCoupons(couponIds(plan.recharge_coupon_id))), coupons => ({ plan, coupons }))
  }
  const { value, scroll, foot, faults, save } = useEditor<ReadPlan>({
    load,
    fill: ({ plan, coupons }) =>
      take({
        title: plan.recharge_title || '',
        paid: known(plan.recharge_money),
        credited: creditedBy(plan),
        givesLevel: Number(plan.recharge_level_id) > 0,
        level: plan.recharge_level_id || 0,
        givesCoupons: couponIds(plan.recharge_coupon_id).length > 0,
        ...(coupons && { coupons }),
      }),
    handed: old && { plan: old },
    isNew: !old,
    may: 'rechargePlan',
    ...(old && { about: ['recharge', old.recharge_id] }),
  })
  const confirm = () =>
    save({
      checks: () => [
        !form.title && { text: t('pages.refund.rechargePlanNameTip'), at: 'title' },
        form.paid === '' && { text: t('pages.refund.rechargePlanTip3'), at: 'paid' },
        Number(form.paid) < leastPaid && {
          text: t('pages.refund.manRechargeMoneyTip', { money: leastPaid }),
          at: 'paid',
        },
        form.credited === '' && { text: t('pages.market.amountReceivedTip'), at: 'credited' },
        Number(form.paid) > Number(form.credited) && { text: t('pages.refund.rechargePlanTip4'), at: 'credited' },
        form.givesLevel &&
          !Number(level.toSave()) && { text: t('own.select', [t('own.vipDetail.memberLevel')]), at: 'level' },
      ],
      indicator: 'mask',
      send: () =>
        changeRecharge({
          recharge_id: old?.recharge_id ?? newPlan,
          recharge_title: form.title,
          recharge_money: Number(form.paid),
          recharge_free: minus(form.credited, form.paid),
          card_id: form.givesLevel ? level.toSave() : 0,
          coupon_id: form.givesCoupons ? form.coupons.map(({ coupon_id }) => coupon_id).join() : '',
        }),
      makes: !old,
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })
  return {
    form,
    level,
    /** Before each coupon was read, none can be chosen. */
    hasCoupons: computed(() => !old || value.value !== undefined),
    scroll,
    foot,
    faults,
    confirm,
  }
}
