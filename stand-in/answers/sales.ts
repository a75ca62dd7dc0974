/*
 * Reads the world's orders and derives what several answers need from them: exact sums, a check
 * against the request's filter, savings, and one order's details under older field names. Orders
 * have to be read through `ordersOf`, because that call first brings `world.orders` up to date.
 * The other functions change nothing. They look up machines, members and goods by id on every
 * call, and cope with a record that has gone.
 */
import { sameId } from '../../src/domain/records'
import { matchesSearch } from '../../src/domain/search'
import type { Context } from '../answer'
import { isPaid, sell, type Order } from '../records/sales'
import type { World } from '../world'

export const reportPath = '/static/report.csv'

/** Invents the orders since the last call, and returns all orders. */
export function ordersOf(world: World): Order[] {
  // Has to come before the read, so that the new orders are in the list. Callers get the world's
  // own array, so a change to it changes the world.
  sell(world)
  return world.orders ?? []
}

/** Adds up amounts without floating-point errors. */
export const sum = <Field extends string>(rows: readonly Record<Field, number>[], field: Field): number =>
  Math.round(rows.reduce((total, row) => total + row[field] * 100, 0)) / 100

/**
 * The filter needs no more than these four fields, so any record that has them can be checked, not
 * just an order.
 */
type Sale = { out: string; time: string; machine_id: number; user_id: number }
/** The first value that isn't empty, 0 or 0000-00-00. */
const wanted = (...names: (string | undefined)[]) => names.find(value => value && !/^0+(-0+-0+.*)?$/.test(value)) ?? ''

/** Whether a sale matches the request's filter. Paths have different names for the same field. */
export function matchesFilter({ out, time, machine_id, user_id }: Sale, { fields, world }: Context): boolean {
  const begin = wanted(fields.begin_time, fields.star_time, fields.start_time)
  const end = wanted(fields.end_time)
  // Times are texts from year down to second, so comparing them as texts puts them in order.
  // `time` is cut to the length of `end` so that a bare date includes its whole day: for the end
  // 2024-05-31, a sale at 2024-05-31 18:20:00 is compared as 2024-05-31 and stays. Uncut, it would
  // count as later.
  if ((begin && time < begin) || (end && time.slice(0, end.length) > end)) return false

  // Holds either a machine's id or its code, whichever field it came from, so the check below
  // tries both.
  const code = wanted(fields.machine_id, fields.machine_code)
  const group = wanted(fields.machine_group, fields.machine_group_id)
  const family = wanted(fields.machine_type, fields.machine_has_type)
  // The arrow function keeps `map`'s index away from `wanted`, which takes any number of
  // arguments. With `map(wanted)`, a missing `network_id` would turn into its index, 1.
  const [place, community, model, screen] = [
    fields.machine_place_id,
    fields.network_id,
    fields.machine_has_dev,
    fields.is_screen,
  ].map(one => wanted(one))
  // Not passed through `wanted`, so a search for 0 still counts as a search.
  const words = fields.keyword ?? fields.wd ?? ''
  // Returns before the machine is looked up, so a sale whose machine has gone still counts while
  // nothing is asked about machines. With any of these filters set, such a sale is left out.
  if (![code, group, family, place, community, model, screen, words].some(Boolean)) return true

  const machine = world.machines.find(one => one.machine_id === machine_id)
  const fits = (choice: string | undefined, value: unknown) => !choice || sameId(choice, value)
  if (
    !machine ||
    !(fits(code, machine.machine_id) || machine.machine_code === code) ||
    !fits(group, machine.machine_group_id) ||
    !fits(family, machine.machine_has_type) ||
    !fits(place, machine.machine_place_id) ||
    !fits(community, machine.network_id) ||
    !fits(model, machine.machine_has_dev) ||
    !fits(screen, machine.machine_has_screen)
  )
    return false
  if (!words) return true
  // Looked up only for a search. If the buyer is unknown, the order number and the machine can
  // still match.
  const buyer = world.members.find(one => one.user_id === user_id)
  const names = [out, machine.machine_code, machine.machine_title, buyer?.user_id, buyer?.name, buyer?.mobile]
  return names.some(name => matchesSearch(name, words))
}

/** The payment types of weighing cabinets (6) and children's cars (9). */
const phonePayments: Partial<Record<number, [number, number]>> = { 6: [2, 4], 9: [20, 21] }
/** Ice cream, juice and yogurt machines count the failed pieces. The other families list the failed lanes. */
const countFailures = [3, 4, 12]
const isDrink = (family: number | undefined) => family === 5 || family === 8

/** The total savings on an order, and the part that the buyer saved as a member. */
export function savingsOf({ orders_state, money, pay_money, coupon_lessen, active_lessen }: Order) {
  // A paid order of 20 for which 15 was paid, with a coupon of 3 and no promotion, gives `all` 5
  // and `asMember` 2. An unpaid order counts just its coupon and promotion, so its `asMember` is
  // 0.
  const all = isPaid(orders_state) ? Math.round((money - pay_money) * 100) / 100 : coupon_lessen + active_lessen
  return { all, asMember: Math.max(0, Math.round((all - coupon_lessen - active_lessen) * 100) / 100) }
}

