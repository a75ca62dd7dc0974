/*
 * Turns a coupon's stored state into a text key, with the ended state handled here and the others
 * by `stateName`.
 */
import type { CouponRecord } from '@/api/marketing'
import type { TextKey } from '@/language'
import { stateName } from '@/shared/campaign/states'

/** Whether the operator has ended the coupon. */
export const isEnded = ({ coupon_state }: CouponRecord): boolean => Number(coupon_state) === 5

/**
 * The ended state is tested first, so `stateName` isn't asked about a 5.
 */
export const couponState = (coupon: CouponRecord): TextKey | undefined =>
  isEnded(coupon) ? 'pages.market.ended' : stateName(coupon.coupon_state)
