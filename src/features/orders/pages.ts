import type { PageLoaders } from '@/navigation/pageStack'

export const orderPages = {
  'managementItem_15/order/list': () => import('./list/OrderListPage.vue'),
  'managementItem_15/order/detail': () => import('./list/OrderDetailPage.vue'),
  'managementItem_15/refundMessage/refundMessage': () => import('./refunds/RefundListPage.vue'),
  'managementItem_15/refundOrderDetail/refundOrderDetail': () => import('./refunds/RefundOrderPage.vue'),
  'managementItem_15/refundSetting/refundSetting': () => import('./refunds/RefundLimitPage.vue'),
} satisfies Partial<PageLoaders>
