import type { CouponRecord } from '@/api/marketing'
import { definePicker } from '../page/definePicker'

/** A coupon to give away. If it is given several times, it is in the list several times. */
export type GivenCoupon = Pick<CouponRecord, 'coupon_id' | 'coupon_title'>

/** The largest number of coupons in a gift, repeats included. */
export const mostCoupons = 15

const picker = definePicker<{ chosen: readonly GivenCoupon[] }, readonly GivenCoupon[]>(
  '/managementItem_12/coupon/coupon?recharge_gift=1',
)

/** Lets the user pick coupons; undefined if he goes back. Those chosen before keep their order and repeats, and new ones follow. */
export const pickCoupons = picker.pick
/** For the picker's page. */
export const useCouponPick = picker.useGiven
