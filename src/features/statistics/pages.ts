import type { PageLoaders } from '@/navigation/pageStack'

export const statisticsPages = {
  'managementItem_1/revenueStatistics/revenueStatistics': () => import('./revenue/RevenueStatisticsPage.vue'),
  'managementItem_1/goodsStatistics/goodsStatistics': () => import('./goods/GoodsStatisticsPage.vue'),
  'managementItem_1/rechargeStatistics/rechargeStatistics': () => import('./recharge/RechargeStatisticsPage.vue'),
  'managementItem_1/refundCoinStatistics/refundCoinStatistics': () =>
    import('./recharge/OlderRechargeStatisticsPage.vue'),
  'managementItem_1/shareProfitSta/shareProfitSta': () => import('./shares/ShareStatisticsPage.vue'),
  'managementItem_1/downloadReport/downloadReport': () => import('./report/ReportDownloadPage.vue'),
} satisfies Partial<PageLoaders>
