/*
 * Maps the page paths of the marketing section to functions that import their components when
 * called. The `newUserGift` and `payGift` paths share `GiftsPage` and `GiftPage`, so a change to
 * either component affects both.
 */
import type { PageLoaders } from '@/navigation/pageStack'

/**
 * `satisfies` checks the entries against `PageLoaders` but keeps the exact keys in the type.
 * `Partial` lets the object cover just some of the paths.
 */
export const marketingPages = {
  'managementItem_12/coupon/coupon': () => import('./coupons/CouponsPage.vue'),
  'managementItem_12/coupon/couponStock': () => import('./coupons/CouponStockPage.vue'),
  'managementItem_12/couponAdd/couponAdd': () => import('./coupons/CouponPage.vue'),
  'managementItem_12/salesPromotion/salesPromotion': () => import('./promotions/PromotionsPage.vue'),
  'managementItem_12/salesPromotionAdd/salesPromotionAdd': () => import('./promotions/PromotionPage.vue'),
  'managementItem_12/salesPromotionAdd/salesSelectGoods': () => import('./promotions/PromotionGoodsPage.vue'),
  'managementItem_12/newUserGift/newUserGift': () => import('./gifts/GiftsPage.vue'),
  'managementItem_12/newUserGift/newUserGiftDetail': () => import('./gifts/GiftPage.vue'),
  'managementItem_12/payGift/payGift': () => import('./gifts/GiftsPage.vue'),
  'managementItem_12/payGift/payGiftDetail': () => import('./gifts/GiftPage.vue'),
} satisfies Partial<PageLoaders>
