/*
 * Connects the path of each page for members, cards, recharges, pickup codes and referrals with a
 * function that imports its component. A component is requested when its function is called, not
 * when this table is loaded. The paths serve as the addresses of pages, so code that opens a page
 * has to use the same text as the key here.
 */
import type { PageLoaders } from '@/navigation/pageStack'

/**
 * `satisfies` makes the compiler reject a path that `PageLoaders` doesn't know, but keeps the
 * exact keys in the type. `Partial` is needed because this table covers a part of the pages.
 */
export const memberPages = {
  'managementItem_8/offlineCard/offlineCard': () => import('./pickupCodes/PickupCodesPage.vue'),
  'managementItem_7/rechargeManagement/rechargeManagement': () => import('./rechargePlans/RechargePlansPage.vue'),
  'managementItem_7/addRecharge/addRecharge': () => import('./rechargePlans/RechargePlanPage.vue'),
  'managementItem_8/offlineCard/machine': () => import('./pickupCodes/CodeMachinesPage.vue'),
  'managementItem_8/addOfflineCard/addOfflineCard': () => import('./pickupCodes/NewCodePage.vue'),
  'managementItem_8/offlineCardDetail/offlineCardDetail': () => import('./pickupCodes/PickupCodePage.vue'),
  'managementItem_7/userList/userList': () => import('./list/MembersPage.vue'),
  'managementItem_7/userDetail/userDetail': () => import('./list/MemberPage.vue'),
  'managementItem_7/blackList/blackList': () => import('./list/BlacklistPage.vue'),
  'managementItem_7/userDetail/vipDetail': () => import('./standing/MemberLevelPage.vue'),
  'managementItem_7/userDetail/balanceDetail': () => import('./standing/MemberBalancePage.vue'),
  'managementItem_7/userDetail/adjustRecord': () => import('./standing/AdjustmentsPage.vue'),
  'managementItem_7/userDetail/consumeRecord': () => import('./purchases/PurchasesPage.vue'),
  'managementItem_7/userDetail/orderDetail': () => import('./purchases/MemberOrderPage.vue'),
  'managementItem_7/consumption/list': () => import('./purchases/CreditLogPage.vue'),
  'managementItem_7/promotion/record': () => import('./referrals/ReferralsPage.vue'),
  'managementItem_7/promotion/set': () => import('./referrals/ReferralSettingsPage.vue'),
  'managementItem_7/vipCard/vipCard': () => import('./cards/MemberCardsPage.vue'),
  'managementItem_7/vipCardDetail/vipCardDetail': () => import('./cards/MemberCardPage.vue'),
} satisfies Partial<PageLoaders>
