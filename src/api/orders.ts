import { aList, isNothing, recordsOf } from './oddReplies'
import { bare, data, get, list, one, post, put, read, rows, shaped } from './operation'
import type { Amount, Id, OrderLine } from './records'

export interface OrderRecord {
  id: Id
  /** The order number that users see. */
  out: string
  time: string
  money: Amount
  pay_money: Amount
  /** The part paid with credit that members get for points. */
  expend_money: Amount
  coupon_lessen: Amount
  refund_money: Amount
  profit: Amount
  /** Code and name of the payment method. */
  pay_type: Id
  pay_method: string
}
/** `machine_id` takes a machine's code. `success_state`: 1 success, 2 failure. */
export const getOrderList = read(
  '/new_admin/order/list',
  'agent_id begin_time end_time machine_id keyword page success_state?',
  list<OrderRecord>('out'),
)

export interface RechargeOrderRecord {
  out: string
  time: string
  money: Amount
  pay_type: Id
  pay_method: string
  /** The amount credited to the member. */
  free: Amount
  /** The recharge plan. */
  title: string
  nickname: string
  /** The value of the coupons that came with the recharge. */
  free_coupon: Amount
  /** The member who referred the buyer, and his reward. */
  tg_nickname: string
  tg_free_coupon: Amount
}
export const getRechargeOrderList = read(
  '/new_admin/recharge_order/list',
  'agent_id begin_time end_time machine_id keyword page success_state?',
  list<RechargeOrderRecord>('out'),
)

export interface OrderDetail extends Omit<OrderRecord, 'id'> {
  pay_time: string
  orders_refund_time: string
  tax_money: Amount
  /** The promotion. "无" or empty: none. */
  active_name: string
  active_lessen: Amount
  /** 1 not shipped, 2 shipped, 3 error, 4 shipping. */
  result: number
  machine_code: string
  machine_name: string
  machine_address: string
  user_login_id: Id
  user_login_nickname: string
  detail: {
    name: string
    pic: string
    /** 1: sold under the promotion. */
    active_is_good: number
    channel_name: string
    cost_price: Amount
    price: Amount
    /** The cup: 1 big, 2 small. */
    is_cup: number
    /** The prices of latte art and of the lid. */
    stamp_price: Amount
    cap_price: Amount
    num: number
    success_num: number
  }[]
}
export const getOrderDetail = read('/new_admin/order/info', 'orders_id', one<OrderDetail>({ detail: aList }))

export interface CarOrderRecord {
  orders_out: string
  orders_time: string
  orders_pay_time: string
  /** Start and end of the rental. */
  confirm_time: string
  orders_submit_time: string
  refund_time?: string
  /** The payment: 10 and 11 unpaid, 20 paid, 21 and 22 refund requested, 23 refund refused, 24 refund allowed, 30 refunded. */
  orders_state: number
  /** The state of the rental: 1 not authorised, 2 running, 3 completed, 4 cancelled. */
  ask: number
  order_pay_type: Id
  orders_pay_method: string
  orders_pay_money: Amount
  /** In minutes. */
  use_time: Amount
  /** The fare: minutes of the first period, price per minute during and after it, highest fare ("Daily limit" on the screen). */
  before_time: Amount
  before_money: Amount
  after_money: Amount
  top_money: Amount
  /** The cost of the first period, and of the rest. */
  money1: Amount
  money2: Amount
  orders_discount: Amount
  /** The member's price in tenths: 8.5 saves 15 %. */
  discount: Amount
  discount_money: Amount
  coupon_discount: Amount
  activityDiscount: Amount
  VIPDiscount: Amount
  allDiscount: Amount
  orders_coupon_lessen?: Amount
  coin_money?: Amount
  active_discount?: Amount
  member_money?: Amount
  orders_carriage?: Amount
  /** "无" or empty: none. */
  coupon_title: string
  order_active_title: string
  name: string
  mobile: string
  network_title?: string
  network_address?: string
  manage_name?: string
  manage_mobile?: string
  machine_code: string
  machine_title: string
  machine_address: string
  machine_place_id: Id
  place_name: string
  machine_group_id: Id
  /** Servers send one of these two. */
  group_title?: string
  group_name?: string
  channel_name: string
  goods_title: string
  goods_cover: string
  refund?: { refund_refund_money: Amount }
}
export const shareCarOrderDetail = read('/nomall/car/order_detail', 'orders_out', one<CarOrderRecord>())

export interface WeighingOrderRecord {
  orders_out: string
  orders_time: string
  orders_pay_time: string
  /** 20 paid, 21 and 22 refund requested, 23 refund refused, 24 refund allowed, 30 refunded. */
  orders_state: number
  orders_pay_type: Id
  orders_pay_money: Amount
  refund_money: Amount
  refund_time?: string
  orders_discount: Amount
  /** The member's price in tenths: 8.5 saves 15 %. */
  discount: Amount
  order_active_title: string
  /** "无" or empty: none. */
  coupon_title: string
  machine: {
    machine_code: string
    machine_title: string
    machine_address: string
    machine_place_id: Id
    place_title: string
    machine_group_id: Id
    group_title: string
  }
  /** Prices are per 500 g, `detail_goods_num` is in grams. */
  goods: {
    detail_goods_cover: string
    detail_goods_title: string
    detail_new_cost_price: Amount
    detail_goods_price: Amount
    detail_new_promo_price: Amount
    detail_new_member_price: Amount
    detail_goods_num: Amount
    detail_channel_name: string
  }[]
}
/** `type` is the machine family. */
export const weightOrderDetail = read(
  '/freshmall/My/getOrdersDetail',
  'type orders_id',
  shaped(data<WeighingOrderRecord>(), order => ({
    ...order,
    machine: { ...order.machine },
    goods: recordsOf<WeighingOrderRecord['goods'][number]>([order.goods].flat()),
  })),
)

