import type { PageLoaders } from '@/navigation/pageStack'

export const orderPages = {
  'managementItem_15/order/list': () => import('./list/OrderListPage.vue'),
  'managementItem_15/order/detail': () => import('./list/OrderDetailPage.vue'),
  'managementItem_15/refundMessage/refundMessage': () => import('./refunds/RefundListPage.vue'),
  'managementItem_15/refundOrderDetail/refundOrderDetail': () => import('./refunds/RefundOrderPage.vue'),
  'managementItem_15/refundSetting/refundSetting': () => import('./refunds/RefundLimitPage.vue'),
  'managementItem_15/abnormalOrders/abnormalOrders': () => import('./unpaid/UnpaidOrdersPage.vue'),
  'managementItem_15/abnormalOrders/abnormalOrdersDetail': () => import('./unpaid/UnpaidOrderPage.vue'),
  'managementItem_15/complaint/list': () => import('./complaints/ComplaintListPage.vue'),
  'managementItem_1/revenueDetail/revenueDetail': () => import('./shares/SalesOrderPage.vue'),
  'managementItem_1/shareOrdersDetail/comOrdersDetail': () => import('./shares/ShareOrderPage.vue'),
  'managementItem_1/rechargeStaDetail/rechargeStaDetail': () => import('./shares/RechargeOrderPage.vue'),
} satisfies Partial<PageLoaders>
