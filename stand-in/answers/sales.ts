// What the answers about orders, statistics and members share.
import { sameId } from '../../src/domain/records'
import type { Ask } from '../answer'
import { sell, type Order } from '../records/sales'
import type { World } from '../world'

/** Where every export can be fetched. */
export const report = '/static/report.csv'

export function ordersOf(world: World): Order[] {
  sell(world)
  return world.orders ?? []
}

/** A sum of money without what floating point adds. */
export const sum = <Field extends string>(rows: readonly Record<Field, number>[], field: Field): number =>
  Math.round(rows.reduce((total, row) => total + row[field] * 100, 0)) / 100

type Sale = { time: string; machine_id: number }
/** The times and the machines that a statistics page asks for. */
export function within(row: Sale, { fields, world }: Ask): boolean {
  const { begin_time = '', end_time = '', machine_id, machine_group, machine_type } = fields
  if ((begin_time && row.time < begin_time) || (end_time && row.time.slice(0, end_time.length) > end_time)) return false
  if (!machine_id && !machine_group && !machine_type) return true
  const machine = world.machines.find(one => one.machine_id === row.machine_id)
  return Boolean(
    machine &&
    (!machine_id || sameId(machine.machine_id, machine_id) || machine.machine_code === machine_id) &&
    (!machine_group || sameId(machine.machine_group_id, machine_group)) &&
    (!machine_type || sameId(machine.machine_has_type, machine_type)),
  )
}

/** What an order is about, by the names of the older pages. */
export function about(order: Order, world: World) {
  const machine = world.machines.find(one => one.machine_id === order.machine_id)
  const goods = world.goods.find(one => one.master_id === order.master_id)
  const member = world.members.find(one => one.user_id === order.user_id)
  const place_title = world.places.find(one => one.place_id === machine?.machine_place_id)?.place_title ?? ''
  const group_title = world.groups.find(one => one.group_id === machine?.machine_group_id)?.group_title ?? ''
  return {
    machine: { ...machine, place_title, place_name: place_title, group_title, group_name: group_title },
    order: {
      orders_id: order.id,
      orders_out: order.out,
      orders_type: machine?.machine_has_type,
      orders_time: order.time,
      orders_pay_time: order.time,
      orders_state: order.orders_state,
      order_result: order.result,
      order_pay_type: order.pay_type,
      orders_pay_type: order.pay_type,
      orders_pay_method: order.pay_method,
      orders_pay_money: order.pay_money,
      refund_money: order.refund_money,
      refund_refund_money: order.refund_money,
      refund_time: order.refund_time,
      orders_discount: order.coupon_lessen,
      active_discount: 0,
      member_discount: 0,
      order_active_id: 0,
      order_active_type: 0,
      order_active_title: '',
      coupon_title: order.coupon_lessen ? '满减券' : '无',
      order_tax_money: 0,
      order_share_title: '',
      name: member?.name ?? '',
      user_name: member?.name ?? '',
      mobile: member?.mobile ?? '',
    },
    line: {
      goods_cover: goods?.master_cover ?? '',
      goods_title: goods?.master_title ?? '',
      cost_price: goods?.master_cost_price,
      goods_price: goods?.master_price,
      promo_price: goods?.master_promotion_price,
      member_price: goods?.master_member_price,
      goods_num: order.num,
      detail_goods_num: order.num,
      detail_name: '04',
      detail_name_new: '04',
      detail_out_result: order.result,
      detail_channel_fail: order.result === 3 ? order.num : 0,
      detail_new_channel_failure: order.result === 3 ? ['04'] : [],
    },
  }
}
