/*
 * Holds the flat list of everything an account can be granted, and derives from it the types that
 * permission checks accept. Three builders make the rows: `group` sets the parent to 0, while
 * `menuPage` and `operate` cut it out of the row's own `id`, so that `arrToTree` can link the rows
 * by `id` and `pid`. `checkOperatePermission` finds a row by its `key` and compares its `mapid`
 * with the granted ids. The array is checked with `satisfies` instead of being annotated, which
 * keeps each literal key in its type; `Right`, `MenuEntry` and `Grant` are unions of those keys.
 * Row order is independent of both ids.
 */
import type { PagePath } from '@/navigation/pages'
import type { TextKey } from '@/language'

/** A menu group, a page of the menu, or an operation on a page. The server and its web panel use the same ids and keys. */
export interface MenuNode {
  /** The id by which the server grants this node. */
  mapid: number
  /** The position in the tree: "1", "1-1", "1-1-1". */
  id: string
  /** The parent's `id`. 0 for groups. */
  pid: string | 0
  /**
   * The key of the node's text. It needn't resemble `key`: the group `market` shows
   * `menu.marketingCenter`, and the page `rechargePlan` borrows `pages.refund.rechargePlan`. Only
   * `operate` builds it, the other two builders take it as an argument.
   */
  i18nKey: TextKey
  /**
   * The name by which code asks for this node. It must be unique in the table, across groups,
   * pages and operations: `checkOperatePermission` takes the first row that matches, so the
   * `mapid` of a second one would have no effect there. Renaming a key changes `Grant`, so typed
   * callers stop compiling, but `isInMenu` compares with `serviceRenewal` as plain text, which the
   * compiler doesn't tie to this table.
   */
  key: string
  /** The group's icon in the web panel, not used here. */
  icon: string
  /** The page's address in the web panel, not used here. */
  path: string
  /**
   * Groups and pages are both `menu`; what tells them apart is `pid`, which is 0 for groups only.
   * Each builder narrows this to one literal. `Right` and `MenuEntry` depend on that: `Extract`
   * would find nothing in rows whose type is still the union of both.
   */
  type: 'menu' | 'operate'
  /** The page's address in this app. */
  minPath: PagePath | ''
  /** The picture's path on the platform's server. */
  img: string
}

/**
 * A row of type `menu` whose key is kept as a literal, used for groups as well as pages. The
 * intersection narrows `key` from `string` to, say, `'orderList'`. If a builder returned a plain
 * `MenuNode`, its keys would widen to `string`, `Grant` would become `string` too, and a misspelt
 * right would compile.
 */
type PageNode<Key> = MenuNode & { type: 'menu'; key: Key }

/**
 * Makes a top row. Its `pid` has to be the number 0, since `arrToTree` compares with `===`: a
 * group with the text "0" would be taken for the child of an absent row and dropped with its
 * pages. A group opens no page, so its addresses and picture stay empty. The ids needn't be
 * consecutive, because pages find their group by equal text: "11-1" belongs to "11".
 */
const group = <const Key extends string>(
  mapid: number,
  id: string,
  key: Key,
  i18nKey: TextKey,
  icon: string,
): PageNode<Key> => ({
  mapid,
  id,
  pid: 0,
  i18nKey,
  key,
  icon,
  path: '',
  type: 'menu',
  minPath: '',
  img: '',
})

/**
 * Gives the parent's `id` by cutting at the last hyphen: "11-3-2" becomes "11-3", and "11-3"
 * becomes "11". Cutting at the first one would hang operations on the group instead of their page.
 * The `id` must contain a hyphen: without one, `lastIndexOf` gives -1 and `slice` merely drops the
 * last character, turning "11" into "1". Groups therefore set their `pid` themselves. The result
 * must be the `id` of another row, or the tree loses this one and what is below it.
 */
const above = (id: string) => id.slice(0, id.lastIndexOf('-'))

/** A page of the menu. `item` is the number of its picture, `path` its address in the web panel. */
export const menuPage = <const Key extends string>(
  mapid: number,
  id: string,
  key: Key,
  i18nKey: TextKey,
  minPath: PagePath | '',
  item: number,
  path = '',
): PageNode<Key> => ({
  mapid,
  id,
  pid: above(id),
  i18nKey,
  key,
  icon: '',
  path,
  type: 'menu',
  minPath,
  img: `/tolvoImg/item_${item}.png`,
})

