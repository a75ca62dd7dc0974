import { sameId } from '../../src/domain/records'
import { list, ok, page, type Answers, type Ask } from '../answer'
import { dayFromNow } from '../clock'
import { anOrder, isPaid, type Order } from '../records/sales'
import { about, ordersOf, report, sum, within } from './sales'

/** The figures of all statistics pages over some orders. */
function totals(rows: Order[], { world, ...ask }: Ask) {
  const by = (...types: number[]) =>
    sum(
      rows.filter(row => types.includes(row.pay_type)),
      'pay_money',
    )
  const recharged = world.recharges.filter(row => within(row, { world, ...ask }))
  const buyers = new Set(rows.map(row => row.user_id))
  return {
    pay_money: sum(rows, 'pay_money'),
    pay_orders: rows.filter(row => isPaid(row.orders_state)).length,
    profit: sum(rows, 'profit'),
    total_orders: rows.length,
    offline_cash_change: 0,
    total_goods_number: sum(rows, 'num'),
    success_goods_number: sum(
      rows.filter(row => row.result === 2),
      'num',
    ),
    member_recharge_money: sum(recharged, 'money'),
    expend_pay_money: sum(rows, 'expend_money'),
    coupon_pay_money: sum(rows, 'coupon_lessen'),
    member_pay_money: by(1),
    online_refund_money: sum(rows, 'refund_money'),
    active_users: rows.length - rows.filter(row => row.user_id).length + buyers.size,
    active_member_users: buyers.size,
    increase_member: 0,
    spread_member: 0,
    cash_pay_money: by(3),
    bank_card_pay_money: by(2),
  }
}

function groupsBy<T>(rows: T[], key: (row: T) => string | number): Map<string | number, T[]> {
  const groups = new Map<string | number, T[]>()
  for (const row of rows) groups.set(key(row), [...(groups.get(key(row)) ?? []), row])
  return groups
}

/** First and last day of the older pages' periods, by name or number. */
function olderPeriod({ type = '', start_time = '', end_time = '' }: Ask['fields']): Record<string, string> {
  if (['other', '4'].includes(type)) return { begin_time: start_time, end_time }
  const back = { today: 0, '1': 0, week: 6, '2': 6, month: 29, '3': 29 }[type]
  return back === undefined ? {} : { begin_time: dayFromNow(-back) }
}
const inOlderPeriod = (ask: Ask) =>
  ordersOf(ask.world).filter(row => within(row, { ...ask, fields: olderPeriod(ask.fields) }))

const exported = () => ok({ url: report })
const linked: Answers[string] = ({ origin }) => list(origin + report)

