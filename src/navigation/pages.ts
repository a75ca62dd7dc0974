import { phrase, type TextKey } from '@/language'

/**
 * Every page's address with the text that its bar shows. Addresses are data that menus, messages and stored links rely
 * on: they never change.
 */
export const pages = {
  'pages/login/login': 'pages.login.signIn',
  'pages/index/index': 'common.homePage',
  'pages/management/management': 'own.management.title',
  'pages/sign/sign': '',

  'profile/profile/profile': 'menu.personalCenter',
  'profile/serviceRenewal/serviceRenewal': 'menu.serviceRenewal',
  'profile/renewalOrders/renewalOrders': 'pages.personal.paymentOrder',
  'profile/renewalOrdersDetail/renewalOrdersDetail': 'own.pageTitles.renewalOrderDetail',
  'profile/myWallet/myWallet': 'pages.personal.myWallet',
  'profile/myWallet/withdrawalRecord': 'pages.personal.withdrawAmount',
  'profile/myWallet/walletRegister': 'pages.personal.wechatRegisterTip',
  'profile/myWallet/walletAliPayRegister': 'pages.personal.registerAlipayMerchant',
  'profile/myWallet/settleAccounts': 'pages.personal.settlementInformation',
  'profile/license/license': 'pages.personal.operationQualification',
  'profile/license/changeLicense': 'pages.personal.modifyQualifications',
  'profile/myWallet/myWalletBill': 'own.pageTitles.cardBill',
  'profile/areaSelect/areaSelect': 'own.pageTitles.regionSelect',
  'profile/dataFillIn/dataFillIn': 'own.pageTitles.merchantData',
  'profile/dataFillIn/dataFillInNext': 'own.pageTitles.merchantData',
  'profile/dataFillIn/aomenTaiwanData': 'own.pageTitles.merchantData',
  'profile/dataFillIn/lusvekData': 'own.pageTitles.merchantData',
  'profile/dataFillIn/huifuData': 'own.pageTitles.merchantData',
  'profile/dataFillIn/MalaysiaData': 'own.pageTitles.merchantData',
  'profile/dataFillIn/checkData': 'pages.personal.verifySubmit',
  'profile/dataFillIn/checkJhData': 'pages.personal.merchantInformation',
  'profile/dataFillIn/changeIDCard': 'operate.editIdCard',
  'profile/dataFillIn/changeBankCard': 'operate.editBankCard',
  'profile/dataFillIn/orderPay': 'own.pageTitles.openPayment',
  'profile/dataFillIn/renewPay': 'own.pageTitles.renewPayment',
  'profile/updateSuccess/updateSuccess': 'tips.uploadSuccess',
  'profile/bindCardKnow/bindCardKnow': 'pages.personal.bindNotice',
  'profile/agreement/agreement': 'own.pageTitles.paymentAgreement',
  'profile/bank/bank': 'pages.personal.bankList',
  'profile/bank/bankCode': 'own.pageTitles.branchCode',

  'managementItem_1/revenueStatistics/revenueStatistics': 'menu.revenueStatistics',
  'managementItem_1/downloadReport/downloadReport': 'common.downloadReport',
  'managementItem_1/revenueDetail/revenueDetail': 'pages.order.orderDetail',
  'managementItem_1/rechargeStatistics/rechargeStatistics': 'menu.rechargeStatistics',
  'managementItem_1/refundCoinStatistics/refundCoinStatistics': 'own.pageTitles.coinRefunds',
  'managementItem_1/rechargeStaDetail/rechargeStaDetail': 'own.pageTitles.rechargeOrderDetail',
  'managementItem_1/goodsStatistics/goodsStatistics': 'menu.productStatistics',
  'managementItem_1/shareProfitSta/shareProfitSta': 'own.pageTitles.profitShares',
  'managementItem_1/shareOrdersDetail/comOrdersDetail': 'pages.order.orderDetail',

  'managementItem_2/machineList/machineList': 'menu.equipmentList',
  'managementItem_2/machineList/mikeTeaMachine': 'menu.equipmentList',
  'managementItem_2/replenish/machine': 'menu.replenish',
  'managementItem_2/replenish/machineCargoWay': 'pages.machine.machineChannel',
  'managementItem_2/replenish/replenishOperate': 'own.pageTitles.restockLane',
  'managementItem_2/machineGroup/machineGroup': 'menu.equipmentGrouping',
  'managementItem_2/setMachineMessage/setMachineMessage': 'pages.machine.machineInfo',
  'managementItem_2/setMachineMessage/machineScanExample': 'own.pageTitles.example',
  'managementItem_2/paraMessage/paraMessage': 'pages.machine.baseConfig',
  'managementItem_2/remoteControl/remoteControl': 'operate.remoteControl',
  'managementItem_2/gameSetting/gameSetting': 'own.gameSetting.title',
  'managementItem_2/staffMachine/staffMachine': 'menu.equipmentList',
  'managementItem_2/staffMachine/machineRepOrder': 'own.pageTitles.restockOrders',

  'managementItem_3/cloudGoods/cloudGoods': 'menu.cloudProductLibrary',
  'managementItem_3/goodsList/goodsList': 'menu.myProductLibrary',
  'managementItem_3/goodsAddNew/goodsAddNew': 'pages.goods.goodsDetail',
  'managementItem_3/goodsCategory/goodsCategory': 'menu.productCategory',
  'managementItem_3/goodsCateDetail/goodsCateDetail': 'menu.productCategory',
  'managementItem_3/goodsTags/goodsTags': 'own.pageTitles.goodsTags',
  'managementItem_3/goodsTagDetail/goodsTagDetail': 'own.pageTitles.goodsTagDetail',
  'managementItem_3/setCategoryGoods/setCategoryGoods': 'pages.market.selectGoods',
  'managementItem_3/preview/preview': 'own.pageTitles.preview',
  'managementItem_3/editor/editor': 'pages.goods.goodsDetail',

  'managementItem_5/channelFormwork/channelFormwork': 'menu.freightChannelTemplate',
  'managementItem_5/channelFormwork/formworkMachine': 'menu.equipmentList',
  'managementItem_5/formworkDetail/formworkDetail': 'pages.machine.rackDetail',
  'managementItem_5/formworkDetail/weighFormwork': 'pages.machine.rackDetail',
  'managementItem_5/formworkDetail/formworkSample': 'own.pageTitles.example',
  'managementItem_5/machineChannel/machine': 'menu.equipmentList',
  'managementItem_5/machineFollow/machine': 'own.pageTitles.installations',
  'managementItem_5/machineFollow/follow': 'pages.machine.machineProgress',
  'managementItem_5/machineChannel/machineChannel': 'pages.machine.machineChannel',
  'managementItem_5/machineChannel/machineChannelStock': 'menu.goodsStock',
  'managementItem_5/machineChannel/mikeTeaChannel': 'pages.machine.machineChannel',
  'managementItem_5/machineChannel/coffeeChannel': 'pages.machine.machineChannel',
  'managementItem_5/machineChannel/collocateCargoWay': 'pages.machine.collocate',
  'managementItem_5/machineChannel/remoteShipment': 'pages.machine.machineChannel',
  'managementItem_5/channelDetail/channelDetail': 'pages.machine.rackDetail',
  'managementItem_5/channelDetail/iceCreamCol': 'pages.machine.collocationDetail',
  'managementItem_5/channelDetail/cottonCandyCol': 'pages.machine.collocationDetail',
  'managementItem_5/channelDetail/mikeTeaDetail': 'pages.machine.collocationDetail',
  'managementItem_5/channelDetail/coffeeDetail': 'pages.machine.collocationDetail',
  'managementItem_5/changeGoods/changeGoods': 'pages.goods.goodsList',

  'managementItem_7/userList/userList': 'own.pageTitles.users',
  'managementItem_7/userDetail/userDetail': 'own.pageTitles.userDetail',
  'managementItem_7/userDetail/vipDetail': 'own.pageTitles.memberDetail',
  'managementItem_7/userDetail/balanceDetail': 'own.pageTitles.balanceDetail',
  'managementItem_7/userDetail/adjustRecord': '',
  'managementItem_7/userDetail/consumeRecord': 'own.pageTitles.purchases',
  'managementItem_7/userDetail/orderDetail': 'pages.order.orderDetail',
  'managementItem_7/rechargeManagement/rechargeManagement': 'own.pageTitles.rechargePlans',
  'managementItem_7/addRecharge/addRecharge': 'pages.refund.rechargePlan',
  'managementItem_7/vipCard/vipCard': 'own.pageTitles.memberCards',
  'managementItem_7/vipCardDetail/vipCardDetail': 'own.pageTitles.memberCardDetail',
  'managementItem_7/blackList/blackList': 'blackList.pageTitle',
  'managementItem_7/consumption/list': 'own.list.consumptionRecord',
  'managementItem_7/promotion/record': 'own.pageTitles.referrals',
  'managementItem_7/promotion/set': 'operate.promotionSet',

  'managementItem_8/offlineCard/offlineCard': 'pages.market.pickUpCode',
  'managementItem_8/offlineCardDetail/offlineCardDetail': 'pages.order.orderDetail',
  'managementItem_8/offlineCard/machine': 'menu.equipmentList',
  'managementItem_8/addOfflineCard/addOfflineCard': 'pages.market.createCardCoupon',

  'managementItem_11/sourceMaterial/sourceMaterial': 'menu.advertisingMaterials',
  'managementItem_11/sourceMaterial/materialExample': 'own.pageTitles.example',
  'managementItem_11/advertisingPlan/advertisingPlan': 'pages.advertisement.advertisingPlan',
  'managementItem_11/adDetail/adDetail': 'common.detailInfo',
  'managementItem_11/advertisingPhoto/advertisingPhoto': 'own.pageTitles.photoAds',
  'managementItem_11/advertisingPhoto/advertisingPhotoDetail': 'own.pageTitles.photoAdDetail',
  'managementItem_11/productPush/productPush': 'own.pageTitles.productPushes',
  'managementItem_11/productPush/productPushDetail': 'own.pageTitles.productPushDetail',

  'managementItem_12/coupon/coupon': 'pages.market.coupon',
  'managementItem_12/couponAdd/couponAdd': 'pages.market.couponInfo',
  'managementItem_12/coupon/couponStock': 'own.pageTitles.couponStock',
  'managementItem_12/newUserGift/newUserGift': 'own.pageTitles.newUserGifts',
  'managementItem_12/newUserGift/newUserGiftDetail': 'own.pageTitles.giftDetail',
  'managementItem_12/salesPromotion/salesPromotion': 'menu.activityList',
  'managementItem_12/salesPromotionAdd/salesPromotionAdd': 'pages.order.activity',
  'managementItem_12/salesPromotionAdd/salesSelectEquip': 'menu.equipmentList',
  'managementItem_12/salesPromotionAdd/salesSelectGoods': 'pages.market.activityGoods',
  'managementItem_12/payGift/payGift': 'own.pageTitles.payGifts',
  'managementItem_12/payGift/payGiftDetail': 'own.pageTitles.giftDetail',

  'managementItem_14/messageReminder/messageReminder': 'menu.messageRemind',
  'managementItem_14/messageSettings/messageSettings': 'menu.messageSettings',

  'managementItem_15/refundMessage/refundMessage': 'menu.refundList',
  'managementItem_15/refundOrderDetail/refundOrderDetail': 'pages.order.orderDetail',
  'managementItem_15/refundSetting/refundSetting': 'pages.refund.refundSet',
  'managementItem_15/abnormalOrders/abnormalOrders': 'own.pageTitles.abnormalOrders',
  'managementItem_15/abnormalOrders/abnormalOrdersDetail': 'pages.order.orderDetail',
  'managementItem_15/order/list': 'menu.orderList',
  'managementItem_15/order/detail': 'pages.order.orderDetail',
  'managementItem_15/complaint/list': 'menu.complaintList',

  'managementItem_17/service/service': 'menu.customerServiceList',
  'managementItem_17/serviceDetail/serviceDetail': 'pages.customerService.info',

  'managementItem_20/cloudRecipe/cloudRecipe': 'menu.cloudRecipeLibrary',
  'managementItem_20/cloudRecipe/cloudChannel': 'pages.recipe.planDetail',
  'managementItem_20/cloudChannelDetail/cloudChannelDetail': 'pages.machine.rackDetail',
  'managementItem_20/cloudChannelDetail/cloudColDetail': 'pages.machine.collocationDetail',
  'managementItem_20/cloudChannelDetail/cloudCoffeeDetail': 'pages.machine.collocationDetail',
  'managementItem_20/myRecipe/myRecipe': 'menu.myRecipeLibrary',
  'managementItem_20/myRecipe/myChannel': 'pages.recipe.planDetail',
  'managementItem_20/addRecipe/addRecipe': 'pages.recipe.planDetail',
  'managementItem_20/channelDetail/channelDetail': 'pages.machine.rackDetail',
  'managementItem_20/channelDetail/colDetail': 'pages.machine.collocationDetail',
  'managementItem_20/channelDetail/coffeeColDetail': 'pages.machine.collocationDetail',

  'managementItem_21/role/role': 'own.pageTitles.roles',
  'managementItem_21/roleDetail/roleDetail': 'own.pageTitles.roleDetail',
  'managementItem_21/accountNum/accountNum': 'own.pageTitles.accounts',
  'managementItem_21/accountNumDetail/accountNumDetail': 'own.pageTitles.accountDetail',
} as const satisfies Record<string, TextKey | ''>

export type PageAddress = keyof typeof pages
/** An address as menus and links write it: with a slash in front and perhaps fields behind. */
export type PagePath = PageAddress | `/${PageAddress}` | `/${PageAddress}?${string}`

export const entryPage = 'pages/login/login' satisfies PageAddress
export const homePage = 'pages/index/index' satisfies PageAddress

/** What the bar of this page shows in the language of the moment. */
export function titleOf(address: PageAddress): string {
  const key = pages[address]
  return key && phrase(key)
}

/** Which machine a page is about, where its address says so: the name, and the number that tells it from others. */
export const subjectOf = ({ machine_title = '', machine_code = '' }: Record<string, string>) =>
  machine_title || machine_code ? { name: machine_title, number: machine_code } : undefined
