// Profit shares: each divides the profit of a community (`network` in the server's names) or a place among accounts.
import { sameId } from '../../src/domain/records'
import { list, ok, page, refuse, stirred, type Answers, type Context } from '../answer'
import { restOf, type Share } from '../records/account'
import type { Order } from '../records/sales'
import { toCents, growth, fromOlderRequest, percent, soldIn, totals } from './figures'
import { sum } from './sales'

/** The requested share, or all shares of this type if the request names none. */
const sharesIn = ({ world, fields }: Context, type: Share['type']) =>
  world.shares.filter(
    share => share.type === type && (!Number(fields.share_id) || sameId(share.share_id, fields.share_id)),
  )
/** The signed-in account's rate in percent. If it has none, the operator's own. */
const rateOf = (share: Share, { fields }: Context) =>
  share.detail.find(({ id }) => sameId(id, fields.account_id))?.rate ?? restOf(share)
/**
 * Pairs each order with the share that covers its machine, and drops orders that no share covers.
 * If two of the given shares cover the same place, the first one gets the order, so no order is
 * counted twice in a total.
 */
function sharedOrders(shares: Share[], context: Context) {
  const machines = new Map(context.world.machines.map(machine => [machine.machine_id, machine]))
  return soldIn(context).flatMap(order => {
    const machine = machines.get(order.machine_id)
    // A share of type 1 is matched by the machine's community, one of type 2 by its place. An
    // unknown machine gives undefined, which matches no share, so `machine` is sure to exist once
    // a share is found.
    const share = shares.find(({ type, of }) => of === machine?.[type === 1 ? 'network_id' : 'machine_place_id'])
    return share ? [{ order, share, family: machine!.machine_has_type }] : []
  })
}
const ordersUnder = (shares: Share[], context: Context) => sharedOrders(shares, context).map(({ order }) => order)
/**
 * Success is read from `result`, not from the payment, so a paid order can be missing from this
 * count.
 */
const succeeded = (orders: Order[]) => orders.filter(order => order.result === 2).length
/** The paths for communities and for places return these figures under different names. */
function shareFigures(type: Share['type'], context: Context) {
  // Both periods use the same shares, so the growth compares like with like.
  const shares = sharesIn(context, type)
  const { now, before } = fromOlderRequest(context)
  const orders = ordersUnder(shares, now)
  const figures = totals(orders, now)
  // If there is no earlier period, `before` goes to `growth` as it is, instead of a sum of 0.
  const earlier = before && sum(ordersUnder(shares, before), 'pay_money')
  return {
    figures,
    orders,
    growth: growth(figures.pay_money, earlier),
    conversion: percent(figures.pay_orders, orders.length),
    rows: shares.map(share => {
      // Matched against this share alone. Where two shares cover one place, both rows count its
      // orders, so the rows can add up to more than `figures`.
      const under = ordersUnder([share], now)
      const own = totals(under, now)
      // The totals follow the share's own fields and win where names are equal. `part` is taken
      // from the summed profit: 200 at a rate of 30 gives 60. `withParts` rounds order by order,
      // so its parts can add up to a slightly different amount.
      return {
        ...share,
        ...own,
        succeeded: succeeded(under),
        part: toCents((own.profit * rateOf(share, context)) / 100),
      }
    }),
  }
}
/** Adds the account's part of each order's profit. */
const withParts = (orders: ReturnType<typeof sharedOrders>, context: Context) =>
  orders.map(one => {
    // The rate belongs to the share, so it can differ from one order to the next. A profit of
    // 12.50 at 40 gives a part of 5.
    const rate = rateOf(one.share, context)
    return { ...one, rate, part: toCents((one.order.profit * rate) / 100) }
  })
/**
 * Takes the page first, so parts are worked out just for the orders on it. The period comes from
 * the converted request, while the page and the account come from the original one.
 * `salesOfShares` below does without both steps: a report has no pages, and its link already holds
 * the filter.
 */
