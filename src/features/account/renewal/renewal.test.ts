import { describe, expect, it, onTestFinished } from 'vitest'
import { openApp, type Setup } from '@kit'
import { nav } from '@/navigation/pageStack'
import type { PaymentRequest, Phone } from '@/platform/phone'
import { agent } from '@/session/agent'
import { tapLimits } from '@/ui/overlay/lastTap'
import { dayFromNow } from '../../../../stand-in/clock'
import { renewals } from '../../../../stand-in/records/account'
import { aMachine } from '../../../../stand-in/records/machines'

const renewal = 'profile/serviceRenewal/serviceRenewal'
const ordering = '/nomall/cardc/service_pay'
const reading = '/nomall/cardc/machine_time'

/** The service of "Hall" has ended, that of "North" ends soon. */
const machines = [
  aMachine({ machine_id: 11, machine_title: 'North' }),
  aMachine({ machine_id: 18, machine_title: 'Hall' }),
  aMachine({ machine_id: 113, machine_title: 'Gate' }),
]
type Outcome = Awaited<ReturnType<NonNullable<Phone['pay']>>>

/** Opens the page with three machines. `asked` are the payments that the phone is asked for. */
async function open({ outcome = 'paid', ...setup }: Setup & { outcome?: Outcome } = {}) {
  const asked: PaymentRequest[] = []
  const pay = async (order: PaymentRequest) => {
    asked.push(order)
    return outcome
  }
  const app = await openApp(renewal, { machines, phone: { pay }, ...setup })
  await app.see('North')
  return { app, asked }
}

it('orders the renewal of the selected machines for the chosen number of years', async () => {
  const { app, asked } = await open()
  agent.agent_info = { ...agent.agent_info, sessionId: { openid: 'o-7' } }
  for (const machine of ['North', 'Gate']) await app.tap(machine)
  await app.tap('860921018')
  await app.see('服务器年费：￥30.00')
  await app.tap('2年')
  const states = ['已过期 须缴费 ￥60.00', '即将到期 须缴费 ￥60.00', '可提前缴费 ￥60.00']
  expect(app.rows(/(已过期 |即将到期 )?\S+ ￥60\.00/)).toEqual(states)
  await app.see('待支付：￥120.00')
  expect(app.shows('pages.personal.discounted')).toBe(false)
  await app.tap('pages.personal.confirmPay')
  expect(JSON.parse(app.sent(ordering)!.json!)).toEqual({
    id: 12,
    uid: 7,
    openid: 'o-7',
    money: 120,
    pay_money: 120,
    discount: 0,
    rate: 0,
    year: 2,
    machine_id: '11,113',
  })
  expect(asked).toEqual([expect.objectContaining({ package: expect.stringContaining('prepay_id=') })])
})

it.each([
  ['nothing is selected', {}, [], 'pages.machine.selectMachineTip'],
  ["the phone can't pay", { phone: {} }, ['common.selectAll'], 'pages.personal.renewTip'],
])('orders nothing if %s', async (_, setup, taps, says) => {
  const { app } = await open(setup)
  for (const text of [...taps, 'pages.personal.confirmPay']) await app.tap(text)
  await app.see(says)
  expect(app.requests(ordering)).toEqual([])
})

it('disables the payment if there are no years to choose from', async () => {
  const { app } = await open({
    replies: { [reading]: () => ({ state: 1, data: { list: { machine: machines, service: [] } } }) },
  })
  await app.tap('common.selectAll')
  expect(app.canTap('pages.personal.confirmPay')).toBe(false)
})

it('offers a retry instead of a payment if the machines have no ids', async () => {
  const list = { machine: [{ machine_title: 'North' }, { machine_title: 'Hall' }], service: [{ id: 1, year: 1 }] }
  const app = await openApp(renewal, { replies: { [reading]: () => ({ state: 1, data: { list } }) } })
  await app.see('own.list.retry')
  expect(app.canTap('pages.personal.confirmPay')).toBe(false)
})

