import type { ActivityDetail } from '@/api/marketing'

/**
 * Throws if the address has opened a promotion in the editor of gifts, or the reverse, since a save would convert it. The record
 * doesn't tell its kind, but only promotions have goods, and only gifts have coupons.
 */
export function assertKind(kind: 'promotion' | 'gift', { goods, coupon }: ActivityDetail): void {
  const hasGoods = goods.some(Number)
  const isOther = kind === 'gift' ? hasGoods && !coupon.length : coupon.length && !hasGoods
  if (isOther) throw new TypeError(`this is no ${kind}`)
}
