import { checkCoupon } from '@/api/marketing'
import type { Answer } from '@/api/operation'
import type { GivenCoupon } from '@/shared/coupons/pickCoupons'

/** The ids of a plan's coupons; empty or 0: none. */
export const couponIds = (joined: unknown): string[] =>
  String(joined ?? '')
    .split(',')
    .filter(id => Number(id))

/**
 * The coupons with these ids, in their order and with their repeats. One that the server refuses is gone; when a reply is lost,
 * nobody knows, and none of them is given.
 */
export async function readGivenCoupons(ids: readonly string[]): Promise<Answer<readonly GivenCoupon[]>> {
  const titles = new Map<string, string>()
  const answers = await Promise.all(
    [...new Set(ids)].map(async coupon_id => {
      const answer = await checkCoupon({ coupon_id })
      if (answer.ok) titles.set(coupon_id, answer.value.coupon_title)
      return answer
    }),
  )
  const lost = answers.find(answer => answer.lost)
  if (lost && !lost.ok) return lost
  const value = ids.flatMap(coupon_id => {
    const coupon_title = titles.get(coupon_id)
    return coupon_title === undefined ? [] : { coupon_id, coupon_title }
  })
  return { ok: true, value, msg: '', body: undefined }
}
