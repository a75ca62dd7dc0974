import type { ActivityDetail } from '@/api/marketing'

/**
 * Throws if the activity is of the other kind, since a save would convert it. The server doesn't return the kind, but only
 * promotions have goods, and only gifts have coupons.
 */
export function assertKind(kind: 'promotion' | 'gift', { goods, coupon }: ActivityDetail): void {
  const hasGoods = goods.some(Number)
  const isOther = kind === 'gift' ? hasGoods && !coupon.length : coupon.length && !hasGoods
  if (isOther) throw new TypeError(`this is no ${kind}`)
}
