import { describe, expect, it, vi } from 'vitest'
import { openApp, withRights, type Context } from '@kit'
import type { CarOrderRecord, RefundRequestRecord } from '@/api/orders'
import { asIs, phrase } from '@/language'
import { refreshTopPage } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import { aMachine } from '../../../../stand-in/records/machines'
import { anOrder, type Order } from '../../../../stand-in/records/sales'
import { reportDecision } from '../decided'
import { decisionsOn } from './refundRules'
import { newestFirst } from './useRefundList'

const list = 'managementItem_15/refundMessage/refundMessage'
const detail = 'managementItem_15/refundOrderDetail/refundOrderDetail'
const refund = '/nomall/refund/refund'
const requests = '/nomall/refund/get_order_list_test'
const read = '/nomall/refund/get_order_detail'
const out = 'DD0000000004'

/** A paid order of 10.00 at a vending machine, with a requested refund of 8.00. */
const orderToRefund = (order: Partial<Order> = {}) =>
  anOrder({ id: 4, machine_id: 43, orders_state: 21, asked_money: 8, ...order })
const page = (type: number) => `/${detail}?orders_id=4&type=${type}&orders_out=${out}` as PagePath
/** A ride in progress. */
const riding = () =>
  orderToRefund({ machine_id: 385, orders_state: 10, ask: 2, pay_money: 0, asked_money: 0, use_time: 20 })

