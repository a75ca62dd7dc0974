/*
 * Maps page paths to dynamic imports, so a page's code is loaded when its loader is called. Ad
 * plans and photos share `AdsPage` and `AdPage`, so a change to either component affects both.
 * `satisfies` checks the entries but keeps their exact keys.
 */
import type { PageLoaders } from '@/navigation/pageStack'

export const advertisingPages = {
  'managementItem_11/sourceMaterial/sourceMaterial': () => import('./materials/MaterialsPage.vue'),
  'managementItem_11/sourceMaterial/materialExample': () => import('./materials/MaterialExamplePage.vue'),
  'managementItem_11/advertisingPlan/advertisingPlan': () => import('./ads/AdsPage.vue'),
  'managementItem_11/adDetail/adDetail': () => import('./ads/AdPage.vue'),
  'managementItem_11/advertisingPhoto/advertisingPhoto': () => import('./ads/AdsPage.vue'),
  'managementItem_11/advertisingPhoto/advertisingPhotoDetail': () => import('./ads/AdPage.vue'),
  'managementItem_11/productPush/productPush': () => import('./pushes/PushesPage.vue'),
  'managementItem_11/productPush/productPushDetail': () => import('./pushes/PushPage.vue'),
} satisfies Partial<PageLoaders>
