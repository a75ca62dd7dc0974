/*
 * Maps the addresses of the goods pages to functions that import their components, so a page's
 * code is loaded only when its function is called.
 */
import type { PageLoaders } from '@/navigation/pageStack'

/**
 * The addresses must match those given to `nav.open`. `satisfies` checks them against
 * `PageLoaders` but keeps the exact keys in the type.
 */
export const goodsPages = {
  'managementItem_3/cloudGoods/cloudGoods': () => import('./cloud/CloudGoodsPage.vue'),
  'managementItem_3/goodsList/goodsList': () => import('./list/GoodsListPage.vue'),
  'managementItem_3/goodsAddNew/goodsAddNew': () => import('./editor/GoodsEditorPage.vue'),
  'managementItem_3/goodsCategory/goodsCategory': () => import('./categories/CategoriesPage.vue'),
  'managementItem_3/goodsCateDetail/goodsCateDetail': () => import('./categories/CategoryPage.vue'),
  'managementItem_3/goodsTags/goodsTags': () => import('./tags/TagsPage.vue'),
  'managementItem_3/goodsTagDetail/goodsTagDetail': () => import('./tags/TagPage.vue'),
  'managementItem_3/setCategoryGoods/setCategoryGoods': () => import('./assign/AssignGoodsPage.vue'),
  'managementItem_3/preview/preview': () => import('./description/PreviewPage.vue'),
  'managementItem_3/editor/editor': () => import('./description/DescriptionPage.vue'),
} satisfies Partial<PageLoaders>