export const statisticsAnswers: Answers = {
  [report]: ({ world }) =>
    new Response(
      [
        '﻿time,order,money',
        ...ordersOf(world)
          .slice(0, 500)
          .map(row => `${row.time},${row.out},${row.pay_money}`),
      ].join('\n'),
      { headers: { 'Content-Type': 'text/csv; charset=utf-8' } },
    ),

  '/new_admin/order/total': ask =>
    list(
      totals(
        ordersOf(ask.world).filter(row => within(row, ask)),
        ask,
      ),
    ),
  '/new_admin/order/static'(ask) {
    const byDay = groupsBy(
      ordersOf(ask.world).filter(row => within(row, ask)),
      row => row.time.slice(0, 10),
    )
    const rows = [...byDay].map(([pay_date, sold]) => ({ ...totals(sold, ask), pay_date }))
    return list(page(rows, ask), { count: rows.length })
  },
  '/new_admin/order/export': exported,
  '/new_admin/good/static'(ask) {
    const { cate_id } = ask.fields
    const byGoods = groupsBy(
      ordersOf(ask.world).filter(row => within(row, ask)),
      row => row.master_id,
    )
    const rows = ask.world.goods
      .filter(goods => byGoods.has(goods.master_id) && (!Number(cate_id) || sameId(goods.master_cate, cate_id)))
      .map(goods => {
        const sold = byGoods.get(goods.master_id)!
        return {
          goods_id: goods.master_id,
          goods_image: goods.master_cover,
          goods_title: goods.master_title,
          pay_goods_number: sum(sold, 'num'),
          pay_money: sum(sold, 'pay_money'),
          profit: sum(sold, 'profit'),
        }
      })
      .sort((one, other) => other.pay_goods_number - one.pay_goods_number)
    return list(page(rows, ask), { count: rows.length })
  },
  '/new_admin/good/export': exported,
  '/new_admin/machine/temp_export': exported,
  '/nomall/tongji/exports': linked,
  '/nomall/tongji/networkExports': linked,
  '/nomall/tongji/networkProfitExports': linked,

  '/new_admin/recharge_order/total'(ask) {
    const rows = ask.world.recharges.filter(row => within(row, ask))
    return list({
      total_pay_money: sum(rows, 'money'),
      recharge_number: rows.length,
      recharge_pay_number: rows.length,
      offline_cash_change: 0,
      total_goods_number: rows.length,
      total_recharge_money: sum(rows, 'money') + sum(rows, 'free'),
    })
  },
  '/new_admin/recharge_order/static'(ask) {
    const byPlan = groupsBy(
      ask.world.recharges.filter(row => within(row, ask)),
      row => row.recharge_id,
    )
    const rows = ask.world.rechargePlans
      .filter(plan => byPlan.has(plan.recharge_id))
      .map(plan => {
        const sold = byPlan.get(plan.recharge_id)!
        return {
          ...plan,
          recharge_number: sold.length,
          recharge_pay_number: sold.length,
          total_pay_money: sum(sold, 'money'),
          total_recharge_money: sum(sold, 'money') + sum(sold, 'free'),
        }
      })
    return list(page(rows, ask), { count: rows.length })
  },
  '/new_admin/recharge_order/export': exported,
  '/nomall/tongji/get_recharge'(ask) {
    const rows = ask.world.recharges.filter(row => within(row, { ...ask, fields: olderPeriod(ask.fields) }))
    const money = sum(rows, 'money')
    return {
      orders_money: money,
      count: rows.length,
      pay_count: rows.length,
      success_p: 100,
      zhengzl: 4.2,
      info: page(rows, ask, 5).map(row => ({ ...row, orders_id: row.id, orders_out: row.out, orders_time: row.time })),
    }
  },
  '/nomall/tongji/recharge_order_detail'({ fields, world }) {
    const row = world.recharges.find(one => sameId(one.id, fields.orders_id))
    if (!row) return new Response('{}', { status: 404 })
    const { machine, order } = about(anOrder({ machine_id: row.machine_id, user_id: row.user_id }), world)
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

  '/nomall/account/config': ({ fields, world }) => list(world.shares.filter(share => sameId(share.type, fields.type))),
  '/nomall/tongji/get_yingshou'(ask) {
    const rows = inOlderPeriod(ask)
    const figures = totals(rows, ask)
    return {
      pay_money: figures.pay_money,
      orders_count: rows.length,
      order_pay: figures.pay_orders,
      success_p: 98.2,
      success_order: rows.filter(row => row.result === 2).length,
      success_average: rows.length ? Math.round((figures.pay_money / rows.length) * 100) / 100 : 0,
      nr_pay_money: figures.pay_money - figures.online_refund_money,
      refund_money: figures.online_refund_money,
      zhengzl: 3.6,
      discount_money: figures.coupon_pay_money,
      balance_pay: figures.member_pay_money,
      orders_pro: figures.profit,
      active_user: figures.active_users,
      orders_list: page(
        ask.world.shares.filter(share => share.type === 2),
        ask,
      ).map(share => ({
        m_share_id: share.share_id,
        title: share.share_title,
        count: rows.length,
        num: figures.success_goods_number,
        money: figures.pay_money,
        profit_total: figures.profit,
        profit: Math.round(figures.profit * share.rate) / 100,
      })),
    }
  },
  '/nomall/tongji/networkProfit'(ask) {
    const rows = inOlderPeriod(ask)
    const figures = totals(rows, ask)
    return ok({
      revenue_money: figures.pay_money,
      total_count: rows.length,
      pay_count: figures.pay_orders,
      order_conversion: 100,
      pay_money: figures.pay_money,
      refund_money: figures.online_refund_money,
      rose: -1.5,
      discount_money: figures.coupon_pay_money,
      balance_money: figures.member_pay_money,
      profit_money: figures.profit,
      user_count: figures.active_users,
      nlist: ask.world.shares
        .filter(share => share.type === 1)
        .map(({ share_id, share_title, rate }) => ({
          share_id,
          share_title,
          pay_count: rows.length,
          revenue: figures.pay_money,
          total_profit_money: figures.profit,
          profit_money: Math.round(figures.profit * rate) / 100,
        })),
    })
  },
  '/nomall/tongji/profitDetail': ask =>
    ok(
      page(inOlderPeriod(ask), ask).map(order => ({
        orders_id: order.id,
        orders_out: order.out,
        orders_time: order.time,
        revenue_money: order.pay_money,
        total_profit_money: order.profit,
        profit_money: Math.round(order.profit * 20) / 100,
        rate: 20,
      })),
    ),
  '/nomall/tongji/place_order': ask => ({
    detail: page(inOlderPeriod(ask), ask, 5).map(order => ({
      type: ask.world.machines.find(one => one.machine_id === order.machine_id)?.machine_has_type,
      orders_id: order.id,
      time: order.time,
      orders_out: order.out,
      money: order.pay_money,
      profit_tptal: order.profit,
      profit: Math.round(order.profit * 20) / 100,
      rate: 20,
    })),
  }),
}
