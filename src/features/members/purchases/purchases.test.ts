import { expect, it, vi } from 'vitest'
import { openApp, type Context } from '@kit'
import { recharges, aMember } from '../../../../stand-in/records/members'
import { anOrder } from '../../../../stand-in/records/sales'
import { timeAgo } from '../../../../stand-in/clock'

const log = 'managementItem_7/userDetail/consumeRecord'
const order = 'managementItem_7/userDetail/orderDetail'
const logPath = '/nomall/coupon/consumption_log'
const time = timeAgo(0)
const today = time.slice(0, 10)

it("shows a member's recharges and purchases of today, with their totals", async () => {
  const app = await openApp(`/${log}?user_id=3`, {
    members: [aMember({ user_id: 3, balance: 9 })],
    recharges: [recharges.make({ id: 1, out: 'CZ1', user_id: 3, time, money: 50, free: 5 })],
    orders: [anOrder({ id: 8, out: 'DD8', user_id: 3, time, machine_id: 118, num: 3, pay_money: 7, result: 2 })],
    soldUntil: Date.now(),
  })
  for (const text of ['CZ1', '55.00', '1/1']) await app.see(text)
  const totals = '充值金额 50.00 支付金额 7.00 支付次数 1 余额 9.00'
  expect(app.shows(totals)).toBe(true)
  expect(app.sent(logPath)).toMatchObject({ type: '1', start: `${today} 00:00:00`, end: `${today} 23:59:59` })
  expect(app.canTap('订单号：CZ1')).toBe(false)
  await app.tap('operate.productOrder')
  await app.see('pages.order.shipmentSuccess')
  expect([app.shows(totals), app.shows('商品数量： 3')]).toEqual([true, true])
  await app.tap('订单号：DD8')
  await app.at(order)
  expect(app.query()).toEqual({ user_id: '3', order_id: '8', machine_type: '5' })
  await app.see('860921118')
  expect(app.sent('/nomall/coupon/consumption_detail')).toMatchObject({ user_id: '3', order_id: '8', type: '5' })
})

it('lists two orders with the same id, from machines of different families', async () => {
  const order = (orders_type: number, orders_out: string) => ({ orders_id: 8, orders_type, orders_out })
  const pages: Record<string, object[]> = { 1: [order(1, 'DD1')], 2: [order(5, 'DD5')] }
  const app = await openApp(`/${log}?user_id=3`, {
    replies: {
      [logPath]: ({ fields: { page } }) => ({
        state: 1,
        data: { count: 2, list: {}, detail: pages[page!] ?? [] },
      }),
    },
  })
  for (const text of ['DD1', 'DD5', '2/2']) await app.see(text)
})

it('shows the paid amount of an order or, if that is 0, its total, and no balance that is unknown', async () => {
  const times = { orders_time: '2026-05-01 08:00:00', orders_pay_time: '2026-05-01 08:00:09' }
  const amounts = { orders_money: '29.00', orders_pay_money: '24.65' }
  const paid = { orders_id: 8, orders_type: 1, orders_out: 'DD8', ...times, ...amounts }
  const unpaid = { orders_id: 9, orders_type: 1, orders_out: 'DD9', orders_money: 7, orders_pay_money: '0.00' }
  const data = ({ fields: { page } }: Context) => ({ count: 2, list: null, detail: page === '1' ? [paid, unpaid] : [] })
  const app = await openApp(`/${log}?user_id=3`, {
    replies: { [logPath]: context => ({ state: 1, data: data(context) }) },
  })
  for (const tab of ['operate.rechargeOrder', 'operate.productOrder']) {
    await app.tap(tab)
    for (const text of ['支付时间： 2026-05-01 08:00:09 支付金额： 24.65', '订单总金额： 7.00', '支付次数 0 余额 –'])
      await app.see(text)
  }
})

it('hides the old totals while newly chosen days load', async () => {
  const app = await openApp(`/${log}?user_id=5001`)
  await app.settled()
  const late = app.hold(logPath)
  await app.tap(today)
  await app.tap('common.confirm')
  expect(app.shows('–')).toBe(true)
  late.reply({ state: 1, data: { count: 0, list: { pay_num: 2, balance_money: 0 }, detail: [] } })
  await app.see('own.consumeRecord.noOrder')
  expect([app.shows('–'), app.shows('0.00'), app.shows('2')]).toEqual([false, true, true])
})

it('shows the new day after midnight, and keeps days that the user has chosen', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-05-20T12:00') })
  const app = await openApp(`/${log}?user_id=5001`)
  /** Wakes the app on this day. Returns the number of new requests. */
  async function sleepUntil(day: string) {
    const before = app.requests(logPath).length
    vi.setSystemTime(new Date(`${day}T08:00`))
    document.dispatchEvent(new Event('visibilitychange'))
    await app.settled()
    return app.requests(logPath).length - before
  }
  expect(await sleepUntil('2024-05-21')).toBeGreaterThan(0)
  expect(app.sent(logPath)).toMatchObject({ start: '2024-05-21 00:00:00', end: '2024-05-21 23:59:59' })
  await app.tap('结束时间：2024-05-21')
  await app.tap('common.confirm')
  expect(await sleepUntil('2024-05-22')).toBe(0) // a chosen day stays
  expect([app.canTap('开始时间：2024-05-21'), app.canTap('结束时间：2024-05-21')]).toEqual([true, true])
  await app.tap('开始时间：2024-05-21')
  await app.tap('19')
  await app.tap('common.confirm')
  expect(app.sent(logPath)).toMatchObject({ start: '2024-05-19 00:00:00', end: '2024-05-21 23:59:59' })
})

it('shows how much of an order was shipped, and offers a retry if it fails to load', async () => {
  const app = await openApp(`/${order}?user_id=3&order_id=1&machine_type=4`, {
    replies: {
      '/nomall/coupon/consumption_detail': () => ({
        state: 1,
        data: {
          info: { orders_out: 'DD1', orders_time: '08:00', orders_pay_time: '08:09', machine_address: 'Pier 1' },
          detail: [
            {
              goods_title: 'Juice',
              goods_price: '4.50',
              detail_goods_num: 2,
              detail_name: '07',
              detail_out_result: 3,
              detail_new_channel_failure: '1',
            },
          ],
        },
      }),
    },
  })
  await app.see('创建时间： 08:00 支付时间： 08:09')
  await app.see('设备地址： Pier 1')
  await app.see('单价： 4.50 商品数量： 2 商品货道： 07 出货状态： 出货成功 1/2')
  const late = app.hold('/nomall/coupon/consumption_detail')
  await app.relaunch(`/${order}?order_id=1`)
  late.reply({ state: 1, data: { info: null, detail: null } })
  await app.tap('own.list.retry')
  await app.see('DD1')
})

it('shows credit and points in separate tabs, and keeps the search', async () => {
  const app = await openApp('managementItem_7/consumption/list', {
    members: [aMember({ user_id: 3, name: 'Ann', balance_gold: 4, integral: 70 })],
  })
  await app.fill('consumptionRecord.keywordTip', 'Ann')
  await app.press('Enter')
  await app.see('消费金支付金额： 3.00 支付后消费金余额： 4.00')
  expect(app.sent('/new_admin/point/gold_list')).toMatchObject({ keyword: 'Ann', page: '2' })
  await app.tap('own.list.integralRecord')
  await app.see('兑换消费金： 1.00 消耗积分： 100 兑换后消费金余额： 4.00 兑换后剩余积分： 70')
  expect(app.sent('/new_admin/point/list')).toMatchObject({ style: '1', keyword: 'Ann', page: '2' })
})