describe('a refund', () => {
  it('is given as requested, and shows in the list', async () => {
    const app = await openApp(list, { orders: [orderToRefund()] })
    await app.see('设备ID： 860921043 设备名称： Central Station 1 场地名称： Central Station 支付金额： 10.00')
    await app.tap(`订单号：${out}`)
    await app.see('支付金额 10.00 申请退款金额 8.00')
    await app.tap('pages.order.onClickRefund')
    await app.see('是否要一键退款')
    await app.tap('common.confirm')
    await app.see('pages.refund.refundSuccessTip')
    expect(app.sent(refund)).toMatchObject({ orders_id: '4', type: '1', orders_refund_money: '8' })
    await app.see('支付金额 10.00 已退款金额 8.00')
    expect(app.shows('pages.order.manualRefund')).toBe(false)
    await expect.poll(() => document.activeElement?.tagName).toBe('H1') // the focused button is gone
    await app.back()
    await app.see('pages.refund.refundSuccess')
  })

  it('of a ride is always the whole payment', async () => {
    const app = await openApp(list, { orders: [orderToRefund({ machine_id: 385 })] })
    await app.tap(`订单号：${out}`)
    await app.see('支付金额 10.00 申请退款金额 10.00')
    await app.tap('pages.order.onClickRefund')
    await app.tap('common.confirm')
    await app.see('pages.refund.refundSuccessTip')
    expect(app.sent('/nomall/car/orderRefund')).toMatchObject({ orders_out: out, type: '1', refund_money: '10' })
    await app.at(list)
    await app.see('pages.refund.refundSuccess')
  })

  it.each([
    ['', 'pages.refund.refundMoneyTip'],
    ['1.2.3', '退款金额不是数字'],
    ['0', 'pages.refund.refundMoneyTip2'],
    ['10.01', 'pages.refund.refundMoneyTip1'],
    ['9.999', 'own.numberBox.twoDecimals'],
  ])('of "%s" is refused', async (amount, says) => {
    const app = await openApp(page(1), { orders: [orderToRefund({ orders_state: 20 })] })
    await app.tap('pages.order.manualRefund')
    await app.see('支付金额：10.00')
    await app.fill('pages.statistics.refundAmount', amount)
    await app.tap('common.confirm')
    await app.see(says)
    expect(app.requests(refund)).toEqual([])
  })
  it('has an empty amount again after a cancelled attempt', async () => {
    const app = await openApp(page(1), { orders: [orderToRefund({ orders_state: 20 })] })
    await app.tap('pages.order.manualRefund')
    await app.fill('pages.statistics.refundAmount', '5')
    await app.tap('common.cancel')
    await app.tap('pages.order.manualRefund')
    expect(app.value('pages.statistics.refundAmount')).toBe('')
  })
  it('by hand is sent once, even if it is confirmed twice', async () => {
    const app = await openApp(page(1), { orders: [orderToRefund({ orders_state: 20 })] })
    await app.tap('pages.order.manualRefund')
    await app.fill('pages.statistics.refundAmount', '9,5')
    await app.press('Tab')
    const confirm = [...document.querySelectorAll<HTMLElement>('form[role=dialog] button')].at(-1)!
    confirm.click()
    confirm.click()
    await app.see('pages.refund.alreadyRefundMoney')
    expect(app.requests(refund).map(({ fields }) => fields.orders_refund_money)).toEqual(['9.5'])
  })

  it.each([
    ['a vending machine', 1, 43, 10, '该订单支付金额为10.00，是否退款25.00？'],
    ['a vending machine', 1, 43, '9.00', '该订单支付金额为9.00，是否退款25.00？'], // as texts, "9.00" exceeds "25.00"
    ['a vending machine', 1, 43, '25.00', '是否要一键退款'],
    ['a weighing cabinet', 6, 301, 0, '是否要一键退款'], // all of it from the balance
  ])(
    'of "25.00" is given as requested at %s (%i, %i) after a payment of %j',
    async (_, type, machine_id, paid, asks) => {
      const order = orderToRefund({ machine_id, pay_money: paid as number, asked_money: '25.00' as never })
      const app = await openApp(page(type), { orders: [order] })
      await app.tap('pages.order.onClickRefund')
      await app.see(asks)
      await app.tap('common.confirm')
      await app.see('pages.refund.refundSuccessTip')
      expect(app.sent(refund)).toMatchObject({ orders_refund_money: '25' })
    },
  )
  it('of nothing is refused', async () => {
    const app = await openApp(page(1), { orders: [orderToRefund({ asked_money: 0 })] })
    await app.tap('pages.order.onClickRefund')
    await app.see('pages.refund.refundMoneyTip2')
    expect([app.shows('common.confirm'), app.requests(refund)]).toEqual([false, []])
  })
  it('is confirmed with the payment as it has just been loaded', async () => {
    const app = await openApp(page(1), { orders: [orderToRefund({ pay_money: 30, asked_money: 25 })] })
    await app.see('30.00')
    app.world.orders![0]!.pay_money = 9
    await app.tap('pages.order.onClickRefund')
    await app.see('该订单支付金额为9.00，是否退款25.00？')
  })
  it.each([
    ['a vending machine', 1, 43, refund, { orders_id: '4', type: '1', orders_refund_money: '10' }],
    ['a weighing cabinet', 6, 301, refund, { orders_id: '4', type: '6', orders_refund_money: '10' }],
    ["a children's car", 9, 385, '/nomall/car/orderRefund', { orders_out: out, type: '2', refund_money: '10' }],
  ])('by hand at %s needs a confirmation if another one was allowed', async (_, type, machine_id, path, fields) => {
    const allowed = orderToRefund({ machine_id, orders_state: 24, asked_money: 9.5 })
    const app = await openApp(page(type), { orders: [allowed] })
    await app.tap('pages.order.manualRefund')
    await app.fill('pages.statistics.refundAmount', '10') // all that was paid
    await app.tap('common.confirm')
    await app.see('该订单已同意退款（9.50）')
    expect(app.requests(path)).toEqual([])
    await app.tap('common.confirm')
    await app.see('pages.refund.refundSuccessTip')
    expect(app.requests(path).map(({ fields }) => fields)).toMatchObject([fields])
  })

  it("isn't sent again after a lost reply, and the order reloads", async () => {
    const app = await openApp(page(1), { orders: [orderToRefund()] })
    const { lose } = app.hold(refund)
    await app.tap('pages.order.onClickRefund')
    await app.tap('common.confirm')
    Object.assign(app.world.orders![0]!, { orders_state: 30, refund_money: 10 }) // the refund was made
    lose()
    await app.see('own.request.unknown')
    await app.see('pages.refund.alreadyRefundMoney')
    expect(app.requests(refund)).toHaveLength(1)
  })

  it('is given once, even if the user leaves and returns meanwhile', async () => {
    const app = await openApp(page(1), { orders: [orderToRefund()] })
    const { reply } = await app.comeBackDuring(refund, async () => {
      await app.tap('pages.order.onClickRefund')
      await app.tap('common.confirm')
    })
    await app.see('pages.order.manualRefund')
    expect(['onClickRefund', 'manualRefund'].filter(button => app.canTap(`pages.order.${button}`))).toEqual([])
    Object.assign(app.world.orders![0]!, { orders_state: 30, refund_money: 10 })
    reply({ state: 1, msg: '', data: {} })
    await app.see('pages.refund.refundSuccessTip')
    await app.see('pages.refund.alreadyRefundMoney')
    expect([app.requests(refund).length, app.shows('pages.order.manualRefund')]).toEqual([1, false])
  })

  it('that waits for a decision is counted once, whichever page of the list loads first', async () => {
    const rows = Array.from({ length: 25 }, (_, n) => ({ orders_id: n + 1, orders_out: `DD${n}.`, orders_state: 21 }))
    const counted = ({ fields: { page } }: Context) =>
      page === '1'
        ? { list: rows.slice(0, 20), count: { count: 25, refund_count: 3 } }
        : { list: rows.slice(20), count: { count: 25, refund_count: 2 } }
    const app = await openApp(list, { replies: { [requests]: counted } })
    await app.scrollTo('DD24.')
    await app.see('5/25')
    const first = app.hold(requests, { page: '1' })
    reportDecision()
    refreshTopPage()
    await expect.poll(() => app.requests(requests)).toHaveLength(4)
    first.reply()
    await app.settled()
    await app.see('5/25')
  })

  it('leaves no stale row if the list fails to reload', async () => {
    const app = await openApp(list, { orders: [orderToRefund()] })
    await app.tap(`订单号：${out}`)
    await app.tap('pages.order.onClickRefund')
    await app.tap('common.confirm')
    await app.see('pages.refund.alreadyRefundMoney')
    const { lose } = app.hold(requests)
    await app.back()
    lose()
    await app.see('tips.loadFail')
    expect(app.rows()).toEqual([])
  })

  // `orders_state`: 23 refund refused, 30 refunded.
  it.each<[tapped: string, meanwhile: Partial<Order>, shows: string]>([
    ['onClickRefund', { orders_state: 23 }, 'pages.order.manualRefund'],
    ['onClickRefund', { asked_money: 4 }, '4.00'],
    ['manualRefund', { orders_state: 30, refund_money: 3 }, 'pages.refund.alreadyRefundMoney'],
    ['manualRefund', { orders_state: 23 }, 'pages.order.manualRefund'],
  ])('by the button "%s" is not sent if a colleague has set %j', async (tapped, meanwhile, shows) => {
    const app = await openApp(list, { orders: [orderToRefund()] })
    await app.tap(`订单号：${out}`)
    await app.see('pages.order.manualRefund')
    if (tapped === 'manualRefund') {
      await app.tap('pages.order.manualRefund')
      await app.fill('pages.statistics.refundAmount', '5')
    }
    Object.assign(app.world.orders![0]!, meanwhile)
    await app.tap(tapped === 'manualRefund' ? 'common.confirm' : 'pages.order.onClickRefund')
    await app.see('own.order.changed')
    await app.see(shows)
    expect([app.requests(refund), app.shows('common.confirm')]).toEqual([[], false])
    await app.back()
    expect(app.requests(requests)).toHaveLength(2)
  })

  it("isn't given again if a colleague gives it while the question is open", async () => {
    const app = await openApp(page(1), { orders: [orderToRefund()] })
    await app.tap('pages.order.onClickRefund')
    Object.assign(app.world.orders![0]!, { orders_state: 30, refund_money: 4 })
    await app.tap('common.confirm')
    await app.see('own.order.changed')
    await app.see('4.00')
    expect(app.requests(refund)).toEqual([])
    expect(app.shows('pages.order.manualRefund')).toBe(false)
  })

  it('is reported after the page was left, and shows in the list', async () => {
    const app = await openApp(list, { orders: [orderToRefund({ machine_id: 301, user_id: 5001 })] })
    await app.tap(`订单号：${out}`)
    await app.see('用户名称： Grace Chen') // from the list, since a weighing cabinet's order lacks it
    const { reply } = app.hold(refund)
    await app.tap('pages.order.onClickRefund')
    await app.tap('common.confirm')
    await app.back()
    Object.assign(app.world.orders![0]!, { orders_state: 30, refund_money: 10 })
    reply({ state: 1, msg: '', data: {} })
    await app.see('pages.refund.refundSuccessTip')
    await app.see('pages.refund.refundSuccess')
    expect(app.requests(refund)).toHaveLength(1)
  })
})

