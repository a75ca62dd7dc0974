import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { dayOf } from '@/domain/dates'
import { aMachine } from '../../../../stand-in/records/machines'
import { anOrder } from '../../../../stand-in/records/sales'

const list = 'managementItem_15/order/list'
const sales = '/new_admin/order/list'

it('finds an order by its buyer, and shows what was bought, paid and shipped', async () => {
  const orders = [
    anOrder({
      id: 1,
      machine_id: 43,
      user_id: 5001,
      money: 12.5,
      pay_money: 10,
      active_id: 1,
      active_lessen: 1,
      result: 3,
      failed: 1,
      refund_time: '2026-01-02 11:00:00',
    }),
    anOrder({ id: 2, machine_id: 77 }),
  ]
  const app = await openApp(list, { orders })
  await app.see('DD0000000002')
  await app.fill('pages.market.memberSearchTip', 'Grace Chen')
  await app.press('Enter')
  await app.miss('DD0000000002')
  await app.tap('DD0000000001')
  for (const text of [
    '860921043',
    'Central Station 1',
    '5001/Grace Chen',
    '3.50',
    '2026-01-02 11:00:00',
    'pages.order.shipmentError',
  ])
    await app.see(text)
  await app.see('出货成功 0/1')
})

it.each(['', null, '0000-00-00 00:00:00'])(
  'shows no discount for an order whose payment time is %j',
  async pay_time => {
    const order = { out: 'DD1', money: 29, pay_money: 0, active_lessen: 0, pay_time, detail: [] }
    const app = await openApp('/managementItem_15/order/detail?orders_id=1', {
      replies: { '/new_admin/order/info': () => ({ state: 1, data: { list: order } }) },
    })
    await app.see('DD1')
    expect([app.shows('优惠金额： –'), app.shows('优惠金额： 29.00')]).toEqual([true, false])
  },
)

it('filters by days and by the code of a machine, in all tabs', async () => {
  const app = await openApp(list, { orders: [], machines: [aMachine({ machine_id: 43, machine_title: '北门' })] })
  await app.tap('own.filter')
  await app.tap('components.select.startTime')
  await app.see('common.cancel') // the picker has loaded
  await app.tap('common.confirm')
  await app.tap('components.select.deviceID')
  await app.tap('860921043 (北门)')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  const days = { begin_time: dayOf(), end_time: dayOf() }
  await expect.poll(() => app.sent(sales)).toMatchObject({ ...days, machine_id: '860921043' })
  await app.tap('common.fail')
  expect(app.sent(sales)).toMatchObject({ success_state: '2', machine_id: '860921043' })
  await app.tap('operate.rechargeOrder')
  expect(app.sent('/new_admin/recharge_order/list')).toMatchObject({ success_state: '2', machine_id: '860921043' })
})