export interface RefundRequestRecord {
  orders_id: Id
  orders_out: string
  /** The machine family. */
  orders_type: number
  /** 21 and 22 refund requested, 30 refunded. */
  orders_state: number
  orders_pay_time: string
  /** Empty without a refund. */
  refund_time: string
  /** Orders of weighing cabinets have `orders_pay_type` instead. */
  order_pay_type?: Id
  orders_pay_type?: Id
  orders_pay_method: string
  orders_pay_money: Amount
  machine_code: string
  machine_title: string
  place_title: string
  user_name: string
}
/** Returns 20 a page. `state` 1: only orders that wait for a decision. Their number is the sum of all pages' `refund_count`. */
export const getRefundList = read(
  '/nomall/refund/get_order_list_test',
  'agent_id state page wd machine_place_id? machine_group_id? is_screen? machine_has_type? machine_has_dev? star_time? end_time? result?',
  shaped(bare<{ list?: unknown; count?: { count?: number; refund_count?: number } }>(), ({ list: rows, count }) =>
    // The reply has no `state`. Without this check, a proxy's JSON could pass for an empty list.
    (Array.isArray(rows) || isNothing(rows)) && (rows !== undefined || count !== undefined)
      ? {
          rows: recordsOf<RefundRequestRecord>(rows),
          count: Number(count?.count) || 0,
          refund_count: Number(count?.refund_count) || 0,
        }
      : undefined,
  ),
)

/** An order of any family except weighing cabinets and children's cars. */
export interface OlderOrderDetail {
  order_info: {
    orders_out: string
    orders_time: string
    orders_pay_time: string
    /** 20 paid, 21 and 22 refund requested, 23 refund refused, 24 refund allowed, 30 refunded. */
    orders_state: number
    /** 1 not shipped, 2 shipped, 3 error, 4 shipping. */
    order_result: number
    order_pay_type: Id
    orders_pay_method: string
    orders_pay_money: Amount
    refund_refund_money: Amount
    refund_time?: string
    active_discount: Amount
    /** The member's price in tenths: 8.5 saves 15 %. */
    member_discount: Amount
    order_tax_money: Amount
    order_active_id: Id
    order_active_type: number
    order_active_title: string
    coupon_title: string
    order_share_title: string
    name: string
    mobile: string
  }
  machine_info: {
    machine_code: string
    machine_title: string
    machine_has_type: number
    /** 1: use `machine_address`, 2: use `machine_street`. */
    machine_has_address: number
    machine_address: string
    machine_street: string
    machine_place_id: Id
    place_name: string
    machine_group_id: Id
    group_name: string
  }
  goods_list: OrderLine[]
}
/** `type` is the machine family. A juice order has a single line, sent without a list. */
export const getRefundOrderDetail = read(
  '/nomall/refund/get_order_detail',
  'orders_id type',
  shaped(bare<Omit<OlderOrderDetail, 'goods_list'> & { goods_list?: OrderLine | OrderLine[] }>(), order =>
    order.order_info
      ? {
          ...order,
          machine_info: { ...order.machine_info },
          goods_list: recordsOf<OrderLine>([order.goods_list].flat()),
        }
      : undefined,
  ),
)

/** `type` is the machine family, as in `refuseRefund`. */
export const orderRefund = post('/nomall/refund/refund', 'orders_id type orders_refund_money')
export const refuseRefund = post('/nomall/refund/refuse_refund', 'orders_id type status:23')
/** `type`: 1 refunds the whole amount, 2 `refund_money`. */
export const carOrderRefund = post('/nomall/car/orderRefund', 'orders_out type refund_money')
/** `type` is the machine family. */
export const carOrderCancel = post('/nomall/car/userCancel', 'type orders_out')
/** Ends a ride of `time` minutes. `type`: 1 if `order_pay_type` is 20, else 2. */
export const confirmCarOrder = post('/nomall/car/accomplishAgentOrder', 'type orders_out time')

const refundSetting = '/nomall/refund/get_refund_set'
/** Up to this amount, the server pays refunds without the operator's decision. 0: none, empty: never set. */
export const settingRefund = {
  read: get(
    refundSetting,
    'agent_id',
    // A refusal has a state, but no limit.
    shaped(bare<{ refund_set?: Amount | null; state?: number }>(), ({ refund_set, state }) =>
      refund_set === undefined && state !== undefined ? undefined : (refund_set ?? ''),
    ),
  ),
  save: put(refundSetting, 'agent_id refund_set'),
}

/** Goods taken from a weighing cabinet without payment. */
export interface AbnormalOrderRecord {
  orders_id: Id
  /** The machine family. */
  orders_type: number
  orders_out: string
  orders_time: string
  machine_code: string
  machine_title: string
  machine_has_dev: number
  machine_has_screen: number
  place_title: string
  name: string
  mobile: string
}
export const getAbnormalOrders = read(
  '/freshmall/Userorder/noPayOrder',
  'agent_id door_type:1',
  rows<AbnormalOrderRecord>('orders_out'),
)
/** `type`: 1 charges `money`, 2 cancels the order. */
export const changeAbnormalOrders = post('/freshmall/userorder/saveOrder', 'agent_id orders_id type money?')

// Unused from here on
export const getRefundListNew = read(
  '/new_admin/refund_order/list',
  'agent_id type style begin_time end_time keyword page',
)