describe('the list of refunds', () => {
  it('shows unpaid orders first, then the newest payments', () => {
    const row = (orders_id: number, orders_pay_time: string) => ({ orders_id, orders_pay_time }) as RefundRequestRecord
    const rows = [row(1, '2026-01-02 10:00'), row(2, ''), row(3, '2026-01-03 10:00')]
    expect(newestFirst(rows).map(order => order.orders_id)).toEqual([2, 3, 1])
  })
  it('tells apart two orders with the same id, and their payment methods, by the machine family', async () => {
    const order = { orders_id: 8, orders_state: 21, orders_pay_method: 'Till' }
    const rows = [
      { ...order, orders_out: 'DD1', orders_type: 1, order_pay_type: '2', orders_pay_time: '2026-01-01 10:00:00' },
      { ...order, orders_out: 'DD6', orders_type: '6', order_pay_type: 0, orders_pay_type: 2 },
      { ...order, orders_out: 'DD9', orders_type: 9, order_pay_type: 33, orders_pay_time: '2026-01-02 10:00:00' },
    ]
    const app = await openApp(list, { replies: { [requests]: () => ({ list: rows, count: { count: 3 } }) } })
    await app.see('DD9')
    expect(app.rows()).toEqual(
      [/DD6 待处理 支付时间： 无.* 微信支付/, /DD9.* Till/, /DD1.* 银联支付/].map(row => expect.stringMatching(row)),
    )
  })
  it('is filtered by result, by screen and by whole days, by default until today', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-05-26T15:30') })
    const app = await openApp(list)
    await app.tap('own.filter')
    await app.tap('pages.order.orderStatus')
    await app.tap('pages.order.shipmentError')
    await app.tap('common.confirm')
    await app.tap('components.select.deviceType')
    await app.tap('machine.vendingMachine')
    await app.tap('machine.noScreen')
    await app.tap('common.confirm')
    await app.tap('components.select.startTime')
    await app.tap('24')
    await app.tap('common.confirm')
    await app.see('2024-05-26 23:59')
    await app.tap('common.confirm')
    expect(app.sent(requests)).toMatchObject({
      result: '3',
      machine_has_type: '1',
      is_screen: '2',
      star_time: '2024-05-24 00:00',
      end_time: '2024-05-26 23:59',
    })
    await app.tap('pages.message.untreated')
    expect(app.sent(requests)).toMatchObject({ state: '1', result: '3' })
  })

  it('is filtered by machine, and then searched', async () => {
    const orders = [
      orderToRefund(),
      orderToRefund({ id: 2, out: 'DD2' }),
      orderToRefund({ id: 3, out: 'DD3', machine_id: 44 }),
    ]
    const app = await openApp(list, { orders, machines: [aMachine({ machine_id: 43 })] })
    await app.tap('own.filter')
    await app.tap('components.select.deviceID')
    await app.tap('860921043')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    const requests = () => app.requests('/nomall/refund/get_order_list_test').map(({ fields }) => fields.wd)
    await expect.poll(requests).toEqual(['', '860921043'])
    await app.see(out)
    await app.fill(phrase('pages.market.pleaseFillMachineKeyword', '/', 'common.orderNum'), 'dd2')
    await app.press('Enter')
    await app.miss(out)
    expect([app.shows('DD2'), requests()]).toEqual([true, ['', '860921043']])
    await app.fill('dd2', '')
    await app.tap('own.filter')
    await app.tap('common.reset')
    await app.tap('common.confirm')
    await expect.poll(requests).toEqual(['', '860921043', ''])
    await app.see('DD3')
  })
})

