/*
 * Answers requests for statistics on sales and recharges. The `/new_admin/` paths hand the request
 * as it is to the functions that compute the figures, and tables are built whole before a page is
 * cut from them. `get_recharge` first splits an older request into the current period and the one
 * before, which it needs for the growth. Every recharge counts as paid, so the numbers of orders
 * and of paid orders are equal.
 */
import { sameId } from '../../src/domain/records'
import { list, page, type Answers, type Context, type Reply } from '../answer'
import { anOrder } from '../records/sales'
import {
  toCents,
  growth,
  fromOlderRequest,
  percent,
  rechargedIn,
  rechargesByPlan,
  revenueByDay,
  salesByGoods,
  soldIn,
  totals,
} from './figures'
import { orderDetails, sum } from './sales'

/**
 * `count` is the number of rows before paging, so the app can tell how many there are in all.
 */
const paged = (rows: object[], context: Context): Reply => list(page(rows, context), { count: rows.length })

export const statisticsAnswers: Answers = {
  '/new_admin/order/total': context => list(totals(soldIn(context), context)),
  '/new_admin/order/static': context => paged(revenueByDay(context), context),
  '/new_admin/good/static': context => paged(salesByGoods(context), context),

  '/new_admin/recharge_order/total'(context) {
    // The credited total includes the free part: a recharge of 100 with 20 free adds 100 to
    // `total_pay_money` and 120 to `total_recharge_money`.
    const rows = rechargedIn(context)
    return list({
      total_pay_money: sum(rows, 'money'),
      recharge_number: rows.length,
      recharge_pay_number: rows.length,
      offline_cash_change: 0,
      total_goods_number: rows.length,
      total_recharge_money: toCents(sum(rows, 'money') + sum(rows, 'free')),
    })
  },
  '/new_admin/recharge_order/static': context => paged(rechargesByPlan(context), context),
  '/nomall/tongji/get_recharge'(context) {
    const { now, before } = fromOlderRequest(context)
    const rows = rechargedIn(now)
    const money = sum(rows, 'money')
    return {
      orders_money: money,
      count: rows.length,
      pay_count: rows.length,
      success_p: percent(rows.length, rows.length),
      zhengzl: growth(money, before && sum(rechargedIn(before), 'money')),
      info: page(rows, context, 5).map(row => ({
        ...row,
        orders_id: row.id,
        orders_out: row.out,
        orders_time: row.time,
      })),
    }
  },
  '/nomall/tongji/recharge_order_detail'({ fields, world }) {
    const row = world.recharges.find(one => sameId(one.id, fields.orders_id))
    if (!row) return new Response('{}', { status: 404 })
    // `orderDetails` takes an order, so one is made up with the recharge's machine and buyer. Just
    // the machine, name and mobile number are used from the result. Amounts and times come from
    // the recharge.
    const { machine, order } = orderDetails(anOrder({ machine_id: row.machine_id, user_id: row.user_id }), world)
    return {
      ...machine,
      orders_id: row.id,
      orders_out: row.out,
      orders_time: row.time,
      orders_pay_time: row.time,
      orders_title: row.title,
      orders_money: row.money,
      total_money: row.money + row.free,
      name: order.name,
      mobile: order.mobile,
    }
  },
}