/** The address that the machine reports, or that its operator has entered. */
export const addressOf = (machine: World['machines'][number]): string =>
  machine.machine_has_address === 1 ? machine.machine_address : machine.machine_street

/** An order with its machine and goods, by the field names of older pages. */
export function orderDetails(order: Order, world: World) {
  const saved = savingsOf(order).all
  const machine = world.machines.find(one => one.machine_id === order.machine_id)
  const goods = world.goods.find(one => one.master_id === order.master_id)
  const member = world.members.find(one => one.user_id === order.user_id)
  const promotion = world.activities.find(one => one.active_id === order.active_id)
  const place_title = world.places.find(one => one.place_id === machine?.machine_place_id)?.place_title ?? ''
  const group_title = world.groups.find(one => one.group_id === machine?.machine_group_id)?.group_title ?? ''
  const family = machine?.machine_has_type ?? 0
  // Even order ids get the first type and odd ids the second: in family 6, order 40 gets 2 and
  // order 41 gets 4. Families without an entry give undefined, and the order's own payment type is
  // used.
  const byPhone = phonePayments[family]?.[order.id % 2]
  const paid_time = order.pay_money ? order.time : ''
  // Derived from the goods, so the same goods are in the same lane each time, from 01 to 09. For
  // `master_id` 14, 14 % 9 = 5 gives lane 06, and on machine 118 the lane id 118006.
  const lane = String(1 + (order.master_id % 9)).padStart(2, '0')
  const prices = {
    cost_price: goods?.master_cost_price,
    promo_price: goods?.master_promotion_price,
    member_price: goods?.master_member_price,
  }
  // Callers pick the parts they need. Several values appear under two names because pages differ.
  // `machine_tax` is a percentage: 20 paid at 6 gives 120 / 100 = 1.2.
  // `detail_new_channel_failure` is a number for the families in `countFailures` and a list of
  // lanes for the others, empty if nothing failed.
  return {
    machine: {
      ...machine,
      machine_address: machine && addressOf(machine),
      place_title,
      place_name: place_title,
      group_title,
      group_name: group_title,
    },
    order: {
      orders_id: order.id,
      orders_out: order.out,
      orders_type: family,
      orders_time: order.time,
      orders_pay_time: paid_time,
      orders_state: order.orders_state,
      order_result: order.result,
      order_pay_type: byPhone ?? order.pay_type,
      orders_pay_type: byPhone ?? order.pay_type,
      orders_pay_method: byPhone ? 'Scan to pay' : order.pay_method,
      orders_pay_money: order.pay_money,
      refund_money: order.refund_money || order.asked_money,
      refund_refund_money: order.refund_money || order.asked_money,
      refund_time: order.refund_time,
      orders_discount: saved,
      active_discount: saved,
      member_discount: order.discount,
      order_active_id: order.active_id,
      order_active_type: promotion?.active_type ?? 0,
      order_active_title: promotion?.active_title ?? '',
      coupon_title: (order.coupon_lessen && world.coupons.find(one => one.received)?.coupon_title) || '无',
      order_tax_money: machine?.machine_tax ? Math.round(order.pay_money * machine.machine_tax) / 100 : 0,
      order_share_title:
        world.shares.find(one => one.type === 2 && one.of === machine?.machine_place_id)?.share_title ?? '',
      name: member?.name ?? '',
      user_name: member?.name ?? '',
      mobile: member?.mobile ?? '',
    },
    line: {
      goods_cover: goods?.master_cover ?? '',
      goods_title: goods?.master_title ?? '',
      ...prices,
      goods_price: goods?.master_price,
      // Texts, since the server joins the values of several lines by commas.
      detail_new_cost_price: String(prices.cost_price ?? ''),
      detail_new_one_price: String(goods?.master_price ?? ''),
      detail_new_promo_price: String(prices.promo_price ?? ''),
      detail_new_member_price: String(prices.member_price ?? ''),
      goods_num: order.num,
      detail_goods_num: order.num,
      detail_name: lane,
      detail_name_new: lane,
      detail_channel_id: order.machine_id * 1000 + Number(lane),
      detail_active_cid: order.active_id || '',
      active_num: 0,
      detail_out_result: order.result,
      detail_channel_fail: order.failed,
      detail_new_channel_failure: countFailures.includes(family) ? order.failed : order.failed ? [lane] : [],
      ...(isDrink(family) && {
        add: order.add_price ? [{ goods_title: 'Tapioca pearls', goods_price: order.add_price, goods_num: 1 }] : [],
        detail_temp: order.id % 5,
        detail_sweet: order.id % 4,
      }),
    },
  }
}
