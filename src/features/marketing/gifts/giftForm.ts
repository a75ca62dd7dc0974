import type { ActivityDetail } from '@/api/marketing'
import { amountOf } from '@/domain/prices'
import { areDaysTurned, freeDays, readDays, storedDays, type Span } from '@/shared/campaign/schedule'
import type { GivenCoupon } from '@/shared/coupons/pickCoupons'
import type { FormFaults } from '@/shared/page/formFault'
import { assertKind } from '../assertKind'
import { ranges, type Targets } from '../ranges'
import { areTimesMissing, readTimes, storedTimes, type Times } from '../times'

/** The kinds of threshold by the numbers under which gifts store them; promotions have others. */
export const thresholds = { none: 1, money: 3, pieces: 4 } as const
export type Threshold = (typeof thresholds)[keyof typeof thresholds]

/** A gift as its editor holds it. What only makes sense together is one field, so that half of it never changes alone. */
export interface GiftForm {
  title: string
  days: Span
  /** Machines; or communities, where it was made elsewhere. */
  targets: Targets
  coupons: readonly GivenCoupon[]
  /** What a purchase must come to; this and the next only for gifts after a purchase. */
  threshold: {
    /** 0: the stored one is none of these, and has to be chosen anew. */ kind: Threshold | 0
    money: string
    pieces: string
  }
  times: Times
}
export const blankGift = (): GiftForm => ({
  title: '',
  days: { ...freeDays, limited: true },
  targets: { range: ranges.machines, ids: [] },
  coupons: [],
  threshold: { kind: thresholds.none, money: '', pieces: '' },
  times: { isCounted: true, count: '', isDaily: false },
})

export function readGift(stored: ActivityDetail): GiftForm {
  assertKind('gift', stored)
  const kind = Object.values(thresholds).find(one => one === Number(stored.active_door_type)) ?? 0
  const least = String(amountOf(stored.active_door))
  return {
    title: stored.active_title,
    days: readDays(stored.active_time_start, stored.active_time_end),
    targets: { range: Number(stored.active_range) || ranges.machines, ids: stored.detail },
    coupons: stored.coupon,
    threshold: {
      kind,
      money: kind === thresholds.money ? least : '',
      pieces: kind === thresholds.pieces ? least : '',
    },
    times: readTimes(stored),
  }
}

/** What the chosen threshold comes to. */
export const leastOf = ({ kind, money, pieces }: GiftForm['threshold']): number =>
  Number({ 0: 0, [thresholds.none]: 0, [thresholds.money]: money, [thresholds.pieces]: pieces }[kind])

/** The fields by which the server keeps it, beside its id, owner and type. */
export function storedGift({ title, days, targets, coupons, threshold, times }: GiftForm, isPaid: boolean) {
  const [active_time_start, active_time_end] = storedDays(days)
  return {
    active_title: title,
    active_time_start,
    active_time_end,
    active_machine_id: targets.ids.join(),
    active_range: targets.range,
    coupon_id: coupons.map(({ coupon_id }) => coupon_id).join(),
    ...(isPaid && {
      active_door_type: threshold.kind,
      active_door: leastOf(threshold),
      ...storedTimes(times),
    }),
  }
}

/** What speaks against a gift, in the order of its page. A threshold or a limit of 0 would be none at all. */
export function giftFaults(
  { title, days, targets, coupons, threshold, times }: GiftForm,
  isPaid: boolean,
): FormFaults<keyof GiftForm> {
  const least = { 0: Infinity, [thresholds.none]: 0, [thresholds.money]: 0.01, [thresholds.pieces]: 1 }[threshold.kind]
  return [
    !title && { at: 'title', text: 'pages.market.activityNameTip' },
    isPaid && leastOf(threshold) < least && { at: 'threshold', text: 'pages.market.activityThresholdTip' },
    areDaysTurned(days) && { at: 'days', text: 'pages.advertisement.dateTip' },
    isPaid && areTimesMissing(times) && { at: 'times', text: 'pages.market.joinCountTip' },
    !targets.ids.length && { at: 'targets', text: 'pages.machine.selectMachineTip' },
    !coupons.length && { at: 'coupons', text: 'own.newUserGiftDetail.couponTip' },
  ]
}
