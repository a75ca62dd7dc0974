import { aList, recordsOf, textOf } from './oddReplies'
import { bare, figures, get, inData, link, list, page, post, read, rows, shaped } from './operation'
import type { Amount, Id } from './records'

export { getRefundOrderDetail as getOrderDetail } from './orders'

export interface RevenueTotal {
  pay_money: Amount
  pay_orders: Amount
  total_orders: Amount
  profit: Amount
  /** Cash returned as change. */
  offline_cash_change: Amount
  total_goods_number: Amount
  success_goods_number: Amount
  member_recharge_money: Amount
  /** Paid with consumption credit. */
  expend_pay_money: Amount
  coupon_pay_money: Amount
  member_pay_money: Amount
  cash_pay_money: Amount
  bank_card_pay_money: Amount
  online_refund_money: Amount
  active_users: Amount
  active_member_users: Amount
  /** New members, and how many of them were referred. */
  increase_member: Amount
  spread_member: Amount
}
export const getRevenueTotal = read(
  '/new_admin/order/total',
  'agent_id begin_time end_time machine_id= machine_group= machine_type=',
  figures<RevenueTotal>(),
)
/** The revenue of one day. */
export type RevenueDay = { pay_date: string } & Pick<
  RevenueTotal,
  | 'pay_money'
  | 'pay_orders'
  | 'success_goods_number'
  | 'member_pay_money'
  | 'expend_pay_money'
  | 'coupon_pay_money'
  | 'online_refund_money'
  | 'profit'
  | 'increase_member'
  | 'spread_member'
>
export const getRevenueStatic = read(
  '/new_admin/order/static',
  'agent_id begin_time end_time machine_id= machine_group= machine_type= page',
  page<RevenueDay>(),
)
export const exportRevenueReport = read(
  '/new_admin/order/export',
  'agent_id begin_time end_time machine_id= machine_group= machine_type=',
  link(),
)

export interface GoodsSales {
  goods_image: string
  goods_title: string
  pay_goods_number: Amount
  pay_money: Amount
  profit: Amount
}
export const getGoodsStatic = read(
  '/new_admin/good/static',
  'agent_id begin_time end_time machine_id= machine_group= machine_type= page cate_id=',
  list<GoodsSales>('goods_title'),
)
export const exportGoodsReport = read(
  '/new_admin/good/export',
  'agent_id begin_time end_time machine_id= machine_group= machine_type= cate_id=',
  link(),
)

/** The recharges of a period. */
export interface RechargeFigures {
  orders_money: Amount
  count: Amount
  pay_count: Amount
  /** `pay_count` in percent of `count`. */
  success_p: Amount
  /** The growth since the previous period, in percent. */
  zhengzl: Amount
  info: { orders_id: Id }[]
}
/** `namedPeriodFields` returns the fields of the period. `tab`: 0 figures, 1 orders. */
export const rechargeStaData = read(
  '/nomall/tongji/get_recharge',
  'agent_id type start_time end_time page tab machine_code machine_place_id machine_group_id is_screen machine_has_type machine_has_dev title',
  bare<RechargeFigures>({ info: aList }),
)
export interface RechargeOrderDetail {
  orders_id: Id
  orders_out: string
  orders_time: string
  orders_pay_time: string
  /** The recharge plan. */
  orders_title: string
  /** The member's payment, and the credit for it. */
  orders_money: Amount
  total_money: Amount
  machine_code: string
  machine_title: string
  machine_address: string
  place_name: string
  group_name: string
  name: string
  mobile: string
}
export const rechargeOrderDetail = read(
  '/nomall/tongji/recharge_order_detail',
  'orders_id',
  bare<RechargeOrderDetail>(),
)

/** A profit-sharing agreement for places or communities (neighbourhoods with a shop of their own). */
export interface ShareConfig {
  share_id: Id
  share_title: string
  /** The accounts that get a share. */
  detail: { id: Id }[]
}
/** `type`: 1 communities, 2 places. */
export const profitOrCommission = get(
  '/nomall/account/config',
  'agent_id style=1 type',
  list<ShareConfig>({ detail: aList }),
)

/** The totals of profit shares. `success_order` and `success_average` exist only for places. */
export interface ShareTotal {
  revenue_money: Amount
  total_count: Amount
  pay_count: Amount
  order_conversion: Amount
  success_order?: Amount
  success_average?: Amount
  pay_money: Amount
  refund_money: Amount
  /** The growth since the previous period, in percent. */
  rose: Amount
  discount_money: Amount
  balance_money: Amount
  profit_money: Amount
  user_count: Amount
  nlist?: ShareSales[]
}
/** The sales of one share. `total_profit_money` is the whole profit, `profit_money` the account's part. */
export interface ShareSales {
  share_id: Id
  share_title: string
  pay_count: Amount
  success?: Amount
  revenue: Amount
  total_profit_money: Amount
  profit_money: Amount
}
/** An order with a profit share. Only orders of places have `type` (the machine family) and `rate` (the account's percentage). */
export interface ShareOrderRow {
  type?: number
  orders_id: Id
  orders_time: string
  orders_out: string
  revenue_money: Amount
  total_profit_money: Amount
  profit_money: Amount
  rate?: Amount
}

