import { checkCoupon } from '@/api/marketing'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import type { GivenCoupon } from '@/shared/coupons/pickCoupons'

/** The ids of a plan's coupons. Empty or 0 means none. */
export const couponIds = (joined: unknown): string[] =>
  String(joined ?? '')
    .split(',')
    .filter(id => Number(id))

/**
 * Loads the coupons with these ids, in the same order, with duplicates. One that the server refuses may still exist, so it stays,
 * named by its id.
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
  const value = ids.map(coupon_id => ({
    coupon_id,
    coupon_title: titles.get(coupon_id) ?? t('own.named.number', [coupon_id]),
  }))
  return { ok: true, value, msg: '', body: undefined }
}
