import type { PageLoaders } from '@/navigation/pageStack'

export const orderPages = {
  'managementItem_15/order/list': () => import('./list/OrderListPage.vue'),
  'managementItem_15/order/detail': () => import('./list/OrderDetailPage.vue'),
} satisfies Partial<PageLoaders>