it.each([
  ['an unpaid sale', 10, undefined, []],
  ['a ride that has ended unpaid', 10, 3, []],
  ['an unpaid ride in progress', 10, 2, ['cancel', 'settle']],
  ['an unpaid ride in progress', 11, 2, ['cancel', 'settle']],
  ['a paid ride', 20, 2, ['refundTyped']],
  ['a paid sale', 20, undefined, ['refundTyped']],
  ['a requested refund', 21, undefined, ['refuse', 'refund', 'refundTyped']],
  ['a requested refund', 22, undefined, ['refuse', 'refund', 'refundTyped']],
  ['a refused refund', 23, undefined, ['refundTyped']],
  ['an allowed refund', 24, undefined, ['refundTyped']],
  ['a refunded sale', 30, undefined, []],
])('%s (state %i) allows these decisions: %j', (_, state, ask, decisions) => {
  const ride = ask === undefined ? {} : { ride: { ask } as CarOrderRecord }
  expect(decisionsOn({ state, family: ask === undefined ? 6 : 9, ...ride })).toEqual(decisions)
})

describe('nothing can be decided', () => {
  const decisions = ['pages.message.refuse', 'pages.order.onClickRefund', 'pages.order.manualRefund']

  it('until the order has reloaded after a decision', async () => {
    const app = await openApp(page(1), { orders: [orderToRefund()] })
    await app.tap('pages.message.refuse')
    const refusal = app.hold('/nomall/refund/refuse_refund')
    await app.tap('common.confirm')
    expect(app.sent('/nomall/refund/refuse_refund')).toMatchObject({ orders_id: '4', type: '1', status: '23' })
    const { lose } = app.hold(read)
    refusal.reply()
    await app.see('tips.operateSuccess')
    expect(decisions.some(app.shows)).toBe(false)
    lose()
    await app.see('own.list.retry')
    expect(decisions.some(app.shows)).toBe(false)
    await app.tap('own.list.retry')
    await app.see('pages.order.manualRefund') // a refused request can still be refunded by hand
    expect(app.shows('pages.order.onClickRefund')).toBe(false)
  })
  it('without the right', async () => {
    const app = await openApp(page(1), { orders: [orderToRefund()], ...withRights(116, 117) }) // may only see refunds
    await app.see('860921043')
    expect(decisions.some(app.shows)).toBe(false)
  })
})

