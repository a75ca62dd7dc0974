import type { CouponRecord } from '@/api/marketing'
import { definePicker } from '../page/definePicker'

/** A coupon to give away. One that is given twice is in the list twice. */
export type GivenCoupon = Pick<CouponRecord, 'coupon_id' | 'coupon_title'>

/** The most coupons in a gift, repeats included. */
export const mostCoupons = 15

const picker = definePicker<{ chosen: readonly GivenCoupon[] }, readonly GivenCoupon[]>(
  '/managementItem_12/coupon/coupon?recharge_gift=1',
)

/** Lets the user pick coupons. Undefined if he goes back. Coupons chosen before keep their order and repeats; new ones follow. */
export const pickCoupons = picker.pick
/** For the picker's page. */
export const useCouponPick = picker.useGiven
