/*
 * Combines the coupons chosen earlier with those marked in the loaded list. The marks start from
 * the earlier ids, `chosen` follows from the marks, and both the count and `confirm` read
 * `chosen`.
 */
import { computed, type Ref } from 'vue'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { mostCoupons, useCouponPick, type GivenCoupon } from '@/shared/coupons/pickCoupons'
import { useMarks } from '@/shared/page/useMarks'
import { toast } from '@/ui/notice'

/** Chooses coupons for another page. Those chosen before stay, with duplicates, until the user deselects them. */
export function useCouponChoice(loaded: Readonly<Ref<readonly GivenCoupon[]>>) {
  const { given, choose } = useCouponPick()
  const before = given?.chosen ?? []
  const marks = useMarks<GivenCoupon>(coupon => coupon.coupon_id)
  marks.start(before.map(coupon => coupon.coupon_id))

  const repeatsOf = ({ coupon_id }: GivenCoupon) => before.filter(one => sameId(one.coupon_id, coupon_id)).length
  // Earlier coupons come first, even if they aren't loaded, and a loaded one is added only if it
  // isn't among them. With 1,1 from before and 1 and 2 marked, the result is 1,1,2.
  const chosen = computed(() => [
    ...before.filter(marks.has),
    ...marks
      .rows(loaded.value)
      .filter(coupon => !repeatsOf(coupon))
      .map(({ coupon_id, coupon_title }) => ({ coupon_id, coupon_title })),
  ])
  // Duplicates count towards the limit. Above it, the marks stay as they are.
  function confirm() {
    if (chosen.value.length <= mostCoupons) return choose(chosen.value)
    toast(t('pages.refund.maxSelectCouponTip', { num: mostCoupons }), { duration: 2000 })
  }
  return {
    count: computed(() => chosen.value.length),
    has: marks.has,
    toggle: marks.toggle,
    /** How often a selected coupon had been chosen before. */
    times: (coupon: GivenCoupon) => (marks.has(coupon) ? repeatsOf(coupon) : 0),
    confirm,
  }
}
