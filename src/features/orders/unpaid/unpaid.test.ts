import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { anOrder } from '../../../../stand-in/records/sales'

const list = 'managementItem_15/abnormalOrders/abnormalOrders'
const settle = '/freshmall/userorder/saveOrder'
/** 1 kg from a weighing cabinet at 5.00 per 500 g, taken by a buyer with a phone number. */
const unpaidOrder = (id: number) =>
  anOrder({ id, machine_id: 301, user_id: 5001, master_id: 3, num: 2, orders_state: 10, pay_money: 0 })

it('finds an unpaid order by its number, and charges a typed amount', async () => {
  const app = await openApp(list, { orders: [unpaidOrder(1), unpaidOrder(2)] })
  await app.fill('pages.order.orderNumTip', 'dd0000000001')
  await app.press('Enter')
  await app.miss('订单号：DD0000000002')
  await app.see(
    '设备ID： 860921301 设备名称： Fruit by weight 设备类型： 有屏称重柜 场地： Science Park 用户名称： Grace Chen',
  )
  await app.tap('订单号：DD0000000001')
  await app.see(
    '设备ID： 860921301 设备名称： Fruit by weight 设备地址： 188 Harbor Road, Riverside 场地： Science Park',
  )
  await app.see('零售价： 5.00 折扣价： 0.00 会员价： 0.00 商品数量： 1000g')
  await app.tap('own.abnormalOrdersDetail.setChargeMoney')
  await app.see('订单总金额：10.00')
  for (const amount of ['', '-1', '1.2.3']) {
    await app.fill('own.abnormalOrdersDetail.chargeMoney', amount)
    await app.tap('common.confirm')
    await app.see('own.abnormalOrdersDetail.chargeMoneyTip')
  }
  expect(app.requests(settle)).toEqual([])
  await app.fill('own.abnormalOrdersDetail.chargeMoney', '0')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  await app.at(list)
  expect(app.requests(settle).map(({ fields }) => fields)).toMatchObject([{ orders_id: '1', type: '1', money: '0.00' }])
  await app.see('own.list.noMatch') // the search still hides the other order
})

it('asks before it charges ten times the total', async () => {
  const app = await openApp(list, { orders: [unpaidOrder(1)] })
  await app.tap('订单号：DD0000000001')
  await app.tap('own.abnormalOrdersDetail.setChargeMoney')
  await app.fill('own.abnormalOrdersDetail.chargeMoney', '100')
  await app.tap('common.confirm')
  await app.see('订单总金额为10.00，是否确认扣款100.00？')
  await app.tap('common.cancel')
  expect(app.requests(settle)).toEqual([])
  await app.fill('own.abnormalOrdersDetail.chargeMoney', '99.99')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.requests(settle).map(({ fields }) => fields.money)).toEqual(['99.99'])
})

it('links a phone number that arrives as a number', async () => {
  const order = { orders_id: 1, orders_out: 17, mobile: 13800138000, name: null }
  const app = await openApp(list, {
    replies: { '/freshmall/Userorder/noPayOrder': () => ({ state: 1, data: [null, order] }) },
  })
  await app.see('订单号：17')
  expect(app.element('13800138000')?.closest('a')?.href).toBe('tel:13800138000')
})

it('reloads an order after a lost reply, and offers no second decision', async () => {
  const app = await openApp(list, { orders: [unpaidOrder(1)] })
  await app.tap('订单号：DD0000000001')
  const { lose } = app.hold(settle)
  await app.tap('pages.order.cancelOrder')
  await app.see('是否要取消')
  await app.tap('common.confirm')
  expect(app.sent(settle)).toMatchObject({ orders_id: '1', type: '2' })
  Object.assign(app.world.orders![0]!, { orders_state: 20 })
  lose()
  await app.see('own.request.unknown')
  await app.see('pages.personal.paid')
  expect(app.shows('own.abnormalOrdersDetail.setChargeMoney')).toBe(false)
})

it("doesn't charge an order that was paid while the amount was typed", async () => {
  const app = await openApp(list, { orders: [unpaidOrder(1)] })
  await app.tap('订单号：DD0000000001')
  await app.tap('own.abnormalOrdersDetail.setChargeMoney')
  await app.fill('own.abnormalOrdersDetail.chargeMoney', '5')
  Object.assign(app.world.orders![0]!, { orders_state: 20 })
  await app.tap('common.confirm')
  await app.see('own.order.changed')
  await app.see('pages.personal.paid')
  expect([app.requests(settle), app.shows('common.confirm')]).toEqual([[], false])
})

it('calls the phone number without opening the order', async () => {
  const app = await openApp(list, { orders: [unpaidOrder(1)] })
  await app.see('13700000000')
  const number = app.element('13700000000')!.closest('a')!
  expect(number.getAttribute('href')).toBe('tel:13700000000')
  const { left, top, width, height } = number.getBoundingClientRect()
  expect(number.contains(document.elementFromPoint(left + width / 2, top + height / 2))).toBe(true)
})

it.each([undefined, null, ''])('can neither charge nor cancel an order with state %j', async orders_state => {
  const order = Object.assign(unpaidOrder(1), { orders_state })
  const app = await openApp('/managementItem_15/abnormalOrders/abnormalOrdersDetail?orders_id=1&orders_type=6', {
    orders: [order],
  })
  await app.see('pages.goods.goodsInfo')
  expect(['DD0000000001', 'pages.order.cancelOrder'].map(app.shows)).toEqual([true, false])
})