describe('a ride in progress', () => {
  // The order's number tells the stand-in how it is paid: 4 by code 20, 5 by code 21.
  it.each([
    [4, '1'],
    [5, '2'],
  ])('shows the fare for the typed minutes, and is settled with them: order %i, type %s', async (id, type) => {
    const app = await openApp(page(9), { orders: [{ ...riding(), id }] })
    await app.tap('pages.order.forcedSettlement')
    await app.see('8.00')
    await app.see(phrase('pages.order.maxDayMoney', asIs('30.00')))
    for (const [minutes, says] of [
      ['', 'pages.order.useTimeTip'],
      ['1.2.3', '使用时长不是数字'],
      ['12,5', 'pages.order.useTimeTip'],
      ['0', '使用时长必须大于0'],
    ] as const) {
      await app.fill('pages.order.rentLength', minutes)
      await app.tap('common.confirm')
      await app.see(says)
    }
    await app.fill('pages.order.rentLength', '30')
    await app.see('11.00')
    await app.tap('common.confirm')
    await app.see('pages.order.settlementSuccess')
    expect(app.requests('/nomall/car/accomplishAgentOrder').map(({ fields }) => fields)).toMatchObject([
      { type, orders_out: out, time: '30' },
    ])
  })
  it('suggests its current minutes, even after a cancelled attempt', async () => {
    const app = await openApp(page(9), { orders: [riding()] })
    const minutes = async (use_time: number) => {
      app.world.orders![0]!.use_time = use_time
      refreshTopPage()
      await app.settled()
      await app.tap('pages.order.forcedSettlement')
      const shown = app.value('pages.order.rentLength')
      if (use_time === 45) await app.fill('pages.order.rentLength', '40')
      await app.tap('common.cancel')
      return shown
    }
    expect([await minutes(20), await minutes(45), await minutes(50)]).toEqual(['20', '45', '50'])
  })
  it('is cancelled after a confirmation', async () => {
    const app = await openApp(list, { orders: [riding()] })
    await app.tap(`订单号：${out}`)
    await app.tap('pages.order.cancelOrder')
    await app.see('是否要取消订单')
    await app.tap('own.back')
    await app.miss('是否要取消订单')
    await app.tap('pages.order.cancelOrder')
    app.world.orders![0]!.use_time++ // the ride continues while the question is open
    await app.tap('common.confirm')
    await app.see('pages.order.cancelOrderSuccess')
    expect(app.sent('/nomall/car/userCancel')).toMatchObject({ type: '9', orders_out: out })
    await app.at(list)
    expect(app.world.orders![0]).toMatchObject({ ask: 4 })
  })
})