/**
 * The names that follow `operate.` in the text keys: `operate.statisticsSearch` yields
 * `statisticsSearch`, and a key such as `menu.orderList` yields `never`, which vanishes from the
 * union. `infer Key` makes the condition apply to each key by itself; asked of `TextKey` as a
 * whole, it would fail because of the other keys. `operate` uses this to demand `text` where `key`
 * has no text of its own, so its cast of `key` holds whenever `text` is left out.
 */
type OperateText = TextKey extends infer Key ? (Key extends `operate.${infer Name}` ? Name : never) : never
/** An operation on a page. The key of its text is `operate.${text}`; `text` defaults to `key`. */
const operate = <const Key extends string>(
  mapid: number,
  id: string,
  key: Key,
  ...[text]: Key extends OperateText ? [text?: OperateText] : [text: OperateText]
): MenuNode & { type: 'operate'; key: Key } => ({
  mapid,
  id,
  pid: above(id),
  i18nKey: `operate.${text ?? (key as OperateText)}`,
  key,
  icon: '',
  path: '',
  type: 'operate',
  minPath: '',
  img: '',
})

/** Everything that can be granted, in display order. */
export const menuTable = [
  group(1, '1', 'dataStatistics', 'menu.dataStatistics', 'i-pie'),
  menuPage(
    2,
    '1-1',
    'revenueStatistics',
    'menu.revenueStatistics',
    '/managementItem_1/revenueStatistics/revenueStatistics',
    15,
    '/statistics/revenue',
  ),
  operate(3, '1-1-1', 'revenueStatisticsSearch', 'statisticsSearch'),
  menuPage(
    4,
    '1-2',
    'rechargeStatistics',
    'menu.rechargeStatistics',
    '/managementItem_1/rechargeStatistics/rechargeStatistics',
    55,
    '/statistics/recharge',
  ),
  operate(5, '1-2-1', 'rechargeStatisticsSearch', 'statisticsSearch'),
  menuPage(
    6,
    '1-3',
    'productStatistics',
    'menu.productStatistics',
    '/managementItem_1/goodsStatistics/goodsStatistics',
    53,
    '/statistics/product',
  ),
  operate(7, '1-3-1', 'productStatisticsSearch', 'statisticsSearch'),
  menuPage(91, '1-4', 'orderList', 'menu.orderList', '/managementItem_15/order/list', 53, '/order/list'),
  operate(92, '1-4-1', 'orderSearch'),
  operate(93, '1-4-2', 'productOrder'),
  operate(94, '1-4-3', 'rechargeOrder'),
  group(8, '2', 'equipment', 'menu.equipmentManagement', 'i-screen'),
  menuPage(
    9,
    '2-1',
    'equipmentList',
    'menu.equipmentList',
    '/managementItem_2/machineList/machineList',
    53,
    '/equipment/list',
  ),
  operate(10, '2-1-1', 'equipmentSearch'),
  operate(11, '2-1-2', 'recipeList'),
  operate(12, '2-1-3', 'channelList'),
  operate(13, '2-1-4', 'editInfo'),
  operate(14, '2-1-5', 'parameterSetting'),
  operate(15, '2-1-6', 'remoteControl'),
  menuPage(
    142,
    '2-5',
    'replenish',
    'menu.replenish',
    '/managementItem_2/replenish/machine',
    48,
    '/equipment/replenish',
  ),
  menuPage(
    16,
    '2-2',
    'equipmentGrouping',
    'menu.equipmentGrouping',
    '/managementItem_2/machineGroup/machineGroup',
    27,
    '/equipment/group',
  ),
  operate(17, '2-2-1', 'groupBy'),
  operate(18, '2-2-2', 'groupAdd'),
  operate(19, '2-2-3', 'groupEquipment'),
  operate(20, '2-2-4', 'groupEdit'),
  operate(21, '2-2-5', 'groupDelete'),
  menuPage(
    22,
    '2-3',
    'freightChannelTemplate',
    'menu.freightChannelTemplate',
    '/managementItem_5/channelFormwork/channelFormwork',
    22,
    '/equipment/template',
  ),
  operate(23, '2-3-1', 'templateSearch'),
  operate(24, '2-3-2', 'templateAdd'),
  operate(25, '2-3-3', 'distributionEquipment'),
  operate(26, '2-3-4', 'templateEdit'),
  operate(27, '2-3-5', 'templateDelete'),
  group(28, '3', 'commodity', 'menu.commodityManagement', 'i-shop'),
  menuPage(
    29,
    '3-1',
    'cloudProductLibrary',
    'menu.cloudProductLibrary',
    '/managementItem_3/cloudGoods/cloudGoods',
    51,
    '/product/cloud',
  ),
  operate(30, '3-1-1', 'cloudSearch'),
  operate(31, '3-1-2', 'updateToMyProductLibrary'),
  menuPage(
    32,
    '3-2',
    'myProductLibrary',
    'menu.myProductLibrary',
    '/managementItem_3/goodsList/goodsList',
    25,
    '/product/my',
  ),
  operate(33, '3-2-1', 'productSearch'),
  operate(34, '3-2-2', 'productAdd'),
  operate(35, '3-2-3', 'productEdit'),
  operate(36, '3-2-4', 'productDelete'),
  operate(37, '3-2-5', 'updateToDeviceEnd'),
  menuPage(
    38,
    '3-3',
    'productCategory',
    'menu.productCategory',
    '/managementItem_3/goodsCategory/goodsCategory',
    24,
    '/product/category',
  ),
  operate(39, '3-3-1', 'categorySearch'),
  operate(40, '3-3-2', 'categoryAdd'),
  operate(41, '3-3-3', 'categroyEdit'),
  operate(42, '3-3-4', 'categoryDelete'),
  operate(43, '3-3-5', 'setProductsOrRawMaterials'),
  group(44, '4', 'advertisement', 'menu.advertisement', 'i-kind'),
  menuPage(
    45,
    '4-1',
    'advertisingMaterials',
    'menu.advertisingMaterials',
    '/managementItem_11/sourceMaterial/sourceMaterial',
    47,
    '/advertisement/materials',
  ),
  operate(46, '4-1-1', 'imageUpload'),
  operate(47, '4-1-2', 'videoUpload'),
  menuPage(
    48,
    '4-2',
    'advertisementList',
    'menu.advertisementList',
    '/managementItem_11/advertisingPlan/advertisingPlan',
    33,
    '/advertisement/list',
  ),
  operate(49, '4-2-1', 'advertisementSearch'),
  operate(50, '4-2-2', 'advertisementAdd'),
  operate(51, '4-2-3', 'advertisementEdit'),
  operate(52, '4-2-4', 'advertisementDelete'),
  group(53, '5', 'market', 'menu.marketingCenter', 'i-order'),
  menuPage(
    63,
    '5-3',
    'activityList',
    'menu.activityList',
    '/managementItem_12/salesPromotion/salesPromotion',
    31,
    '/market/activity',
  ),
  operate(64, '5-3-1', 'activitySearch'),
  operate(65, '5-3-2', 'activityAdd'),
  operate(66, '5-3-3', 'activityEdit'),
  operate(67, '5-3-4', 'activityDelete'),
  menuPage(68, '5-4', 'couponList', 'menu.couponList', '/managementItem_12/coupon/coupon', 9, '/market/coupon'),
  operate(69, '5-4-1', 'memberCardSearch'),
  operate(70, '5-4-2', 'couponAdd'),
  operate(71, '5-4-3', 'couponEdit'),
  operate(72, '5-4-4', 'couponDelete'),
  menuPage(
    85,
    '5-8',
    'offlineCoupon',
    'menu.offlineCoupon',
    '/managementItem_8/offlineCard/offlineCard',
    78,
    '/market/offline',
  ),
  operate(86, '5-8-1', 'cardCouponSearch'),
  operate(87, '5-8-2', 'cardCouponAdd'),
  operate(88, '5-8-3', 'cardCouponEdit'),
  operate(89, '5-8-4', 'cardCouponInvalid'),
  menuPage(
    145,
    '5-9',
    'rechargePlan',
    'pages.refund.rechargePlan',
    '/managementItem_7/rechargeManagement/rechargeManagement',
    78,
  ),
  group(95, '7', 'message', 'menu.messageRemind', 'i-edit'),
  menuPage(
    96,
    '7-1',
    'messageRemind',
    'menu.messageRemind',
    '/managementItem_14/messageReminder/messageReminder',
    40,
    '/message/remind',
  ),
  operate(97, '7-1-1', 'benfitMessageSearch'),
  operate(98, '7-1-2', 'outOfStockMessageSearch'),
  operate(99, '7-1-3', 'abnormalMessageSearch'),
  operate(100, '7-1-4', 'systemMessageSearch'),
  menuPage(
    101,
    '7-2',
    'messageSettings',
    'menu.messageSettings',
    '/managementItem_14/messageSettings/messageSettings',
    39,
    '/message/setting',
  ),
  operate(102, '7-2-1', 'messageSettingSearch'),
  operate(103, '7-2-2', 'messageSettingEdit'),
  menuPage(
    109,
    '7-3',
    'customerServiceList',
    'menu.customerServiceList',
    '/managementItem_17/service/service',
    46,
    '/customerservice/list',
  ),
  operate(110, '7-3-1', 'customerServiceSearch'),
  operate(111, '7-3-2', 'customerServiceAdd'),
  operate(112, '7-3-3', 'customerServiceEdit'),
  operate(113, '7-3-4', 'customerServiceDelete'),
  operate(114, '7-3-5', 'customerServiceDistributionEquipment'),
  menuPage(
    116,
    '7-4',
    'refundList',
    'menu.refundList',
    '/managementItem_15/refundMessage/refundMessage',
    79,
    '/refund/list',
  ),
  operate(117, '7-4-1', 'refundSearch'),
  operate(118, '7-4-2', 'refundControl'),
  operate(119, '7-4-3', 'refundSetting'),
  group(120, '11', 'personal', 'menu.personalCenter', 'i-user'),
  menuPage(121, '11-1', 'personalCenter', 'menu.personalCenter', '/profile/profile/profile', 32, '/personal/center'),
  operate(122, '11-1-1', 'personalInfo'),
  operate(123, '11-1-2', 'operationQualificationEditor'),
  operate(124, '11-1-3', 'onlineRevenue'),
  operate(125, '11-1-4', 'activateProduct'),
  operate(126, '11-1-5', 'bill'),
  operate(127, '11-1-6', 'merchantOperationInformation'),
  operate(128, '11-1-7', 'editIdCard'),
  operate(129, '11-1-8', 'editBankCard'),
  menuPage(
    130,
    '11-2',
    'serviceRenewal',
    'menu.serviceRenewal',
    '/profile/serviceRenewal/serviceRenewal',
    77,
    '/personal/renewal',
  ),
  menuPage(
    132,
    '11-3',
    'accountManagement',
    'menu.accountManagement',
    '/managementItem_21/accountNum/accountNum',
    63,
    '/system/account',
  ),
  operate(133, '11-3-1', 'accountSearch'),
  operate(134, '11-3-2', 'accountAdd'),
  operate(135, '11-3-3', 'accountEdit'),
  operate(136, '11-3-4', 'accountDelete'),
  menuPage(137, '11-4', 'roleManagement', 'menu.roleManagement', '/managementItem_21/role/role', 61, '/system/role'),
  operate(138, '11-4-1', 'roleSearch'),
  operate(139, '11-4-2', 'roleAdd'),
  operate(140, '11-4-3', 'roleEdit'),
  operate(141, '11-4-4', 'roleDelete'),
] satisfies readonly MenuNode[]

/** The rights to single operations. The last eight aren't in the menu, so no role can grant them: see `isOwner`. */
export type Right =
  | Extract<(typeof menuTable)[number], { type: 'operate' }>['key']
  | 'asBlackList'
  | 'cardAdd'
  | 'cardDelete'
  | 'cardEdit'
  | 'complaintHandle'
  | 'memberSearch'
  | 'promoteQrcode'
  | 'promotionSet'

/** A group or page of the menu. */
export type MenuEntry = Extract<(typeof menuTable)[number], { type: 'menu' }>['key']
/** A right, or access to a page of the menu. */
export type Grant = Right | MenuEntry
