import type { PageLoaders } from '@/navigation/pageStack'

export const marketingPages = {
  'managementItem_12/coupon/coupon': () => import('./coupons/CouponsPage.vue'),
  'managementItem_12/coupon/couponStock': () => import('./coupons/CouponStockPage.vue'),
  'managementItem_12/couponAdd/couponAdd': () => import('./coupons/CouponPage.vue'),
} satisfies Partial<PageLoaders>
