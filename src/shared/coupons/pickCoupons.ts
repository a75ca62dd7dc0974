import type { CouponRecord } from '@/api/marketing'
import { definePicker } from '../page/definePicker'

/** A coupon that is given away; what gives it several times holds it as often. */
export type GivenCoupon = Pick<CouponRecord, 'coupon_id' | 'coupon_title'>

/** The most that can be chosen, repeats included. */
export const mostCoupons = 15

const picker = definePicker<{ /** What is given already. */ chosen: readonly GivenCoupon[] }, readonly GivenCoupon[]>(
  '/managementItem_12/coupon/coupon?recharge_gift=1',
)

/**
 * Lets the user choose coupons to give away; undefined when he comes back without. Those that were chosen before keep their
 * order and their repeats, and new ones follow.
 */
export const pickCoupons = picker.pick
/** For the page on which they are chosen. */
export const useCouponPick = picker.useGiven
