/*
 * Builds the groups and entries of the management page, and filters them by an account's rights.
 * The tree is made once, when the module loads: menu nodes become groups, their children become
 * entries, and the additions are looked up by key and placed next to a page or at the end of a
 * group. `shownModules` then narrows a given list to what the rights allow. The key links it all,
 * since it selects the additions and is also the right that is checked.
 */
import type { Component } from 'vue'
import {
  BanknoteX,
  BookOpenText,
  ChartPie,
  Coins,
  ContactRound,
  Gift,
  IdCard,
  Images,
  MessageSquareExclamationPoint,
  NotebookPen,
  PartyPopper,
  Rows3,
  Share2,
  Signature,
  Star,
  Tag,
  TrendingUp,
  UserRoundX,
  Wrench,
} from '@lucide/vue'
import type { TextKey } from '@/language'
import type { PagePath } from '@/navigation/pages'
import { menuTable } from '@/session/menuTable'
import { arrToTree, isInMenu } from '@/session/permission'

/**
 * `image` and `icon` are both optional, and the type doesn't demand one of them. Entries from the
 * menu bring an image, those made by `entry` an icon.
 */
interface Entry {
  /** The right that the entry needs, or ''. */
  key: string
  title: TextKey
  /** The picture's path on the platform's server. */
  image?: string
  /** The app's own icon, for entries without a picture. */
  icon?: Component
  /**
   * Either a page or one of two scan actions that open no page of their own. Paths from the menu
   * can begin with a slash and carry a query, while those given to `entry` are bare page paths.
   */
  url: PagePath | 'scan_bind_machine' | 'scan_cancel' | ''
}
export interface Module {
  /**
   * Also the right to the whole group: without it, `shownModules` drops the group even if the
   * account holds the rights to its entries.
   */
  key: string
  title: TextKey
  managementList: Entry[]
}

/** Entries that follow a menu page, and need its right. */
const withSameRight: Partial<Record<string, readonly Omit<Entry, 'key'>[]>> = {
  equipmentList: [
    { title: 'pages.machine.bindMachine', image: '/tolvoImg/item_37.png', url: 'scan_bind_machine' },
    {
      title: 'menu.goodsStock',
      image: '/tolvoImg/item_22.png',
      url: '/managementItem_2/machineList/machineList?type=stock',
    },
  ],
  offlineCoupon: [{ title: 'own.management.voidCode', image: '/tolvoImg/item_37.png', url: 'scan_cancel' }],
}

/**
 * The key is more than a name, because `shownModules` checks it as a right and also passes it to
 * `isInMenu`.
 */
const entry = (key: string, title: TextKey, icon: Component, url: PagePath): Entry => ({ key, title, icon, url })

/** Pages that the platform's menu lacks, added at the end of these groups. */
const withoutMenu: Partial<Record<string, readonly Entry[]>> = {
  dataStatistics: [
    entry(
      'abnormalOrders',
      'own.pageTitles.abnormalOrders',
      BanknoteX,
      'managementItem_15/abnormalOrders/abnormalOrders',
    ),
    entry('shareProfitSta', 'own.pageTitles.profitShares', ChartPie, 'managementItem_1/shareProfitSta/shareProfitSta'),
    entry(
      'refundCoinStatistics',
      'own.pageTitles.rechargeOverview',
      TrendingUp,
      'managementItem_1/refundCoinStatistics/refundCoinStatistics',
    ),
  ],
  equipment: [
    entry('machineRack', 'operate.channelList', Rows3, 'managementItem_5/machineChannel/machine'),
    entry('machineFollow', 'own.pageTitles.installations', Wrench, 'managementItem_5/machineFollow/machine'),
  ],
  commodity: [
    entry('goodsTags', 'own.pageTitles.goodsTags', Tag, 'managementItem_3/goodsTags/goodsTags'),
    entry('cloudRecipe', 'menu.cloudRecipeLibrary', BookOpenText, 'managementItem_20/cloudRecipe/cloudRecipe'),
    entry('myRecipe', 'menu.myRecipeLibrary', NotebookPen, 'managementItem_20/myRecipe/myRecipe'),
  ],
  advertisement: [
    entry('advertisingPhoto', 'own.pageTitles.photoAds', Images, 'managementItem_11/advertisingPhoto/advertisingPhoto'),
    entry('productPush', 'own.pageTitles.productPushes', Star, 'managementItem_11/productPush/productPush'),
  ],
  market: [
    entry('newUserGift', 'own.pageTitles.newUserGifts', PartyPopper, 'managementItem_12/newUserGift/newUserGift'),
    entry('payGift', 'own.pageTitles.payGifts', Gift, 'managementItem_12/payGift/payGift'),
  ],
  message: [
    entry('complaint', 'menu.complaintList', MessageSquareExclamationPoint, 'managementItem_15/complaint/list'),
  ],
  personal: [entry('sign', 'own.management.signLink', Signature, 'pages/sign/sign')],
}

/**
 * This group is written by hand and has its own right, `member`, which an account needs in
 * addition to the right of each entry.
 */
const members: Module = {
  key: 'member',
  title: 'own.management.members',
  managementList: [
    entry('userList', 'own.pageTitles.users', ContactRound, 'managementItem_7/userList/userList'),
    entry('vipCard', 'own.pageTitles.memberCards', IdCard, 'managementItem_7/vipCard/vipCard'),
    entry('consumption', 'own.management.creditAndPoints', Coins, 'managementItem_7/consumption/list'),
    entry('promotion', 'own.pageTitles.referrals', Share2, 'managementItem_7/promotion/record'),
    entry('blackList', 'blackList.pageTitle', UserRoundX, 'managementItem_7/blackList/blackList'),
  ],
}

/** The platform's menu with the additions above, and `members`. */
export const catalogue: readonly Module[] = arrToTree(menuTable.filter(node => node.type === 'menu')).flatMap(group => {
  // An addition appears only if its key matches a node of the menu. `equipmentList`, for example,
  // yields three entries in a row: its own, the binding of a machine and the stock of goods. All
  // three get the key `equipmentList`, so they are shown or hidden together.
  const module: Module = {
    key: group.key,
    title: group.i18nKey,
    managementList: [
      ...group.children.flatMap(({ key, i18nKey, img, minPath }): Entry[] => [
        { key, title: i18nKey, image: img, url: minPath },
        ...(withSameRight[key] ?? []).map(one => ({ key, ...one })),
      ]),
      ...(withoutMenu[group.key] ?? []),
    ],
  }
  // One group becomes two here, which is why the outer call is `flatMap`. Without a `market` group
  // in the menu, `members` would be missing too.
  return group.key === 'market' ? [members, module] : module
})

/** The modules that an account with these rights sees, each with its permitted entries. */
export function shownModules(modules: readonly Module[], rights: 'agent' | readonly string[]): readonly Module[] {
  // The main account passes this check for each key, but `isInMenu` below still applies to it.
  const holds = (key: string) => rights === 'agent' || rights.includes(key)
  // With the rights `machines` and `shelf`, a group `machines` stays but loses an entry `list`,
  // and a group `goods` goes although its entry `shelf` is permitted. The last filter must come
  // after the entries are filtered, since it removes the groups that this left empty. The spread
  // makes new groups, so the shared `catalogue` stays unchanged.
  return modules
    .filter(group => holds(group.key))
    .map(group => ({
      ...group,
      managementList: group.managementList.filter(({ key }) => !key || (holds(key) && isInMenu(key))),
    }))
    .filter(group => group.managementList.length)
}
