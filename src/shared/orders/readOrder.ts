import type { Answer } from '@/api/operation'
import {
  getRefundOrderDetail,
  shareCarOrderDetail,
  weightOrderDetail,
  type CarOrderRecord,
  type OlderOrderDetail,
  type WeighingOrderRecord,
} from '@/api/orders'
import type { Amount, Id, OrderLine } from '@/api/records'
import { machineFamilies } from '@/domain/machineFamilies'
import { payTypes } from '@/shared/payTypes'

const { weightType, shareCarType } = machineFamilies

/** An order as the detail pages show it, for all kinds of machines. */
export interface Order {
  family: number
  number: string
  createdAt: string
  paidAt: string
  refundedAt: string
  /** 10 and 11 unpaid, 20 paid, 21 and 22 refund requested, 23 refund refused, 24 refund allowed, 30 refunded. */
  state: number
  /** 1 not shipped, 2 shipped, 3 error, 4 shipping. */
  result: number
  payWay: string
  paid: Amount
  /** The refunded amount or, until a decision is made, the requested one. */
  refund: Amount
  discount: Amount
  /** The share that a member pays, in tenths. Empty or 0 means all. */
  memberRate: Amount
  promotion: { id: Id; type: number; title: string }
  coupon: string
  tax: Amount
  shareTitle: string
  machine: { code: string; title: string; address: string; place: string; group: string }
  buyer: { name: string; phone: string }
  lines: OrderLine[]
  /** Only for children's cars. */
  ride?: CarOrderRecord
}

/** Defaults for fields that some kinds of orders lack. */
const nothing = {
  refundedAt: '',
  tax: '',
  shareTitle: '',
  result: 2,
  buyer: { name: '', phone: '' },
}
/** Some replies say "none" in Chinese. */
const named = (title: string) => (title === '无' ? '' : title)
/** NaN if the state is missing, since 0 would count as unpaid. */
const stateOf = (state: unknown) => parseInt(String(state))

const sale = (type: number, { order_info: order, machine_info: machine, goods_list }: OlderOrderDetail): Order => ({
  family: Number(machine.machine_has_type) || type,
  number: order.orders_out,
  createdAt: order.orders_time,
  paidAt: order.orders_pay_time,
  refundedAt: order.refund_time ?? '',
  state: stateOf(order.orders_state),
  result: Number(order.order_result),
  payWay: payTypes(type, order.order_pay_type, order.orders_pay_method),
  paid: order.orders_pay_money,
  refund: order.refund_refund_money,
  discount: order.active_discount,
  memberRate: order.member_discount,
  promotion: {
    id: order.order_active_id,
    type: Number(order.order_active_type),
    title: named(order.order_active_title),
  },
  coupon: named(order.coupon_title),
  tax: order.order_tax_money,
  shareTitle: order.order_share_title,
  machine: {
    code: machine.machine_code,
    title: machine.machine_title,
    address: Number(machine.machine_has_address) === 1 ? machine.machine_address : machine.machine_street,
    place: machine.place_name,
    group: machine.group_name,
  },
  buyer: { name: order.name, phone: order.mobile },
  lines: goods_list,
})

const weighed = (order: WeighingOrderRecord): Order => ({
  ...nothing,
  family: weightType,
  number: order.orders_out,
  createdAt: order.orders_time,
  paidAt: order.orders_pay_time,
  refundedAt: order.refund_time ?? '',
  state: stateOf(order.orders_state),
  payWay: payTypes(weightType, order.orders_pay_type),
  paid: order.orders_pay_money,
  refund: order.refund_money,
  discount: order.orders_discount,
  memberRate: order.discount,
  promotion: { id: 0, type: 0, title: named(order.order_active_title) },
  coupon: named(order.coupon_title),
  machine: {
    code: order.machine.machine_code,
    title: order.machine.machine_title,
    address: order.machine.machine_address,
    place: order.machine.place_title,
    group: order.machine.group_title,
  },
  lines: order.goods.map(goods => ({
    goods_cover: goods.detail_goods_cover,
    goods_title: goods.detail_goods_title,
    cost_price: goods.detail_new_cost_price,
    goods_price: goods.detail_goods_price,
    promo_price: goods.detail_new_promo_price,
    member_price: goods.detail_new_member_price,
    detail_goods_num: goods.detail_goods_num,
    detail_name: goods.detail_channel_name,
  })),
})

const ridden = (ride: CarOrderRecord): Order => ({
  ...nothing,
  family: shareCarType,
  number: ride.orders_out,
  createdAt: ride.orders_time,
  paidAt: ride.orders_pay_time,
  refundedAt: ride.refund_time ?? '',
  state: stateOf(ride.orders_state),
  payWay: ride.orders_pay_method,
  paid: ride.orders_pay_money,
  refund: ride.refund?.refund_refund_money ?? 0,
  discount: ride.orders_discount,
  memberRate: ride.discount,
  promotion: { id: 0, type: 0, title: named(ride.order_active_title) },
  coupon: named(ride.coupon_title),
  machine: {
    code: ride.machine_code,
    title: ride.machine_title,
    address: ride.machine_address,
    place: ride.place_name,
    group: ride.group_title || ride.group_name || '',
  },
  buyer: { name: ride.name, phone: ride.mobile },
  lines: [{ goods_cover: ride.goods_cover, goods_title: ride.goods_title, detail_name: ride.channel_name }],
  ride,
})

const seenAs = <Reply>(answer: Answer<Reply>, order: (reply: Reply) => Order): Answer<Order> =>
  answer.ok ? { ...answer, value: order(answer.value) } : answer

export const readSale = async (type: number, orders_id: Id): Promise<Answer<Order>> =>
  seenAs(await getRefundOrderDetail({ orders_id, type }), order => sale(type, order))
export const readWeighing = async (type: number, orders_id: Id): Promise<Answer<Order>> =>
  seenAs(await weightOrderDetail({ type, orders_id }), weighed)
export const readRide = async (orders_out: string): Promise<Answer<Order>> =>
  seenAs(await shareCarOrderDetail({ orders_out }), ridden)

/** Loads an order: a car ride by its number, others by their id. */
export function readOrder(family: number, orders_id: Id, orders_out: string): Promise<Answer<Order>> {
  if (family === shareCarType) return readRide(orders_out)
  return family === weightType ? readWeighing(family, orders_id) : readSale(family, orders_id)
}
