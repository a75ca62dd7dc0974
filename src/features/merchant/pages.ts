import type { PageLoaders } from '@/navigation/pageStack'

export const merchantPages = {
  'profile/areaSelect/areaSelect': () => import('./regions/RegionsPage.vue'),
  'profile/dataFillIn/lusvekData': () => import('./aggregated/ApplicationPage.vue'),
  'profile/dataFillIn/aomenTwData': () => import('./credentials/RegionalPage.vue'),
  'profile/dataFillIn/aomenTaiwanData': () => import('./credentials/RegionalPage.vue'),
  'profile/dataFillIn/MalaysiaData': () => import('./credentials/MalaysiaPage.vue'),
  'profile/dataFillIn/huifuData': () => import('./secondProvider/SecondProviderPage.vue'),
  'profile/updateSuccess/updateSuccess': () => import('./result/ResultPage.vue'),
  'profile/dataFillIn/checkJhData': () => import('./aggregated/RegistrationPage.vue'),
  'profile/dataFillIn/orderPay': () => import('./aggregated/ActivationPage.vue'),
  'profile/dataFillIn/renewPay': () => import('./aggregated/ActivationPage.vue'),
  'profile/dataFillIn/dataFillIn': () => import('./mainland/ApplicationPage.vue'),
  'profile/dataFillIn/dataFillInNext': () => import('./mainland/ShopPage.vue'),
  'profile/dataFillIn/checkData': () => import('./review/ReviewPage.vue'),
  'profile/dataFillIn/changeIDCard': () => import('./changes/ChangeIdentityPage.vue'),
  'profile/dataFillIn/changeBankCard': () => import('./changes/ChangeAccountPage.vue'),
  'profile/agreement/agreement': () => import('./agreement/AgreementPage.vue'),
  'profile/bank/bank': () => import('./bank/BankPage.vue'),
  'profile/bank/bankCode': () => import('./bank/BankCodePage.vue'),
  'profile/bindCardKnow/bindCardKnow': () => import('./bank/CardNotesPage.vue'),
} satisfies Partial<PageLoaders>
