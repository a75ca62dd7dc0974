import type { ActivityDetail } from '@/api/marketing'

/**
 * An address can open a promotion in the editor of gifts, or the reverse, and a save would convert it. The record doesn't tell its
 * kind, but only promotions have goods, and only gifts coupons.
 */
export function assertKind(kind: 'promotion' | 'gift', { goods, coupon }: ActivityDetail): void {
  const hasGoods = goods.some(Number)
  const isOther = kind === 'gift' ? hasGoods && !coupon.length : coupon.length && !hasGoods
  if (isOther) throw new TypeError(`this is no ${kind}`)
}