describe('the limit of automatic refunds', () => {
  const limit = 'managementItem_15/refundSetting/refundSetting'
  const saved = (app: { sent: (path: string) => Record<string, string> | undefined }) =>
    app.sent('/nomall/refund/get_refund_set')?.refund_set

  it('can be switched off and on', async () => {
    const app = await openApp(limit, { refundLimit: 50 })
    await app.tap('pages.refund.autoRefund')
    await app.tap('common.confirm')
    await app.see('tips.setSuccess')
    expect(saved(app)).toBe('0')
    await app.relaunch(limit)
    await app.see('pages.refund.autoRefund')
    expect(app.shows('pages.refund.refundSet')).toBe(true) // the page's title
    expect(app.shows('pages.refund.refundSettingTip1')).toBe(false)
    await app.tap('pages.refund.autoRefund')
    for (const [amount, says] of [
      ['', 'pages.refund.maxRefundMoneyTip'],
      ['1.2.3', '最大退款金额不是数字'],
      ['0', 'pages.refund.refundMoneyTip2'],
    ] as const) {
      await app.fill('pages.refund.maxRefundMoney', amount)
      await app.tap('common.confirm')
      await app.see(says)
    }
    await app.fill('pages.refund.maxRefundMoney', '12,5')
    await app.tap('common.confirm')
    await expect.poll(() => saved(app)).toBe('12.5')
  })

  it("can't be saved if it failed to load", async () => {
    const app = await openApp(limit, { replies: { '/nomall/refund/get_refund_set': () => ({ state: 2 }) } })
    await app.see('own.list.retry')
    expect(app.shows('common.confirm')).toBe(false)
  })

  it('must be corrected before a save if it is stored as "1,000"', async () => {
    const app = await openApp(limit, { refundLimit: '1,000' as never })
    await expect.poll(() => app.value('pages.refund.maxRefundMoney')).toBe('1,000')
    await app.tap('common.confirm')
    await app.see('最大退款金额不是数字')
    expect(saved(app)).toBeUndefined()
  })

  it("keeps a colleague's change if the user saves again without changing it", async () => {
    const app = await openApp(limit, { refundLimit: 50 })
    await app.fill('pages.refund.maxRefundMoney', '30')
    await app.tap('common.confirm')
    await app.see('tips.setSuccess')
    app.world.refundLimit = 80
    await app.tap('common.confirm')
    await expect.poll(() => app.value('pages.refund.maxRefundMoney')).toBe('80.00')
    expect(saved(app)).toBe('80')
  })

  it('reloads when a save from an earlier visit has ended', async () => {
    const app = await openApp(limit, { refundLimit: 50 })
    await app.fill('pages.refund.maxRefundMoney', '30')
    const late = app.hold('/nomall/refund/get_refund_set', { refund_set: '30' })
    await app.tap('common.confirm')
    await app.relaunch(limit)
    await expect.poll(() => app.value('pages.refund.maxRefundMoney')).toBe('50.00')
    app.world.refundLimit = 30
    late.reply({ state: 1 })
    await expect.poll(() => app.value('pages.refund.maxRefundMoney')).toBe('30.00')
  })

  it("isn't overwritten by a load that began before the save had ended", async () => {
    const path = '/nomall/refund/get_refund_set'
    const app = await openApp(limit, { refundLimit: 50 })
    await app.fill('pages.refund.maxRefundMoney', '30')
    const save = app.hold(path, { refund_set: '30' })
    await app.tap('common.confirm')
    await expect.poll(() => saved(app)).toBe('30')
    const early = app.hold(path)
    await app.relaunch(limit)
    await expect.poll(() => saved(app)).toBeUndefined()
    save.reply()
    await app.see('tips.setSuccess')
    early.reply({ refund_set: 50 } as never)
    await app.settled()
    await expect.poll(() => app.value('pages.refund.maxRefundMoney')).toBe('30.00')
  })
})
