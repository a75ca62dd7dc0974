import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { nav } from '@/navigation/pageStack'
import { aLane } from '../../../stand-in/records/lanes'
import { aClerk, aMachine } from '../../../stand-in/records/machines'
import { anOrder } from '../../../stand-in/records/sales'

const lanes = '/nomall/channel/index'
const lanesPage =
  '/managementItem_2/replenish/machineCargoWay?machine_code=A7&&machine_id=7&&machine_type=1&&machine_dev=1'
/** Stock 6, capacity 8. */
const cola = aLane({ channel_id: 71, channel_name: '01', goods_id: 5, goods_title: 'Cola' })
const lost = (): never => {
  throw new TypeError('no network')
}
const reportOnline = () => dispatchEvent(new Event('online'))
const reportVisible = () => document.dispatchEvent(new Event('visibilitychange'))

it('shows that lanes are stale after a failed reload, and reloads them once the phone is online', async () => {
  const replies: Record<string, () => never> = {}
  const app = await openApp(lanesPage, {
    machines: [aMachine({ machine_id: 7 })],
    clerks: [aClerk({ staff_id: 1, machine_id: '7' })],
    lanes: { 7: [cola] },
    replies,
  })
  await app.see('6/8')
  await app.tap('Cola')
  await app.tap('pages.replenish.fillUp')
  await app.tap('pages.replenish.confirmReplenish')
  const saved = app.hold('/new_admin/channel/stock')
  await app.tap('common.confirm')
  replies[lanes] = lost
  saved.reply()
  await app.see('own.list.outdated')
  expect(app.shows('6/8')).toBe(true)

  // The user's retry fails. Then the phone wrongly reports a connection, five times. One retry follows.
  await app.tap('own.list.retry')
  await app.see('tips.loadFail')
  const asked = () => app.requests(lanes).length
  const before = asked()
  for (let times = 0; times < 5; times++) reportOnline()
  await expect.poll(asked).toBe(before + 1)
  await app.settled()
  expect([app.shows('own.list.outdated'), app.shows('6/8'), asked()]).toEqual([true, true, before + 1])

  // The phone reconnects, which breaks the request in flight. It is repeated.
  const inFlight = app.hold(lanes)
  await app.tap('own.list.retry')
  await expect.poll(asked).toBe(before + 2)
  Reflect.deleteProperty(replies, lanes)
  reportOnline()
  inFlight.lose()
  await expect.poll(asked).toBe(before + 3)
  await app.see('8/8')
  expect(app.shows('own.list.outdated')).toBe(false)
})

it('retries a failed list only while its page is on top, and shows the error until it has loaded', async () => {
  const coupons = '/new_admin/coupon/list'
  const replies: Record<string, () => never> = { [coupons]: lost }
  const app = await openApp('/managementItem_12/coupon/coupon', { replies })
  await app.see('tips.loadFail')
  void nav.open('/managementItem_2/machineGroup/machineGroup')
  await app.at('managementItem_2/machineGroup/machineGroup')
  const asked = () => app.requests(coupons).length
  const before = asked()
  reportVisible()
  await new Promise(resolve => setTimeout(resolve, 400))
  expect(asked()).toBe(before)
  await app.back()
  await app.see('tips.loadFail')
  Reflect.deleteProperty(replies, coupons)
  const late = app.hold(coupons)
  reportVisible()
  await expect.poll(asked).toBe(before + 2) // one for the return to the page, one for `reportVisible`
  expect([app.shows('tips.loadFail'), app.shows('tips.loading')]).toEqual([true, false])
  late.reply()
  await app.miss('tips.loadFail')
})

it('retries a failed load of an order once the phone is online', async () => {
  const order = '/nomall/refund/get_order_detail'
  const replies: Record<string, () => never> = { [order]: lost }
  const app = await openApp(
    '/managementItem_15/refundOrderDetail/refundOrderDetail?orders_id=1&type=1&orders_out=DD0000000001',
    { orders: [anOrder({ id: 1, machine_id: 43 })], replies },
  )
  await app.see('tips.loadFail')
  Reflect.deleteProperty(replies, order)
  reportOnline()
  await app.see('DD0000000001')
})
