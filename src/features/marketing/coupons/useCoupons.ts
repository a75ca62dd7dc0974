import { getCouponListNew } from '@/api/marketing'
import { onPageShow } from '@/navigation/pageStack'
import { usePagedList } from '@/shared/page/usePagedList'
import { dayFields, dayRow } from '@/shared/period/days'

/** The first tab shows all coupons, each other tab the state of its position. Ended coupons have none. */
export function useCoupons({ firstTab }: { firstTab?: number | undefined }) {
  const list = usePagedList({
    filter: () => [dayRow()],
    ask: (keyword, _, days) => ({ keyword, ...dayFields(days) }),
    load: (page, asked) => getCouponListNew({ ...asked, page }),
    endsOn: 'empty',
    idOf: coupon => coupon.coupon_id,
    inTab: ({ coupon_state }, tab) => !tab || Number(coupon_state) === tab,
    firstTab,
  })
  onPageShow(() => void list.reload())
  return list
}
