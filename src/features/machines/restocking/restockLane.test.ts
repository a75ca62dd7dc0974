import { expect, it } from 'vitest'
import { openApp, type Story } from '@kit'
import type { PagePath } from '@/navigation/pages'

const stock = '/new_admin/channel/stock'
const lane = {
  machine_id: 7,
  machine_dev: 1,
  channel_id: 71,
  channel_name: '01',
  channel_device_type: 1,
  channel_state: 1,
  channel_stock: 3,
  channel_capacity: 10,
  channel_goods_id: 5,
  channel_goods_title: 'Cola 100% & more',
  channel_goods_price: '3.50',
}
const open = (changes: Partial<typeof lane> = {}, story: Story = {}) => {
  const goods = encodeURIComponent(JSON.stringify([{ ...lane, ...changes }]))
  return openApp(`/managementItem_2/replenish/replenishOperate?channel_goods=${goods}` as PagePath, story)
}
const accept = { replies: { [stock]: () => ({ state: 1 }) } }

it('a vending lane is filled up and confirmed', async () => {
  const app = await open({}, accept)
  await app.see('Cola 100% & more')
  await app.see('3.50')
  await app.tap('pages.replenish.confirmReplenish')
  await app.see('pages.replenish.changeStockTip')
  await app.tap('pages.replenish.fillUp')
  await app.tap('pages.replenish.confirmReplenish')
  await app.see('是否要确认补货')
  await app.tap('common.confirm')
  await app.see('pages.replenish.replenishSuccess')
  expect(app.sent(stock)).toMatchObject({ machine_id: '7', capacity: '10', channel_id: '71' })
  await app.at('pages/index/index')
})

it('the stock keeps within the capacity', async () => {
  const app = await open({ channel_stock: 9 })
  await app.fill('pages.goods.stock', '12')
  await app.press('Enter')
  expect(app.value('pages.goods.stock')).toBe('10')
  await app.fill('pages.goods.stock', '0')
  await app.tap('pages.replenish.confirmReplenish')
  await app.see('pages.replenish.changeStockTip1')
})

it('an ice-cream lane has no stock to set and is restocked when it lacks something', async () => {
  const app = await open({ channel_device_type: 3, channel_state: 5 }, accept)
  await app.see('pages.machine.materialEmpty')
  expect(app.shows('pages.goods.capacity')).toBe(false)
  await app.tap('pages.replenish.confirmReplenish')
  await app.tap('common.confirm')
  expect(app.sent(stock)).toMatchObject({ capacity: '0' })
})

it.each([
  { reply: () => ({ state: 0, msg: '未分配补货员' }), says: '未分配补货员' },
  { reply: () => ({ state: 0, msg: 'SQL error' }), says: 'tips.operateError' },
  { reply: () => Promise.reject(new TypeError('lost')), says: 'own.request.unknown' },
])('without a success the page stays and says "$says"', async ({ reply, says }) => {
  const app = await open({}, { replies: { [stock]: reply } })
  await app.tap('pages.replenish.fillUp')
  await app.tap('pages.replenish.confirmReplenish')
  await app.tap('common.confirm')
  await app.see(says)
  await app.at('managementItem_2/replenish/replenishOperate')
})

it('an address without a lane shows that there is nothing', async () => {
  const app = await openApp('managementItem_2/replenish/replenishOperate')
  await app.see('tips.noData')
})
