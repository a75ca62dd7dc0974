/*
 * Answers requests about orders: lists, details, refunds, rides and unpaid goods. Handlers find
 * the order again on each request and change the object itself, so that later answers show its new
 * state. For details, `orderDetails` joins an order with its machine and goods, and the handlers
 * then rename the fields for the page that asked. The state numbers tie the steps together, as a
 * refund, a finished ride or a payment moves an order out of the state that allowed it.
 */
import { typedNumber } from '../../src/domain/numbers'
import { carFare } from '../../src/domain/orders'
import { sameId } from '../../src/domain/records'
import { list, ok, page, refuse, stirred, type Answers, type Context } from '../answer'
import { after, timeAgo } from '../clock'
import { fare, isPaid, type Order } from '../records/sales'
import { codeOrder } from './pickupCodes'
import { orderDetails, ordersOf, savingsOf, matchesFilter } from './sales'

/**
 * The first order that matches by its id or by `orders_out` is taken. `order_id` counts only when
 * `orders_id` is absent.
 */
const orderOf = ({ fields, world }: Context) =>
  ordersOf(world).find(one => sameId(one.id, fields.orders_id ?? fields.order_id) || one.out === fields.orders_out)
const gone = () => refuse('This order doesn’t exist')
/**
 * Undefined if the machine is gone. Comparisons with a family number are then false, so the order
 * counts neither as a ride nor as goods of a weighing cabinet.
 */
const familyOf = (order: Order, { world }: Context) =>
  world.machines.find(machine => machine.machine_id === order.machine_id)?.machine_has_type
/** Whether a refund request waits for a decision. */
const isAsked = (order: Order) => [21, 22].includes(order.orders_state)
/** Whether a ride in a children's car is still running. */
const isRunning = (order: Order) => !isPaid(order.orders_state) && order.ask === 2
/** Whether the goods of a weighing cabinet haven't been paid yet. */
const isUnpaid = (order: Order, context: Context) => !isPaid(order.orders_state) && familyOf(order, context) === 6

/** Changes the requested order. `to` returns the changes, or the reason for refusing. */
const change =
  (to: (order: Order, context: Context) => Partial<Order> | string): Answers[string] =>
  context => {
    const order = orderOf(context)
    if (!order) return gone()
    // `to` only works out the changes and leaves the order alone. That way a refusal, told apart
    // by its type, can't leave an order half changed.
    const changed = to(order, context)
    if (typeof changed === 'string') return refuse(changed)
    Object.assign(order, changed)
    return ok()
  }
const refund = change((order, { fields }) => {
  const refund_money = typedNumber(fields.orders_refund_money ?? fields.refund_money ?? '')
  if (!isPaid(order.orders_state)) return 'This order wasn’t paid'
  if (order.orders_state === 30) return 'This order was refunded already'
  // The limit is the larger of what was paid and what was asked for: with 12 paid and 15 asked
  // for, 15 passes and 15.01 is refused.
  if (refund_money === undefined || refund_money <= 0 || refund_money > Math.max(order.pay_money, order.asked_money))
    return 'This amount can’t be refunded'
  // The refund comes off the profit, but not below 0: a profit of 5 and a refund of 8 give 0.
  // Rounding to cents removes binary remainders, as 5.1 - 2 would otherwise be 3.0999999999999996.
  const profit = Math.max(0, Math.round((order.profit - refund_money) * 100) / 100)
  // A partial refund also sets state 30, so an order can be refunded just once.
  return { refund_money, asked_money: 0, orders_state: 30, refund_time: timeAgo(0), profit }
})

/** An order for newer pages, where `money` is the total after the promotion. */
const newer = (order: Order) => ({ ...order, money: Math.round((order.money - order.active_lessen) * 100) / 100 })

/** Replies with one page of the matching sales, and their total number. */
function found<T extends Parameters<typeof matchesFilter>[0]>(rows: T[], context: Context, view: (row: T) => object) {
  // The filter has to run before `page`. The other way round, pages would come out short and
  // `count` would only tell what is left of one page.
  const sales = rows.filter(row => matchesFilter(row, context))
  return list(page(sales, context).map(view), { count: sales.length })
}

/** An order with its machine and goods, without the usual envelope of `state`, `msg` and `data`. */
const detail: Answers[string] = context => {
  const order = orderOf(context)
  const sold = order && orderDetails(order, context.world)
  // A sale has a single line, wrapped in a list here to get the same shape as the order of a
  // pick-up code. `codeOrder` reads the same request, but only if no sale has the id.
  const found = sold ? { ...sold, lines: [sold.line] } : codeOrder(context)
  // Without the envelope there is no field for a refusal, so the HTTP status has to tell that
  // nothing was found.
  if (!found) return new Response('{}', { status: 404 })
  const { machine: machine_info, order: order_info, lines } = found
  // For juice (family 4), the server sends one line instead of a list.
  return { order_info, machine_info, goods_list: machine_info.machine_has_type === 4 ? lines[0] : lines }
}