describe('a payment', () => {
  const pay = async ({ app }: Awaited<ReturnType<typeof open>>) => {
    await app.tap('common.selectAll')
    await app.tap('pages.personal.confirmPay')
  }
  // "(3)" counts down the seconds until the message closes.
  it.each<[Outcome, string, string]>([
    ['paid', 'pages.personal.paySuccess', '确认(3)'],
    ['cancelled', 'pages.personal.payFailTip', '确认(3)'],
    ['unknown', 'own.renewal.unknown', '确认'],
  ])('is reported as "%s", and deselects the machines', async (outcome, says, button) => {
    const visit = await open({ outcome })
    await pay(visit)
    const { app } = visit
    await app.see(says)
    await app.settled()
    expect(app.requests(reading)).toHaveLength(1) // no reload yet: the server learns of the payment with a delay
    await app.tap(button)
    await app.see('North')
    expect(app.marked()).toEqual([])
    expect(app.requests(reading)).toHaveLength(2)
  })
  it('is reported as unknown if the phone fails to tell', async () => {
    const visit = await open({ phone: { pay: () => Promise.reject(new Error('closed')) } })
    await pay(visit)
    await visit.app.see('own.renewal.unknown')
  })
  it('hides the outdated machines if they fail to reload', async () => {
    const visit = await open()
    const { app } = visit
    const late = app.hold(reading)
    await pay(visit)
    await app.tap('确认(3)')
    late.lose()
    await app.see('tips.loadFail')
    expect(app.shows('North')).toBe(false)
  })
  it("isn't requested if the order was refused, and the selection stays", async () => {
    const visit = await open({ replies: { [ordering]: () => ({ state: 0, msg: 'Closed today' }) } })
    const { app, asked } = visit
    await pay(visit)
    await app.see('Closed today')
    await app.tap('common.confirm')
    expect([asked, app.marked().length]).toEqual([[], 3])
  })
  it("isn't requested if the order got no reply, and the selection stays", async () => {
    const visit = await open()
    const { app, asked } = visit
    const late = app.hold(ordering)
    await pay(visit)
    late.lose()
    await app.see('own.request.failed')
    expect([asked, app.marked().length]).toEqual([[], 3])
  })
  it("isn't requested if the user leaves before the order's reply, and can't be started twice", async () => {
    const visit = await open()
    const { app, asked } = visit
    await app.tap('common.selectAll')
    const late = await app.comeBackDuring(ordering, () => app.tap('pages.personal.confirmPay'))
    expect(app.canTap('pages.personal.confirmPay')).toBe(false)
    late.reply({ state: 1, data: { list: { package: 'prepay_id=1' } } })
    await app.see('pages.personal.payFailTip')
    expect([asked, app.requests(ordering).length]).toEqual([[], 1])
  })
})

it('ignores a tap on a machine that has just moved to where another was', async () => {
  let machine = machines
  const { app } = await open({
    replies: { [reading]: () => ({ state: 1, data: { list: { machine, service: [{ id: 1, year: 1 }] } } }) },
  })
  await app.tap('pages.personal.paymentOrder')
  await app.at('profile/renewalOrders/renewalOrders')
  machine = machines.slice(1) // the first now belongs to another operator
  tapLimits.unseen = 60_000 // ms for which a row that has just moved ignores taps
  onTestFinished(() => void (tapLimits.unseen = NaN))
  nav.back()
  await app.at(renewal)
  await app.miss('North')
  await app.tap('Hall')
  expect(app.marked()).toEqual([])
  tapLimits.unseen = NaN
  await app.tap('Hall')
  expect(app.marked()).toHaveLength(1)
})

it('keeps the selection and the chosen years when pulled to refresh', async () => {
  const { app } = await open()
  await app.tap('common.selectAll')
  await app.tap('3年')
  await app.drag()
  await expect.poll(() => app.requests(reading).length).toBe(2)
  await app.settled()
  expect(app.shows('待支付：￥270.00')).toBe(true)
})

describe('orders', () => {
  it('are found by their number and show their state', async () => {
    const { app } = await open({ outcome: 'cancelled' })
    await app.tap('common.selectAll')
    await app.tap('2年')
    await app.tap('pages.personal.confirmPay')
    await app.tap('确认(3)')
    await app.tap('pages.personal.paymentOrder')
    await app.see('pages.personal.noPay')
    await app.see('续费方案： 2年 支付金额： ￥180.00 续费设备数： 3')
    await app.fill('pages.order.orderNumTip', 'XF00000001')
    await app.press('Enter')
    expect(app.sent('/nomall/cardc/service_orders')).toMatchObject({ keywords: 'XF00000001' })
    await app.miss('pages.personal.noPay')
    await app.tap('订单号：XF00000001')
    for (const text of ['pages.personal.renewalEquipment', '支付单号： 4200001234202601', '折扣： –', '￥0.00'])
      await app.see(text)
    await app.see(`原到期日期： ${dayFromNow(-40)} 到期日期： ${dayFromNow(325)}`)
    app.world.renewals[1]!.orders_state = 30
    await app.back()
    await app.see('pages.refund.refundSuccess')
  })
  it.each([
    ['zh', ['下单时间： 2026-01-02 支付时间： 2026-01-03', '￥48.00 折扣： 8折 优惠金额： ￥12.00 订单状态： 已退款']],
    ['en', ['20%']],
  ] as const)('show a discount of a fifth in "%s"', async (language, says) => {
    const refunded = {
      orders_time: '2026-01-02',
      orders_pay_time: '2026-01-03',
      orders_state: 30,
      orders_rate: 8,
      orders_pay_money: 48,
      orders_discount: 12,
    }
    const order = encodeURIComponent(JSON.stringify(renewals.make(refunded)))
    const app = await openApp(`/profile/renewalOrdersDetail/renewalOrdersDetail?orders=${order}`, { language })
    for (const text of says) await app.see(text)
  })
})
