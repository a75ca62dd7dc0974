// Calculates the statistics of orders and recharges.
import { periodOf, rangeFields, type NamedPeriod } from '../../src/domain/period'
import { sameId } from '../../src/domain/records'
import type { Context } from '../answer'
import { serverTime } from '../clock'
import { isPaid, type Order } from '../records/sales'
import { ordersOf, sum, matchesFilter } from './sales'

/**
 * Rounds away the noise of floating-point sums: 0.1 + 0.2 becomes 0.3.
 */
export const toCents = (amount: number) => Math.round(amount * 100) / 100
export const soldIn = (context: Context) => ordersOf(context.world).filter(row => matchesFilter(row, context))
export const rechargedIn = (context: Context) => context.world.recharges.filter(row => matchesFilter(row, context))

/** The totals of these orders, and of the recharges and new members that match the request. */
export function totals(rows: Order[], context: Context) {
  const paidBy = (type: number) => rows.filter(row => row.pay_type === type)
  // `filter(Boolean)` drops orders without a user. `active_users` counts each of those as one user
  // more: orders by users 7, 7 and 0 give one buyer and two active users.
  const buyers = new Set(rows.map(row => row.user_id).filter(Boolean))
  // Members lack `out` and `machine_id`, so neutral values complete the shape that `matchesFilter`
  // takes.
  const joined = context.world.members.filter(({ create_date: time, user_id }) =>
    matchesFilter({ time, user_id, out: '', machine_id: 0 }, context),
  )
  return {
    pay_money: sum(rows, 'pay_money'),
    pay_orders: rows.filter(row => isPaid(row.orders_state)).length,
    profit: sum(rows, 'profit'),
    total_orders: rows.length,
    // For 13, cash buyers pay with 20 and get 7 back.
    offline_cash_change: toCents(
      paidBy(3).reduce((all, { pay_money: paid }) => all + Math.ceil(paid / 10) * 10 - paid, 0),
    ),
    total_goods_number: sum(rows, 'num'),
    success_goods_number: sum(
      rows.filter(row => row.result === 2),
      'num',
    ),
    member_recharge_money: sum(rechargedIn(context), 'money'),
    expend_pay_money: sum(rows, 'expend_money'),
    coupon_pay_money: sum(rows, 'coupon_lessen'),
    member_pay_money: sum(paidBy(1), 'pay_money'),
    online_refund_money: sum(rows, 'refund_money'),
    active_users: rows.filter(row => !row.user_id).length + buyers.size,
    active_member_users: buyers.size,
    increase_member: joined.length,
    spread_member: 0,
    cash_pay_money: sum(paidBy(3), 'pay_money'),
    bank_card_pay_money: sum(paidBy(2), 'pay_money'),
  }
}

/**
 * A Map keeps the order of insertion, so groups come in the order of their first rows. `key` runs
 * twice for a row that opens a group, so it must give the same value both times.
 */
function groupsBy<T, Key>(rows: T[], key: (row: T) => Key): Map<Key, T[]> {
  const groups = new Map<Key, T[]>()
  for (const row of rows) {
    const group = groups.get(key(row))
    if (group) group.push(row)
    else groups.set(key(row), [row])
  }
  return groups
}

/**
 * Orders come from the day's group, but `totals` looks up recharges and new members through the
 * context. Its period is therefore narrowed to the day; with the request's own period, each day
 * would show the recharges of the whole period.
 */
export function revenueByDay(context: Context) {
  // The first ten characters of `time` are the date. A day without orders gets no row, even if it
  // had recharges.
  const days = groupsBy(soldIn(context), row => row.time.slice(0, 10))
  return [...days].map(([pay_date, sold]) => ({
    pay_date,
    ...totals(sold, {
      ...context,
      fields: { ...context.fields, begin_time: `${pay_date} 00:00:00`, end_time: pay_date },
    }),
  }))
}
/**
 * Starts from `world.goods`, not from the orders, so the rows follow the order of that list, and
 * orders whose goods are no longer in it are left out.
 */
