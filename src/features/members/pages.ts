import type { PageLoaders } from '@/navigation/pageStack'

export const memberPages = {
  'managementItem_8/offlineCard/offlineCard': () => import('./pickupCodes/PickupCodesPage.vue'),
} satisfies Partial<PageLoaders>
