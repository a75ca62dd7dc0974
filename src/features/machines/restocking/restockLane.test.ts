import { expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { nav } from '@/navigation/pageStack'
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
  channel_goods_promotion_price: '3.20',
  channel_goods_member_price: '3.00',
}
const page = 'managementItem_2/replenish/replenishOperate'
const list = '/nomall/channel/index'
const addressOf = (handed: object[]) =>
  `/${page}?channel_goods=${encodeURIComponent(JSON.stringify(handed))}` as PagePath
const open = (changes: Partial<typeof lane> = {}, replies: Setup['replies'] = {}) => {
  const handed = [{ ...lane, ...changes }]
  return openApp(addressOf(handed), {
    replies: { [list]: () => ({ state: 1, data: { list: handed } }), ...replies },
  })
}
const accept = { [stock]: () => ({ state: 1 }) }

it('fills up a vending lane', async () => {
  const app = await open({}, accept)
  await app.see('Cola 100% & more 零售价： 3.50 折扣价： 3.20 会员价： 3.00 货道号： 01')
  await app.see('正常')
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

it('asks whether to fill up the lane if the user has typed less than its capacity', async () => {
  const app = await open({}, accept)
  await app.fill('pages.goods.stock', '5')
  await app.tap('pages.replenish.confirmReplenish')
  await app.see('是否要补满')
  await app.tap('common.confirm')
  expect(app.sent(stock)).toMatchObject({ capacity: '10' })
})

it('shows the lane read-only without the right to restock', async () => {
  const app = await openApp(addressOf([lane]), {
    ...withRights(101), // any other right
    replies: { [list]: () => ({ state: 1, data: { list: [lane] } }) },
  })
  await app.see('Cola 100% & more')
  expect(app.value('pages.goods.stock')).toBe('3')
  expect(app.element('pages.goods.stock')!.closest('.form-row')!.querySelector(':enabled')).toBeNull()
})

it('restocks a lane that is still loading', async () => {
  const app = await open({}, accept)
  const late = app.hold(list)
  await app.relaunch(addressOf([lane]))
  await app.tap('pages.replenish.fillUp')
  await app.tap('pages.replenish.confirmReplenish')
  await app.see('是否要确认补货')
  late.reply({ state: 1, data: { list: [{ ...lane, channel_capacity: 4 }] } }) // stale, since the save has reloaded the lane
  await app.tap('common.confirm')
  await app.see('pages.replenish.replenishSuccess')
  expect(app.sent(stock)).toMatchObject({ capacity: '10' })
})

it.each([
  ['tips.loadFail', { state: 0, msg: '' }],
  ['own.request.gone', { state: 1, data: { list: [] } }],
])('offers no restocking if the lane fails to load or is gone: "%s"', async (says, reply) => {
  const app = await open({}, { [list]: () => reply })
  await app.see(says)
  expect(app.shows('pages.replenish.confirmReplenish')).toBe(false)
})

it('limits the stock to the capacity, and refuses 0', async () => {
  const app = await open({ channel_stock: 9 })
  await app.fill('pages.goods.stock', '12')
  await app.press('Enter')
  expect(app.value('pages.goods.stock')).toBe('10')
  await app.fill('pages.goods.stock', '0')
  await app.tap('pages.replenish.confirmReplenish')
  await app.see('pages.replenish.changeStockTip1')
})

it.each([
  ['an ice-cream lane, whose goods the machine never counts,', 3, '0'],
  ['a milk-tea lane', 5, '10'],
])('restocks %s if it lacks something, and shows no stock for it', async (_, channel_device_type, capacity) => {
  const app = await open({ channel_device_type, channel_state: 5 }, accept)
  await app.see('pages.machine.materialEmpty')
  expect(app.shows('pages.goods.capacity')).toBe(false)
  await app.tap('pages.replenish.confirmReplenish')
  await app.tap('common.confirm')
  expect(app.sent(stock)).toMatchObject({ capacity })
})

it.each([
  { reply: () => ({ state: 0, msg: '未分配补货员' }), says: '未分配补货员' },
  { reply: () => ({ state: 0, msg: 'SQL error' }), says: 'tips.operateError' },
  { reply: () => Promise.reject(new TypeError('lost')), says: 'own.request.wasLost' }, // the reloaded lane is unchanged
])('stays open after a failure, and shows "$says"', async ({ reply, says }) => {
  const app = await open({}, { [stock]: reply })
  await app.tap('pages.replenish.fillUp')
  await app.tap('pages.replenish.confirmReplenish')
  await app.tap('common.confirm')
  await app.see(says)
  await app.at(page)
})

it('finds out after a lost reply that the lane was filled, whatever the user has typed', async () => {
  let channel_stock = 3
  const app = await open(
    {},
    {
      [list]: () => ({ state: 1, data: { list: [{ ...lane, channel_stock }] } }),
      [stock]() {
        channel_stock = 9 // a customer has bought one since
        return Promise.reject(new TypeError('lost'))
      },
    },
  )
  await app.fill('pages.goods.stock', '7')
  await app.tap('pages.replenish.confirmReplenish')
  await app.tap('common.confirm')
  await app.see('own.request.stored')
  expect(app.value('pages.goods.stock')).toBe('9')
})

it('needs no input to fill a coffee lane, and shows the old stock if the request was lost', async () => {
  const coffee = { channel_device_type: 8, channel_name: '05' }
  const app = await open(coffee, { [stock]: () => Promise.reject(new TypeError('lost')) })
  await app.tap('pages.replenish.confirmReplenish')
  await app.see('是否要补满')
  await app.tap('common.confirm')
  await app.see('own.request.wasLost')
  expect(app.value('pages.goods.stock')).toBe('3')
})

it('fills a lane to its current capacity', async () => {
  let channel_capacity = 11
  const app = await open(
    {},
    { ...accept, [list]: () => ({ state: 1, data: { list: [{ ...lane, channel_capacity }] } }) },
  )
  await app.tap('pages.replenish.fillUp')
  channel_capacity = 12
  await app.tap('pages.replenish.confirmReplenish')
  await app.tap('common.confirm')
  await app.see('pages.replenish.replenishSuccess')
  expect(app.sent(stock)).toMatchObject({ capacity: '12' })
})

it.each([
  ["asked again if the lane's capacity has changed", { channel_capacity: 4 }, true],
  ['not asked again if only the stock has changed', { channel_stock: 2 }, false],
])('a question that has been open for long is %s', async (_, meanwhile, isAskedAnew) => {
  let now = lane
  const app = await open({}, { ...accept, [list]: () => ({ state: 1, data: { list: [now] } }) })
  await app.tap('pages.replenish.fillUp')
  await app.askLongAgo('pages.replenish.confirmReplenish', '是否要确认补货')
  now = { ...lane, ...meanwhile }
  await app.tap('common.confirm')
  await app.see(isAskedAnew ? '内容刚刚已有变动' : 'pages.replenish.replenishSuccess')
  expect(app.requests(stock)).toHaveLength(isAskedAnew ? 0 : 1)
})

it('lets the user restock at the second try if the machine has reported a lack meanwhile', async () => {
  let now = { ...lane, channel_device_type: 5 }
  const app = await open(now, { ...accept, [list]: () => ({ state: 1, data: { list: [now] } }) })
  now = { ...now, channel_state: 4 }
  await app.tap('pages.replenish.confirmReplenish')
  await app.see('pages.replenish.replenishTip')
  await app.tap('pages.replenish.confirmReplenish')
  await app.see('是否要确认补货')
})

it('restocks a lane only once if the user opens it again during the save', async () => {
  const app = await open({}, accept)
  const fillUp = async () => {
    await app.tap('pages.replenish.fillUp')
    await app.tap('pages.replenish.confirmReplenish')
    if (app.shows('是否')) await app.tap('common.confirm')
  }
  await app.comeBackDuring(stock, fillUp, () => {
    void nav.open(page, { channel_goods: [{ ...lane, channel_stock: 2 }] })
    return app.at(page)
  })
  await fillUp()
  expect(app.requests(stock)).toHaveLength(1)
})

it('shows an empty page if the address has no lane', async () => {
  const app = await openApp(page)
  await app.see('tips.noData')
})
