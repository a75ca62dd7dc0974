import type { ActivityDetail } from '@/api/marketing'

/**
 * An address can name a promotion for the editor of gifts, and the other way round: a save would make one of the other. The
 * record doesn't say what it is, but only a promotion has goods, and only a gift coupons.
 */
export function assertKind(kind: 'promotion' | 'gift', { goods, coupon }: ActivityDetail): void {
  const hasGoods = goods.some(Number)
  const isOther = kind === 'gift' ? hasGoods && !coupon.length : coupon.length && !hasGoods
  if (isOther) throw new TypeError(`this is no ${kind}`)
}
