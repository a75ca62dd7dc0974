import type { PageLoaders } from '@/navigation/pageStack'

export const accountPages = {
  'profile/myWallet/myWallet': () => import('./wallet/WalletPage.vue'),
  'profile/myWallet/myWalletBill': () => import('./bills/BillPage.vue'),
  'profile/myWallet/withdrawalRecord': () => import('./withdrawals/WithdrawalsPage.vue'),
  'profile/profile/profile': () => import('./centre/PersonalCentrePage.vue'),
  'profile/license/license': () => import('./licences/LicencesPage.vue'),
  'profile/license/changeLicense': () => import('./licences/EditLicencesPage.vue'),
  'profile/serviceRenewal/serviceRenewal': () => import('./renewal/RenewalPage.vue'),
  'profile/renewalOrders/renewalOrders': () => import('./renewal/RenewalOrdersPage.vue'),
  'profile/renewalOrdersDetail/renewalOrdersDetail': () => import('./renewal/RenewalOrderPage.vue'),
  'profile/myWallet/settleAccounts': () => import('./wallet/SettlementNotesPage.vue'),
  'profile/myWallet/walletRegister': () => import('./wallet/WechatGuidePage.vue'),
  'profile/myWallet/walletAliPayRegister': () => import('./wallet/AlipayGuidePage.vue'),
} satisfies Partial<PageLoaders>
