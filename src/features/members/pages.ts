import type { PageLoaders } from '@/navigation/pageStack'

export const memberPages = {
  'managementItem_8/offlineCard/offlineCard': () => import('./pickupCodes/PickupCodesPage.vue'),
  'managementItem_7/rechargeManagement/rechargeManagement': () => import('./rechargePlans/RechargePlansPage.vue'),
  'managementItem_7/addRecharge/addRecharge': () => import('./rechargePlans/RechargePlanPage.vue'),
  'managementItem_8/offlineCard/machine': () => import('./pickupCodes/CodeMachinesPage.vue'),
  'managementItem_8/addOfflineCard/addOfflineCard': () => import('./pickupCodes/NewCodePage.vue'),
  'managementItem_8/offlineCardDetail/offlineCardDetail': () => import('./pickupCodes/PickupCodePage.vue'),
} satisfies Partial<PageLoaders>
