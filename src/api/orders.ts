import { aList, isNothing, recordsOf } from './oddReplies'
import { bare, data, get, list, one, post, put, read, rows, shaped } from './operation'
import type { Amount, Id, OrderLine } from './records'

/** A sale as the order list gives it. */
export interface OrderRecord {
  id: Id
  /** The number that people see. */
  out: string
  time: string
  money: Amount
  pay_money: Amount
  /** The part paid from the member's consumption balance. */
  expend_money: Amount
  coupon_lessen: Amount
  refund_money: Amount
  profit: Amount
  /** Code and name of the way it was paid. */
  pay_type: Id
  pay_method: string
}
/** One page; `machine_id` is a machine's code, and every choice is empty for all. `success_state`: 1 success, 2 fail. */
export const getOrderList = read(
  '/new_admin/order/list',
  'agent_id begin_time end_time machine_id keyword page success_state?',
  list<OrderRecord>('out'),
)

/** A member's recharge. */
export interface RechargeOrderRecord {
  out: string
  time: string
  money: Amount
  pay_type: Id
  pay_method: string
  /** What was given on top. */
  free: Amount
  /** The plan. */
  title: string
  nickname: string
  free_coupon: Amount
  /** The member who recommended it, and what that brought. */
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
  /** The promotion; "无" or empty: none. */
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
    /** 1 big, 2 small. */
    is_cup: number
    /** Of the picture on the foam, and of the lid. */
    stamp_price: Amount
    cap_price: Amount
    num: number
    success_num: number
  }[]
}
export const getOrderDetail = read('/new_admin/order/info', 'orders_id', one<OrderDetail>({ detail: aList }))

/** The rental of a children's car. */
export interface CarOrderRecord {
  orders_out: string
  orders_time: string
  orders_pay_time: string
  /** Begin and end of the rental. */
  confirm_time: string
  orders_submit_time: string
  refund_time?: string
  /** 10, 11 not settled, 20 paid, 21, 22 refund asked, 23 refused, 24 allowed, 30 refunded. */
  orders_state: number
  /** 1 not authorised, 2 running, 3 completed, 4 cancelled. */
  ask: number
  order_pay_type: Id
  orders_pay_method: string
  orders_pay_money: Amount
  /** In minutes. */
  use_time: Amount
  /** The fare: length of the first period, price of a minute in it and after it, the most of a day. */
  before_time: Amount
  before_money: Amount
  after_money: Amount
  top_money: Amount
  /** What the first period and the rest came to. */
  money1: Amount
  money2: Amount
  orders_discount: Amount
  /** A member's rate, 0 to 10. */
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
  /** Some servers use one name, some the other. */
  group_title?: string
  group_name?: string
  channel_name: string
  goods_title: string
  goods_cover: string
  refund?: { refund_refund_money: Amount }
}
export const shareCarOrderDetail = read('/nomall/car/order_detail', 'orders_out', one<CarOrderRecord>())

/** What was taken from a weighing cabinet. */
export interface WeighingOrderRecord {
  orders_out: string
  orders_time: string
  orders_pay_time: string
  orders_state: number
  orders_pay_type: Id
  orders_pay_money: Amount
  refund_money: Amount
  refund_time?: string
  orders_discount: Amount
  /** A member's rate, 0 to 10. */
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
  /** Prices are for 500 g, `detail_goods_num` is in grams. */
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
/** `type` is the family. */
export const weightOrderDetail = read(
  '/freshmall/My/getOrdersDetail',
  'type orders_id',
  shaped(data<WeighingOrderRecord>(), order => ({
    ...order,
    machine: { ...order.machine },
    goods: recordsOf<WeighingOrderRecord['goods'][number]>([order.goods].flat()),
  })),
)

/** An order whose money may be asked back. */
export interface RefundRequestRecord {
  orders_id: Id
  orders_out: string
  /** The family of its machine. */
  orders_type: number
  /** 21, 22 refund asked, 30 refunded. */
  orders_state: number
  orders_pay_time: string
  /** Empty while nothing was refunded. */
  refund_time: string
  /** A weighing cabinet's order has the second one. */
  order_pay_type?: Id
  orders_pay_type?: Id
  orders_pay_method: string
  orders_pay_money: Amount
  machine_code: string
  machine_title: string
  place_title: string
  user_name: string
}
/** One page of 20; `count` are all orders, `refund_count` those that wait for a decision. */
export const getRefundList = read(
  '/nomall/refund/get_order_list_test',
  'agent_id state page wd machine_place_id? machine_group_id? is_screen? machine_has_type? machine_has_dev? star_time? end_time? result?',
  shaped(bare<{ list?: unknown; count?: { count?: number; refund_count?: number } }>(), ({ list: rows, count }) =>
    // Without an envelope any page of a proxy could be "no orders".
    (Array.isArray(rows) || isNothing(rows)) && (rows !== undefined || count !== undefined)
      ? {
          rows: recordsOf<RefundRequestRecord>(rows),
          count: Number(count?.count) || 0,
          refund_count: Number(count?.refund_count) || 0,
        }
      : undefined,
  ),
)

/** An order of any family but weighing cabinets and children's cars. */
export interface OlderOrderDetail {
  order_info: {
    orders_out: string
    orders_time: string
    orders_pay_time: string
    orders_state: number
    order_result: number
    order_pay_type: Id
    orders_pay_method: string
    orders_pay_money: Amount
    refund_refund_money: Amount
    refund_time?: string
    active_discount: Amount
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
    /** 1: `machine_address` holds; 2: `machine_street`. */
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
/** `type` is the family; a juice machine's order comes with its one line outside of a list. */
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

export const orderRefund = post('/nomall/refund/refund', 'orders_id type orders_refund_money')
export const refuseRefund = post('/nomall/refund/refuse_refund', 'orders_id type status:23')
/** `type`: 1 everything, 2 an amount that was typed in. */
export const carOrderRefund = post('/nomall/car/orderRefund', 'orders_out type refund_money')
export const carOrderCancel = post('/nomall/car/userCancel', 'type orders_out')
/** `type` is 1 when the order's pay type is 20, else 2; `time` are the minutes used. */
export const confirmCarOrder = post('/nomall/car/accomplishAgentOrder', 'type orders_out time')

const refundSetting = '/nomall/refund/get_refund_set'
/** The amount up to which refunds are given without being decided on; 0: off, empty: never set. */
export const settingRefund = {
  read: get(
    refundSetting,
    'agent_id',
    // A refusal has a state, and says nothing of the limit.
    shaped(bare<{ refund_set?: Amount | null; state?: number }>(), ({ refund_set, state }) =>
      refund_set === undefined && state !== undefined ? undefined : (refund_set ?? ''),
    ),
  ),
  save: put(refundSetting, 'agent_id refund_set'),
}

/** What somebody took from a weighing cabinet and did not pay for. */
export interface AbnormalOrderRecord {
  orders_id: Id
  /** The family. */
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

// No page starts what follows
export const getRefundListNew = read(
  '/new_admin/refund_order/list',
  'agent_id type style begin_time end_time keyword page',
)
