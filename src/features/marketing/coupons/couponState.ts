import type { CouponRecord } from '@/api/marketing'
import type { TextKey } from '@/language'
import { stateName } from '@/shared/campaign/states'

/** Nobody can get it any more. Beside this a coupon has the states of a promotion. */
export const isEnded = ({ coupon_state }: CouponRecord): boolean => Number(coupon_state) === 5

export const couponState = (coupon: CouponRecord): TextKey | undefined =>
  isEnded(coupon) ? 'pages.market.ended' : stateName(coupon.coupon_state)