export function salesByGoods(context: Context) {
  const { cate_id } = context.fields
  const goodsSold = groupsBy(soldIn(context), row => row.master_id)
  // A missing `cate_id` or '0' selects all categories, since `Number` gives NaN or 0.
  return context.world.goods
    .filter(goods => goodsSold.has(goods.master_id) && (!Number(cate_id) || sameId(goods.master_cate, cate_id)))
    .map(goods => {
      // Can't be undefined: the filter above kept only goods that have a group.
      const sold = goodsSold.get(goods.master_id)!
      return {
        goods_id: goods.master_id,
        goods_image: goods.master_cover,
        goods_title: goods.master_title,
        pay_goods_number: sum(sold, 'num'),
        pay_money: sum(sold, 'pay_money'),
        profit: sum(sold, 'profit'),
      }
    })
}
/**
 * The free part counts as recharged but not as paid: a plan of 100 with 20 free shows 120 as
 * `recharge_free`, and two plain sales of it give 200 paid and 240 recharged. Plans without a sale
 * are left out.
 */
export function rechargesByPlan(context: Context) {
  const plansSold = groupsBy(rechargedIn(context), row => row.recharge_id)
  return context.world.rechargePlans
    .filter(plan => plansSold.has(plan.recharge_id))
    .map(plan => {
      const sold = plansSold.get(plan.recharge_id)!
      return {
        recharge_title: plan.recharge_title,
        recharge_money: plan.recharge_money,
        recharge_free: toCents(plan.recharge_money + plan.recharge_free),
        recharge_number: sold.length,
        recharge_pay_number: sold.length,
        total_pay_money: sum(sold, 'money'),
        total_recharge_money: toCents(sum(sold, 'money') + sum(sold, 'free')),
      }
    })
}
/** A machine's temperature every ten minutes, up to now. */
export function temperatures({ fields: { begin_time = '', end_time = '', machine_code = '' } }: Context) {
  const from = new Date(begin_time).getTime()
  // Cuts off a period that reaches into the future, so no reading is later than now.
  const until = Math.min(new Date(end_time).getTime(), Date.now())
  // Both ends count: 10:00 to 10:25 gives floor(2.5) + 1 = 3 readings, at 10:00, 10:10 and 10:20.
  // A period that hasn't begun gives none, and so does an unreadable date, because a length of NaN
  // counts as 0. The cap of 5000 readings is reached after about 34 days. Temperatures repeat
  // every seven readings, from 4 to 7.
  return Array.from({ length: Math.max(0, Math.min(5000, Math.floor((until - from) / 600_000) + 1)) }, (_, n) => ({
    machine_code,
    time: serverTime(new Date(from + n * 600_000)),
    temperature: 4 + (n % 7) / 2,
  }))
}

/** The numbers by which older pages request a period. */
const olderNames: Record<string, NamedPeriod> = { 1: 'today', 2: 'week', 3: 'month', 0: 'all' }
/** Converts an older page's request to the newer field names. `before` asks for the preceding period. */
export function fromOlderRequest(context: Context): { now: Context; before?: Context } {
  const { type = '', start_time = '', end_time = '' } = context.fields
  // Names such as 'week' aren't keys here and pass through unchanged. Other values end up with the
  // request's own `start_time` and `end_time`.
  const name = olderNames[type] ?? type
  // Blanks the older time fields before adding `times`, so that `start_time` can't linger beside
  // the new `begin_time`.
  const inTime = (times: Context['fields']): Context => ({
    ...context,
    fields: { ...context.fields, start_time: '', end_time: '', ...times },
  })
  // Nothing precedes the whole of time, so `before` is left out.
  if (name === 'all') return { now: inTime({}) }
  const times =
    name === 'today' || name === 'week' || name === 'month'
      ? rangeFields(periodOf(name))
      : { begin_time: start_time, end_time }
  const [from, to] = [new Date(times.begin_time).getTime(), new Date(times.end_time).getTime()]
  // The preceding period is as long as this one and ends one second before it. The 8th at 00:00:00
  // to the 14th at 23:59:59 gives the 1st at 00:00:00 to the 7th at 23:59:59.
  const earlier = {
    begin_time: serverTime(new Date(2 * from - to - 1000)),
    end_time: serverTime(new Date(from - 1000)),
  }
  return { now: inTime(times), before: inTime(earlier) }
}
/**
 * From 120 to 150 is 25. With nothing before, the result is 0 instead of a division by zero.
 */
export const growth = (now: number, before = 0) => (before ? toCents(((now - before) / before) * 100) : 0)
export const percent = (part: number, all: number) => (all ? toCents((part / all) * 100) : 0)
