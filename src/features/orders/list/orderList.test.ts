import { expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { aMachine } from '../../../../stand-in/records/machines'
import { recharges } from '../../../../stand-in/records/members'
import { anOrder } from '../../../../stand-in/records/sales'

const list = 'managementItem_15/order/list'
const sales = '/new_admin/order/list'

it('finds an order by its buyer, and shows what was bought, paid and shipped', async () => {
  const paid = { money: 20, pay_money: 12, expend_money: 3, coupon_lessen: 5, refund_money: 2, profit: 7 }
  const coffees = { machine_id: 364, num: 3, failed: 1, result: 3, stamp_price: 2.5, cap_price: 0.5 }
  const promotion = { active_id: 1, active_lessen: 1.5 }
  const times = { time: '2026-01-02 10:00:00', refund_time: '2026-01-02 11:00:00' }
  const order = anOrder({ id: 1, user_id: 5001, pay_type: 3, ...paid, ...coffees, ...promotion, ...times })
  const others = Array.from({ length: 24 }, (_, n) => anOrder({ id: n + 2, machine_id: 77 }))
  const app = await openApp(list, { orders: [order, ...others] })
  await app.scrollTo('DD0000000025') // on the second page
  await app.fill('pages.market.memberSearchTip', 'Grace Chen')
  await app.press('Enter')
  await app.miss('DD0000000025')
  await app.see(
    '订单总金额： 18.50 支付金额： 12.00 消费金支付金额： 3.00 优惠券抵扣金额： 5.00 退款金额： 2.00 利润： 7.00',
  )
  await app.tap('DD0000000001')
  for (const text of [
    '订单总金额 18.50 利润 7.00 退款金额 2.00 支付金额： 12.00 优惠券抵扣金额： 5.00',
    '参与活动： Save 1 on any order 优惠金额： 8.00 消费税： 0.00',
    '设备ID： 860921364 设备名称： Station coffee',
    '订单号： DD0000000001 创建时间： 2026-01-02 10:00:00 支付时间： 2026-01-02 10:00:00',
    '支付方式： 现金支付 订单状态： 出货失败 退款时间： 2026-01-02 11:00:00 会员ID/昵称： 5001/Grace Chen',
    '商品名称： Cola 330 ml(促销活动)',
    '成本价： 1.93 零售价： 3.50（小杯） 印花价格： 2.50 杯盖价格： 0.50 制作数量： 3 制作状态： 出货成功 2/3',
  ])
    await app.see(text)
})

it('shows the payment and the credit of a recharge, and the rewards for buyer and promoter', async () => {
  const recharge = { money: 50, free: 5, title: 'Gold plan', free_coupon: 3, tg_nickname: 'Leo', tg_free_coupon: 2 }
  const app = await openApp(list, { recharges: [recharges.make({ id: 1, user_id: 5001, ...recharge })] })
  await app.tap('operate.rechargeOrder')
  await app.see('订单总金额： 50.00 支付方式： Scan to pay 到账金额： 55.00 套餐名称： Gold plan')
  await app.see('会员昵称： Grace Chen 充值赠送： 3 推广会员昵称： Leo 推广赠送： 2')
})

it.each(['', null, '0000-00-00 00:00:00'])(
  'shows no discount for an order whose payment time is %j',
  async pay_time => {
    const order = { out: 'DD1', money: 29, pay_money: 0, active_lessen: 0, pay_time, detail: [] }
    const app = await openApp('/managementItem_15/order/detail?orders_id=1', {
      replies: { '/new_admin/order/info': () => ({ state: 1, data: { list: order } }) },
    })
    await app.see('DD1')
    expect(app.shows('会员ID/昵称： 无')).toBe(true)
    expect([app.shows('优惠金额： –'), app.shows('优惠金额： 29.00')]).toEqual([true, false])
  },
)

it('filters by days and by the code of a machine, in all tabs', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-05-26T15:30') })
  const app = await openApp(list, { orders: [], machines: [aMachine({ machine_id: 43, machine_title: '北门' })] })
  await app.tap('own.filter')
  await app.tap('components.select.startTime')
  await app.tap('24')
  await app.tap('common.confirm')
  await app.tap('components.select.deviceID')
  await app.tap('860921043 (北门)')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  const days = { begin_time: '2024-05-24', end_time: '2024-05-26' }
  await expect.poll(() => app.sent(sales)).toMatchObject({ ...days, machine_id: '860921043' })
  await app.tap('common.fail')
  expect(app.sent(sales)).toMatchObject({ success_state: '2', machine_id: '860921043' })
  await app.tap('operate.rechargeOrder')
  expect(app.sent('/new_admin/recharge_order/list')).toMatchObject({ success_state: '2', machine_id: '860921043' })
})
