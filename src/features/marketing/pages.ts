import type { PageLoaders } from '@/navigation/pageStack'

export const marketingPages = {
  'managementItem_12/coupon/coupon': () => import('./coupons/CouponsPage.vue'),
} satisfies Partial<PageLoaders>