/** The server's names for a place's `ShareTotal`. */
interface PlaceTotal {
  pay_money: Amount
  orders_count: Amount
  order_pay: Amount
  success_p: Amount
  success_order: Amount
  success_average: Amount
  nr_pay_money: Amount
  refund_money: Amount
  zhengzl: Amount
  discount_money: Amount
  balance_pay: Amount
  orders_pro: Amount
  active_user: Amount
  orders_list?: unknown
}
interface PlaceShare {
  m_share_id?: Id
  title?: string
  count?: Amount
  num?: Amount
  money?: Amount
  profit_total?: Amount
  profit?: Amount
}
/** `namedPeriodFields` returns the fields of the period. */
export const getRevenueData = read(
  '/nomall/tongji/get_yingshou',
  'agent_id account_id start_time end_time share_id is_commission=1 page=1 num=10 index=1 type',
  shaped(bare<PlaceTotal>(), (place): ShareTotal => ({
    revenue_money: place.pay_money,
    total_count: place.orders_count,
    pay_count: place.order_pay,
    order_conversion: place.success_p,
    success_order: place.success_order,
    success_average: place.success_average,
    pay_money: place.nr_pay_money,
    refund_money: place.refund_money,
    rose: place.zhengzl,
    discount_money: place.discount_money,
    balance_money: place.balance_pay,
    profit_money: place.orders_pro,
    user_count: place.active_user,
    nlist: recordsOf<PlaceShare>(place.orders_list).map(row => ({
      share_id: row.m_share_id ?? 0,
      share_title: row.title ?? '',
      pay_count: row.count ?? 0,
      success: row.num ?? 0,
      revenue: row.money ?? 0,
      total_profit_money: row.profit_total ?? 0,
      profit_money: row.profit ?? 0,
    })),
  })),
)
interface PlaceOrder {
  type: number
  orders_id: Id
  time: string
  orders_out: string
  money: Amount
  profit_tptal: Amount
  profit: Amount
  rate: Amount
}
/** A page with fewer than 5 orders is the last. */
export const placeStaOrders = read(
  '/nomall/tongji/place_order',
  'agent_id type start_time end_time share_id account_id page is_commission=1',
  shaped(bare<{ detail?: unknown }>(), ({ detail }) =>
    recordsOf<PlaceOrder>(detail).map(({ time, money, profit_tptal, profit, ...order }): ShareOrderRow => ({
      ...order,
      orders_time: textOf(time),
      revenue_money: money,
      total_profit_money: profit_tptal,
      profit_money: profit,
    })),
  ),
)

/** `numberedPeriodFields` returns the fields of the period. */
export const comShareProfitData = read(
  '/nomall/tongji/networkProfit',
  'agent_id type start_time end_time share_id account_id',
  inData(figures<ShareTotal>({ nlist: aList })),
)
export const comProfitOrders = read(
  '/nomall/tongji/profitDetail',
  'agent_id type start_time end_time share_id account_id page pagesize=20',
  rows<ShareOrderRow>('orders_time'),
)

/**
 * A monthly report. `etype`: 0 machines, 1 a profit share (`machine_place_id` is then its id), 3 a place. `date`: such as 202605.
 */
export const downloadReport = read(
  '/nomall/tongji/exports',
  'agent_id account_id etype date machine_code? machine_place_id? machine_group_id? machine_has_type? is_screen? machine_has_dev?',
  link(),
)
export const communityReport = read('/nomall/tongji/networkExports', 'agent_id date network_id', link())
export const comProfitReport = read('/nomall/tongji/networkProfitExports', 'agent_id date share_id', link())
export const temperatureReport = read('/new_admin/machine/temp_export', 'begin_time end_time machine_code', link())

// Unused from here on
export const goodsStatData = read(
  '/nomall/tongji/get_goods',
  'agent_id type start_time end_time page machine_code machine_place_id machine_group_id is_screen machine_has_type machine_has_dev cate_id tab order_by',
)
export const getRevenueOrder = read(
  '/nomall/tongji/get_order_list',
  'agent_id type page start_time end_time machine_code machine_place_id machine_group_id is_screen machine_has_type machine_has_dev',
)
export const gameStatData = read(
  '/nomall/tongji/get_game',
  'agent_id type start_time end_time page tab machine_code machine_place_id machine_group_id is_screen machine_has_type machine_has_dev title',
)
export const gameOrdersDetail = read('/nomall/tongji/game_order_detail', 'orders_id style')
export const comStatisticsData = read('/nomall/tongji/networkStat', 'agent_id type network_id start_time end_time')
export const getCommunityOrders = read(
  '/nomall/tongji/ordersDetail',
  'agent_id type network_id start_time end_time page pagesize',
)
export const commissionStaData = read(
  '/nomall/tongji/networkCommission',
  'agent_id type start_time end_time share_id account_id',
)
export const commissionStaOrders = read(
  '/nomall/tongji/commissionDetail',
  'agent_id type start_time end_time share_id account_id page pagesize',
)
export const comCommissionReport = read('/nomall/tongji/networkCommissionExports', 'agent_id date share_id')
export const benefitInfo = read('/nomall/account/check_list', 'agent_id place_id')
export const benefitSearch = read('/nomall/account/check_date', 'start_time end_time place_id check_id page')
/** For accounts that share profit. `administration.ts` has the same for sub-accounts. */
export const createAccount = post('/nomall/account/check_account_create', 'agent_id nickname mobile id= agreement=')
export const delAccount = post('/nomall/account/check_account_delete', 'agent_id id')
export const getAccountList = read('/nomall/account/check_account_index', 'agent_id')
export const createDivide = post('/nomall/account/check_create', 'agent_id place_id detail')
