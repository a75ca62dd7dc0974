import type { PageLoaders } from '@/navigation/pageStack'

export const marketingPages = {
  'managementItem_12/coupon/coupon': () => import('./coupons/CouponsPage.vue'),
  'managementItem_12/coupon/couponStock': () => import('./coupons/CouponStockPage.vue'),
  'managementItem_12/couponAdd/couponAdd': () => import('./coupons/CouponPage.vue'),
  'managementItem_12/salesPromotion/salesPromotion': () => import('./promotions/PromotionsPage.vue'),
  'managementItem_12/salesPromotionAdd/salesPromotionAdd': () => import('./promotions/PromotionPage.vue'),
  'managementItem_12/salesPromotionAdd/salesSelectGoods': () => import('./promotions/PromotionGoodsPage.vue'),
} satisfies Partial<PageLoaders>