/** The filter of the refund list: a shipment's result (1 to 3), or a ride's state plus 3. */
const hasResult = (order: Order, result: number, context: Context) =>
  result < 4 ? order.result === result : familyOf(order, context) === 9 && order.ask === result - 3

export const orderAnswers: Answers = {
  '/new_admin/order/list'(context) {
    // A missing field gives NaN and an empty one 0. Both are falsy and keep all orders.
    const success = Number(context.fields.success_state)
    // Compares two yes-or-no answers, so one expression serves both filters. For `success_state` 2
    // the right side is false, which keeps the orders whose result isn't 2. An order that came out
    // only in part (3) is therefore listed with the failed ones.
    const orders = ordersOf(context.world).filter(order => !success || (order.result === 2) === (success === 1))
    return found(orders, context, order => ({
      ...newer(order),
      orders_id: order.id,
      orders_time: order.time,
      orders_out: order.out,
      opay_method: order.pay_method,
    }))
  },
  '/new_admin/recharge_order/list': context =>
    // 2: only failed ones. Recharges never fail here.
    found(context.fields.success_state === '2' ? [] : context.world.recharges, context, row => ({
      ...row,
      free: row.money + row.free,
      nickname: context.world.members.find(one => one.user_id === row.user_id)?.name ?? '',
    })),
  '/new_admin/order/info'(context) {
    const order = orderOf(context)
    if (!order) return gone()
    const { machine, order: info, line } = orderDetails(order, context.world)
    const isDrink = [5, 8].includes(info.orders_type) // milk tea and coffee
    // `success_num` follows the result: 2 counts all pieces, 3 leaves out the failed ones (3
    // ordered and 1 failed give 2), and others give 0. The cup size comes from the parity of the
    // id, so an order shows the same size each time.
    return list({
      ...newer(order),
      pay_time: info.orders_pay_time,
      orders_refund_time: order.refund_time,
      active_name: info.order_active_title || '无',
      tax_money: info.order_tax_money,
      machine_code: machine.machine_code,
      machine_name: machine.machine_title,
      machine_address: machine.machine_address,
      user_login_id: order.user_id,
      user_login_nickname: info.name,
      detail: [
        {
          name: [line.goods_title, ...(line.add ?? []).map(one => one.goods_title)].join(' + '),
          pic: line.goods_cover,
          active_is_good: order.active_id ? 1 : 0,
          channel_name: line.detail_name,
          cost_price: line.cost_price,
          price: (line.goods_price ?? 0) + order.add_price,
          is_cup: isDrink ? 1 + (order.id % 2) : 0, // 1 big, 2 small
          stamp_price: order.stamp_price,
          cap_price: order.cap_price,
          num: order.num,
          success_num: order.result === 2 ? order.num : order.result === 3 ? order.num - order.failed : 0,
        },
      ],
    })
  },
  '/nomall/car/order_detail'(context) {
    const order = orderOf(context)
    if (!order) return gone()
    const { machine, order: info, line } = orderDetails(order, context.world)
    const { ask: ride, use_time, coupon_lessen, active_lessen } = order
    const saved = savingsOf(order)
    // Splits the fare at `before_time`: `money1` is the price up to there, `money2` the rest.
    // Because of `Math.min`, a shorter ride has its whole fare in `money1` and 0 in `money2`, so
    // both add up to the full fare.
    const first = carFare(Math.min(use_time, fare.before_time), fare)
    // The order of the spreads matters. Where `machine`, `info` and `fare` share a key, the last
    // one wins, and the keys written after `fare` replace all three.
    return list({
      ...machine,
      ...info,
      goods_cover: line.goods_cover,
      goods_title: machine.machine_title,
      channel_name: line.detail_name,
      ...fare,
      ask: ride,
      confirm_time: order.time,
      orders_submit_time: ride === 3 && order.time ? after(order.time, use_time) : '',
      use_time,
      money1: first,
      money2: Number(carFare(use_time, fare)) - Number(first),
      discount: order.discount,
      discount_money: 0,
      coupon_discount: coupon_lessen,
      activityDiscount: active_lessen,
      VIPDiscount: saved.asMember,
      allDiscount: saved.all,
      orders_coupon_lessen: coupon_lessen,
      coin_money: 0,
      member_money: 0,
      orders_carriage: 0,
      refund: { refund_refund_money: info.refund_refund_money },
    })
  },
  '/freshmall/My/getOrdersDetail'(context) {
    const order = orderOf(context)
    if (!order) return gone()
    const { machine, order: info, line } = orderDetails(order, context.world)
    return ok({
      ...info,
      discount: order.discount,
      machine,
      goods: [
        {
          detail_goods_cover: line.goods_cover,
          detail_goods_title: line.goods_title,
          detail_new_cost_price: line.cost_price,
          detail_goods_price: line.goods_price,
          detail_new_promo_price: line.promo_price,
          detail_new_member_price: line.member_price,
          detail_goods_num: order.num * 500, // the prices are for 500 g
          detail_channel_name: line.detail_name,
        },
      ],
    })
  },

  '/nomall/refund/get_order_list_test'(context) {
    const { state, result } = context.fields
    // A condition drops out when its field is absent, empty or 0. Any other `state` keeps the
    // orders that wait for a decision. A `result` of 2 is compared with the shipment's result,
    // while 5 finds rides in family 9 whose `ask` is 5 - 3 = 2.
    const rows = ordersOf(context.world).filter(
      order =>
        (!Number(state) || isAsked(order)) &&
        (!Number(result) || hasResult(order, Number(result), context)) &&
        matchesFilter(order, context),
    )
    // Both counts come from all matching rows and not from this page. With 7 waiting orders on
    // three pages, the app gets 7, 0 and 0.
    return {
      list: stirred(page(rows, context)).map(order => {
        const { machine, order: info } = orderDetails(order, context.world)
        const { machine_code, machine_title, place_title } = machine
        return { ...info, machine_code, machine_title, place_title }
      }),
      // The app adds up the `refund_count` of all pages, so only the first page has one.
      count: {
        count: rows.length,
        refund_count: Number(context.fields.page ?? 1) > 1 ? 0 : rows.filter(isAsked).length,
      },
    }
  },
  '/nomall/refund/get_order_detail': detail,
  '/nomall/refund/refund': refund,
  '/nomall/refund/refuse_refund': change(order =>
    isAsked(order) ? { orders_state: 23, asked_money: 0 } : 'Nobody asks for a refund of this order',
  ),
  '/nomall/car/orderRefund': refund,
  '/nomall/car/userCancel': change(order => (isRunning(order) ? { ask: 4 } : 'This order can’t be canceled')),
  '/nomall/car/accomplishAgentOrder': change((order, { fields }) => {
    const use_time = typedNumber(fields.time ?? '')
    if (!isRunning(order)) return 'This ride is over'
    if (use_time === undefined || use_time <= 0) return 'This can’t be how long it took'
    // The price is worked out from the time alone. An amount in the request has no effect.
    const money = Number(carFare(use_time, fare))
    // With `ask` 3 the order is no longer running, so a second request can neither charge for the
    // ride again nor cancel it.
    return { orders_state: 20, ask: 3, use_time, money, pay_money: money, profit: money }
  }),
  /** Returns the limit of automatic refunds, or changes it if the request has one. */
  '/nomall/refund/get_refund_set'({ fields, world }) {
    // The presence of the field decides, not its value: an empty one is a change too, and stores
    // 0.
    if (fields.refund_set === undefined) return { refund_set: world.refundLimit }
    world.refundLimit = Number(fields.refund_set)
    return ok()
  },
  '/freshmall/Userorder/noPayOrder': context =>
    ok(
      ordersOf(context.world)
        .filter(order => isUnpaid(order, context))
        .map(one => {
          // The order is spread last, so its value wins where the machine has the same key.
          const { machine, order } = orderDetails(one, context.world)
          return { ...machine, ...order }
        }),
    ),
  /** Charges for goods from a weighing cabinet, or cancels their order (`type` 2). */
  '/freshmall/userorder/saveOrder'(context) {
    const { fields, world } = context
    const order = orderOf(context)
    if (!order) return gone()
    // Guards both uses below: a paid order can be neither charged again nor canceled. Orders of
    // other families end here as well.
    if (!isUnpaid(order, context)) return refuse('This order was paid already')
    if (fields.type === '2') {
      // Removes the very object that was found, by identity. This needs `ordersOf` to hand out the
      // objects of `world.orders` and not copies.
      world.orders = world.orders?.filter(one => one !== order)
      return ok()
    }
    const pay_money = typedNumber(fields.money ?? '')
    // Unlike a refund or a ride's time, 0 is accepted here.
    if (pay_money === undefined || pay_money < 0) return refuse('This amount can’t be charged')
    Object.assign(order, { pay_money, profit: pay_money, orders_state: 20 })
    return ok()
  },
}
