import { endsBeforeStart, storedDays } from '@/shared/campaign/schedule'
import type { FormFault, FormFaults } from '@/shared/page/formFault'
import type { Range } from '@/domain/period'

/** A new coupon in its editor. Amounts are texts, '' for none. */
export interface CouponForm {
  title: string
  isOffline: boolean
  /** The money off. */
  off: string
  /** It needs a minimum order. */
  hasThreshold: boolean
  threshold: string
  /** Valid for `days` after receipt instead of for `period`. */
  afterReceipt: boolean
  /** An empty day is today. */
  period: Range
  days: string
  total: string
  limit: Limit
}
/** The most coupons per person. */
interface Limit {
  isLimited: boolean
  count: string
}
export const blankCoupon = (): CouponForm => ({
  title: '',
  isOffline: false,
  off: '',
  hasThreshold: true,
  threshold: '',
  afterReceipt: false,
  period: { first: '', last: '' },
  days: '',
  total: '',
  limit: { isLimited: true, count: '' },
})
const daysOf = ({ afterReceipt, period }: CouponForm) => ({ limited: !afterReceipt, ...period })

export const limitFault = ({ isLimited, count }: Limit): FormFault<'limit'> | false =>
  isLimited && Number(count) < 1 && { at: 'limit', text: 'pages.market.everyoneLimitReciveTip' }

/** The errors, in the order of the page. */
export function couponFaults(coupon: CouponForm): FormFaults<keyof CouponForm> {
  const { title, off, hasThreshold, threshold, afterReceipt, days, total } = coupon
  return [
    !title && { at: 'title', text: 'pages.market.couponNameTip' },
    Number(off) <= 0 && { at: 'off', text: 'pages.market.discoountSetTip' },
    hasThreshold && !threshold && { at: 'threshold', text: 'pages.market.activityThresholdTip' },
    hasThreshold && Number(threshold) < Number(off) && { at: 'threshold', text: 'pages.market.discountTip2' },
    endsBeforeStart(daysOf(coupon)) && { at: 'period', text: 'pages.market.useTimeTip' },
    afterReceipt && Number(days) < 1 && { at: 'period', text: 'pages.market.validWithinDaysTip' },
    Number(total) < 1 && { at: 'total', text: 'pages.market.issuedTip' },
    limitFault(coupon.limit),
  ]
}

/** The server's fields. */
export function newCoupon(coupon: CouponForm) {
  const [time_start, time_end] = storedDays(daysOf(coupon))
  return {
    title: coupon.title,
    online: coupon.isOffline ? 1 : 0,
    cycle: coupon.afterReceipt ? Number(coupon.days) : 0,
    time_start,
    time_end,
    door: coupon.hasThreshold ? Number(coupon.threshold) : 0,
    discount: Number(coupon.off),
    num: Number(coupon.total),
    limit: storedLimit(coupon.limit),
  }
}
export const storedLimit = ({ isLimited, count }: Limit): number => (isLimited ? Number(count) : 0)