const ordersOfShares = (type: Share['type'], context: Context) =>
  withParts(page(sharedOrders(sharesIn(context, type), fromOlderRequest(context).now), context), context)

/** The sales of the requested shares, for a report. */
export const salesOfShares = (type: Share['type']) => (context: Context) =>
  withParts(sharedOrders(sharesIn(context, type), context), context).map(({ order, share, part }) => ({
    time: order.time,
    out: order.out,
    share_title: share.share_title,
    pay_money: order.pay_money,
    profit: order.profit,
    part,
  }))

/**
 * The `network` paths and `profitDetail` ask for type 1, communities. `get_yingshou` and
 * `place_order` ask for type 2, places. Check each name before reusing it, since the same one can
 * hold different amounts.
 */
export const shareAnswers: Answers = {
  '/nomall/account/config': ({ fields, world }) => list(world.shares.filter(share => sameId(share.type, fields.type))),
  '/nomall/tongji/get_yingshou'(context) {
    // In this reply `pay_money` is the revenue before refunds, and `nr_pay_money` is what remains
    // after them. The average divides by all orders, unpaid ones included: 90 from 12 orders gives
    // 7.5. In `orders_list`, `profit` is the account's part and `profit_total` the whole.
    const { figures, orders, growth, conversion, rows } = shareFigures(2, context)
    return {
      pay_money: figures.pay_money,
      orders_count: orders.length,
      order_pay: figures.pay_orders,
      success_p: conversion,
      success_order: succeeded(orders),
      success_average: orders.length ? toCents(figures.pay_money / orders.length) : 0,
      nr_pay_money: toCents(figures.pay_money - figures.online_refund_money),
      refund_money: figures.online_refund_money,
      zhengzl: growth,
      discount_money: figures.coupon_pay_money,
      balance_pay: figures.member_pay_money,
      orders_pro: figures.profit,
      active_user: figures.active_users,
      orders_list: rows.map(row => ({
        m_share_id: row.share_id,
        title: row.share_title,
        count: row.total_orders,
        num: row.succeeded,
        money: row.pay_money,
        profit_total: row.profit,
        profit: row.part,
      })),
    }
  },
  '/nomall/tongji/networkProfit'(context) {
    // Here `pay_money` is the revenue after refunds, unlike in `get_yingshou`. The revenue before
    // refunds is `revenue_money`.
    const { figures, orders, growth, conversion, rows } = shareFigures(1, context)
    return ok({
      revenue_money: figures.pay_money,
      total_count: orders.length,
      pay_count: figures.pay_orders,
      order_conversion: conversion,
      pay_money: toCents(figures.pay_money - figures.online_refund_money),
      refund_money: figures.online_refund_money,
      rose: growth,
      discount_money: figures.coupon_pay_money,
      balance_money: figures.member_pay_money,
      profit_money: figures.profit,
      user_count: figures.active_users,
      nlist: rows.map(row => ({
        share_id: row.share_id,
        share_title: row.share_title,
        pay_count: row.pay_orders,
        revenue: row.pay_money,
        total_profit_money: row.profit,
        profit_money: row.part,
      })),
    })
  },
  '/nomall/tongji/profitDetail'(context) {
    const rows = ordersOfShares(1, context)
    // An empty page is refused rather than answered with an empty list.
    if (!rows.length) return refuse('Nothing there')
    return ok(
      rows.map(({ order, part }) => ({
        orders_id: order.id,
        orders_out: order.out,
        orders_time: order.time,
        revenue_money: order.pay_money,
        total_profit_money: order.profit,
        profit_money: part,
      })),
    )
  },
  '/nomall/tongji/place_order': context => ({
    detail: stirred(ordersOfShares(2, context)).map(({ order, family, rate, part }) => ({
      type: family,
      orders_id: order.id,
      time: order.time,
      orders_out: order.out,
      money: order.pay_money,
      profit_tptal: order.profit,
      profit: part,
      rate,
    })),
  }),
}
