import { carFare } from '../../src/domain/orders'
import { serverTime } from '../clock'
import { table, type RecordOf } from '../table'
import type { World } from '../world'
import { soldBy } from './assortments'

/**
 * A sale of one kind of goods. `orders_state`: 10 and 11 unpaid, 20 paid; refunds: 21 and 22 requested, 23 refused, 24 approved, 30
 * made.
 */
export const orders = table(
  'id',
  {
    id: 0,
    out: '',
    time: '',
    machine_id: 0,
    master_id: 1,
    user_id: 0,
    num: 1,
    /** The extras of each cup: add-ons, a picture on the foam, a lid. */
    add_price: 0,
    stamp_price: 0,
    cap_price: 0,
    /** The full price, the paid amount, the credit that was used, and the coupon's discount. */
    money: 10,
    pay_money: 10,
    expend_money: 0,
    coupon_lessen: 0,
    /** The promotion and its discount. */
    active_id: 0,
    active_lessen: 0,
    /** A member's price in tenths of the full one. 0: no discount. */
    discount: 0,
    /** The requested or approved refund, and the actual one. */
    asked_money: 0,
    refund_money: 0,
    profit: 4,
    pay_type: 12,
    pay_method: 'Scan to pay',
    /** 1 not shipped, 2 shipped, 3 failed, 4 shipping. */
    result: 2,
    /** How many pieces got stuck. */
    failed: 0,
    orders_state: 20,
    refund_time: '',
    /** The state of a ride (1 not authorised, 2 running, 3 finished, 4 cancelled), and its minutes. */
    ask: 3,
    use_time: 25,
  },
  id => ({ out: `DD${String(id).padStart(10, '0')}` }),
)
export type Order = RecordOf<typeof orders>
export const anOrder = orders.make
export const isPaid = (orders_state: number): boolean => orders_state >= 20

/** The fare of every children's car: 0.5 a minute for the first 10 minutes, then 0.3 a minute, at most 30 a day. */
export const fare = { before_time: 10, before_money: 0.5, after_money: 0.3, top_money: 30 }

type PayWay = [type: number, name: string]
const byPhone: PayWay = [12, 'Scan to pay']
/** Only members have a balance. */
const fromBalance: PayWay = [1, 'Balance']
/** Weighing cabinets and children's cars accept only payment by phone. */
const phoneFamilies = [6, 9]
const payWays: PayWay[] = [
  byPhone,
  byPhone,
  byPhone,
  fromBalance,
  [4, 'Alipay face scan'],
  [3, 'Cash'],
  [2, 'UnionPay'],
]
const days = 35
/** Orders that go wrong, by `luck`, a random number below 60. */
const mishaps: Record<number, [state: number, result: number]> = {
  1: [30, 3],
  2: [21, 1],
  3: [23, 3],
  4: [22, 4],
  5: [24, 3],
}
/** Rides and weighing cabinets are paid afterwards, so some orders are still unpaid. */
const paidLater: typeof mishaps = { 6: [10, 2], 7: [10, 2], 8: [10, 2], 9: [11, 2], 10: [11, 2] }

/** A random generator. The same seed gives the same numbers. */
function diceOf(seed: number) {
  let last = (seed % 2147483646) + 1
  return (sides: number) => {
    last = (last * 16807) % 2147483647
    return last % sides
  }
}

/** Adds the orders since the last call. The first call creates 35 days of them. If a test has set `orders`, none are added. */
export function sell(world: World, now = new Date()): void {
  const today = new Date(now.getFullYear(), now.getMonth(), now.getDate())
  if (!world.orders) {
    world.orders = []
    world.soldUntil = new Date(today).setDate(today.getDate() - days)
  }
  const { soldUntil, machines, members } = world
  if (!soldUntil || now.getTime() - soldUntil < 60_000 || !machines.length || !world.goods.length) return

  const sold: Order[] = []
  const from = new Date(soldUntil)
  for (
    const day = new Date(from.getFullYear(), from.getMonth(), from.getDate());
    day <= now;
    day.setDate(day.getDate() + 1)
  ) {
    const dice = diceOf(day.getTime() / 60_000)
    // Not `dice(40)`: the seeds of two days differ by a multiple of 40, so most days would have as many orders as the day before.
    const minutes = Array.from({ length: 80 + dice(41) }, () => dice(1440)).sort((one, other) => one - other)
    for (const minute of minutes) {
      const machine = machines[dice(machines.length)]!
      const choice = soldBy(machine.machine_has_type, world.goods)
      const goods = choice[dice(choice.length)]
      if (!goods) continue
      const way = payWays[dice(payWays.length)]!
      const [luck, who] = [dice(60), dice(3 * members.length + 1)]
      const at = day.getTime() + minute * 60_000 + luck * 1000
      if (at <= soldUntil || at > now.getTime()) continue

      const family = machine.machine_has_type
      const isRide = family === 9
      const [pay_type, pay_method] =
        phoneFamilies.includes(family) || (way === fromBalance && !members[who]) ? byPhone : way
      const [state, result] = ((phoneFamilies.includes(family) && paidLater[luck]) || mishaps[luck]) ?? [20, 2]
      const num = isRide || luck % 5 ? 1 : 2
      const use_time = 5 + luck
      const extras = {
        add_price: family === 5 ? 1 : 0,
        stamp_price: family === 8 ? machine.stamp_price : 0,
        cap_price: family === 8 ? 0.5 : 0,
      }
      const price = goods.master_price + extras.add_price + extras.stamp_price + extras.cap_price
      const money = Math.round((isRide ? Number(carFare(use_time, fare)) : price * num) * 100)
      const lessen = Math.min(100, money)
      const coupon = luck % 12 === 7 ? lessen : 0
      const promotion = luck % 12 === 5 ? world.activities[0] : undefined
      const discount = luck % 12 === 3 && members[who] ? 8.5 : 0
      const due = Math.round((money * (discount || 10)) / 10) - coupon - (promotion ? lessen : 0)
      const pay = isPaid(state) ? due : 0
      const back = state === 30 ? pay : 0
      const time = serverTime(new Date(at))
      sold.push(
        anOrder({
          id: world.orders.length + sold.length + 1,
          time,
          machine_id: machine.machine_id,
          master_id: goods.master_id,
          user_id: members[who]?.user_id ?? 0,
          num,
          ...extras,
          money: money / 100,
          pay_money: pay / 100,
          coupon_lessen: coupon / 100,
          ...(promotion && { active_id: promotion.active_id, active_lessen: lessen / 100 }),
          discount,
          asked_money: [21, 22, 24].includes(state) ? pay / 100 : 0,
          refund_money: back / 100,
          profit: back || !pay ? 0 : Math.round(pay - (isRide ? 0 : goods.master_cost_price * num * 100)) / 100,
          pay_type,
          pay_method,
          result,
          failed: result === 3 ? 1 : 0,
          orders_state: state,
          refund_time: back ? time : '',
          ask: state === 10 ? 2 : 3,
          use_time,
        }),
      )
    }
  }
  world.orders.unshift(...sold.reverse())
  world.soldUntil = now.getTime()
}
