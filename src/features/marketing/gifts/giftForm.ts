import type { ActivityDetail } from '@/api/marketing'
import { amountOf } from '@/domain/prices'
import { endsBeforeStart, freeDays, readDays, storedDays, type Span } from '@/shared/campaign/schedule'
import type { GivenCoupon } from '@/shared/coupons/pickCoupons'
import type { FormFaults } from '@/shared/page/formFault'
import { assertKind } from '../assertKind'
import { ranges, type Targets } from '../ranges'
import { areTimesMissing, readTimes, storedTimes, type Times } from '../times'

/** The server's numbers for thresholds of gifts. Promotions have others. */
export const thresholds = { none: 1, money: 3, pieces: 4 } as const
export type Threshold = (typeof thresholds)[keyof typeof thresholds]

/** Values that depend on each other share a field, to be merged together. */
export interface GiftForm {
  title: string
  days: Span
  /** Machines. Stored communities are kept, but can't be chosen here. */
  targets: Targets
  coupons: readonly GivenCoupon[]
  /** The minimum purchase. Only gifts after a purchase have this and `times`. */
  threshold: {
    /** 0: the stored kind isn't offered here. */ kind: Threshold | 0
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

/** The amount of the chosen threshold. */
export const leastOf = ({ kind, money, pieces }: GiftForm['threshold']): number =>
  Number({ 0: 0, [thresholds.none]: 0, [thresholds.money]: money, [thresholds.pieces]: pieces }[kind])

/** The server's fields, without id, owner and type. */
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

/** The errors, in the order of the page. An amount of 0 is an error: it would mean no threshold or no limit. */
export function giftFaults(
  { title, days, targets, coupons, threshold, times }: GiftForm,
  isPaid: boolean,
): FormFaults<keyof GiftForm> {
  const least = { 0: Infinity, [thresholds.none]: 0, [thresholds.money]: 0.01, [thresholds.pieces]: 1 }[threshold.kind]
  return [
    !title && { at: 'title', text: 'pages.market.activityNameTip' },
    isPaid && leastOf(threshold) < least && { at: 'threshold', text: 'pages.market.activityThresholdTip' },
    endsBeforeStart(days) && { at: 'days', text: 'pages.advertisement.dateTip' },
    isPaid && areTimesMissing(times) && { at: 'times', text: 'pages.market.joinCountTip' },
    !targets.ids.length && { at: 'targets', text: 'pages.machine.selectMachineTip' },
    !coupons.length && { at: 'coupons', text: 'own.newUserGiftDetail.couponTip' },
  ]
}
