import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { aClerk, aMachine } from '../../../../stand-in/records/machines'
import { aLane, type Lane } from '../../../../stand-in/records/lanes'
import { accountOf, type World } from '../../../../stand-in/world'

const page = (family: number) =>
  `/managementItem_2/replenish/machineCargoWay?machine_code=A7&&machine_id=7&&machine_type=${family}&&machine_dev=1` as const
const list = '/nomall/channel/index'
const stock = '/new_admin/channel/stock'

const cola = aLane({
  channel_id: 71,
  channel_name: '01',
  channel_name_show: '11',
  goods_id: 5,
  goods_title: 'Cola',
  goods_price: 3.5,
  goods_promotion_price: 3.2,
  goods_member_price: 3,
})
const tea = aLane({
  channel_id: 72,
  channel_name: '02',
  channel_name_show: '12',
  goods_id: 6,
  goods_title: 'Tea',
  channel_capacity: 0,
  machine_is_warn: 0,
})
const empty = aLane({ channel_id: 73, channel_name: '03', channel_name_show: '13' })

const open = (lanes: Lane[] = [cola, tea], family = 1, setup: Setup & Partial<World> = {}) =>
  openApp(page(family), {
    machines: [aMachine({ machine_id: 7, machine_has_type: family })],
    clerks: [aClerk({ staff_id: 1, machine_id: '7' })],
    lanes: { 7: lanes },
    ...setup,
  })
type App = Awaited<ReturnType<typeof open>>
async function startBatch(app: App) {
  await app.tap('common.batchOperation')
  await app.see('common.cancel')
}
const seeMarked = (app: App, count: string) => app.see(`选中货道 ${count}`)

it('fills the selected lanes of a machine', async () => {
  const app = await open([cola, tea, empty])
  expect(app.sent(list)).toMatchObject({ machine_id: '7', machine_dev: '1' })
  expect(app.rows()).toEqual([
    'Cola 零售价 3.50 折扣价 3.20 会员价 3.00 库存/容量 6/8 货道号：11 正常',
    expect.stringMatching(/^Tea .* 货道号：12 缺货$/),
    expect.stringMatching(/^请选择商品 .* 货道号：13 正常$/),
  ])
  await startBatch(app)
  await app.tap('Tea')
  await app.tap('Cola')
  await seeMarked(app, '2/3')
  await app.tap('pages.replenish.oneClickReplenishment')
  await app.see('是否给选中的2个货道补货')
  expect(app.sent(stock)).toBeUndefined()
  await app.tap('common.confirm')
  await app.see('pages.replenish.replenishSuccess')
  expect(app.sent(stock)).toMatchObject({ machine_id: '7', capacity: '8,0', channel_id: '71,72' })
  await seeMarked(app, '0/3')
  await app.see('8/8')
})

it('fills lanes to the current capacity, and deselects only those that were filled', async () => {
  const app = await open()
  await startBatch(app)
  await app.tap('Cola')
  app.world.lanes[7]![0]!.channel_capacity = 3
  const late = app.hold(stock)
  await app.tap('pages.replenish.oneClickReplenishment')
  await app.tap('common.confirm')
  await app.tap('Tea')
  late.reply()
  await app.see('3/3')
  expect(app.sent(stock)).toMatchObject({ capacity: '3', channel_id: '71' })
  await seeMarked(app, '1/2')
  expect(app.isMarked('Tea')).toBe(true)
})

it.each([
  ["asked again if a lane's goods have changed", { goods_id: 9, goods_title: 'Beer' }, true],
  ['not asked again if only the stock has changed', { channel_stock: 1 }, false],
])('a question that has been open for long is %s', async (_, meanwhile, isAskedAnew) => {
  const app = await open()
  await startBatch(app)
  await app.tap('Cola')
  await app.askLongAgo('pages.replenish.oneClickReplenishment', '是否给选中的1个货道补货')
  Object.assign(app.world.lanes[7]![0]!, meanwhile)
  await app.tap('common.confirm')
  await app.see(isAskedAnew ? '内容刚刚已有变动' : 'pages.replenish.replenishSuccess')
  expect(app.requests(stock)).toHaveLength(isAskedAnew ? 0 : 1)
})

it("doesn't count selected lanes that are gone", async () => {
  const app = await open()
  await startBatch(app)
  await app.tap('common.selectAll')
  app.world.lanes[7] = [cola]
  await app.drag()
  await seeMarked(app, '1/1')
})

it('fills only lanes that have goods assigned, and names the others', async () => {
  const app = await open([cola, empty])
  await startBatch(app)
  await app.tap('common.selectAll')
  await app.tap('pages.replenish.oneClickReplenishment')
  await app.see('有1个已绑定商品，是否给它们补货？以下货道未绑定商品，将跳过：13')
  await app.tap('common.confirm')
  await app.see('pages.replenish.replenishSuccess')
  expect(app.sent(stock)).toMatchObject({ capacity: '8', channel_id: '71' })
})

it('lets a clerk restock without a right to it', async () => {
  const record = { identity: 2, staff_id: 1, account_level: 2, rule_id: [101] } // any other right
  const app = await open([cola], 1, { accounts: [accountOf('demo', '', record)] })
  expect(app.canTap('common.batchOperation')).toBe(true)
})

it('selects all lanes at once, and updates "select all" after single taps', async () => {
  const app = await open()
  await startBatch(app)
  await app.tap('common.selectAll')
  await seeMarked(app, '2/2')
  await app.tap('Tea')
  await seeMarked(app, '1/2')
  expect(app.isMarked('common.selectAll')).toBe(false)
  await app.tap('Tea')
  expect(app.isMarked('common.selectAll')).toBe(true)
  await app.tap('common.cancel')
  await app.see('common.batchOperation')
  await startBatch(app)
  await seeMarked(app, '0/2')
})

describe('the button that fills the selected lanes', () => {
  it.each([
    { what: 'an empty selection', lanes: [cola], family: 1, mark: [], says: 'pages.machine.pleaseSelectChannel' },
    { what: 'a lane without goods', lanes: [cola, empty], family: 1, mark: ['13'], says: '货道13未绑定商品' },
    {
      what: 'a milk-tea lane that lacks nothing',
      lanes: [cola],
      family: 5,
      mark: ['11'],
      says: 'pages.replenish.replenishTip',
    },
  ])('only shows a message for $what', async ({ lanes, family, mark, says }) => {
    const app = await open(lanes, family)
    await startBatch(app)
    for (const lane of mark) await app.tap(`货道号：${lane}`)
    await app.tap('pages.replenish.oneClickReplenishment')
    await app.see(says)
    expect(app.shows('是否')).toBe(false)
  })
  it('asks to confirm for a milk-tea lane that lacks something', async () => {
    const app = await open([{ ...cola, channel_state: 4 }, tea], 5)
    await startBatch(app)
    await app.tap('Cola')
    await app.tap('pages.replenish.oneClickReplenishment')
    await app.see('是否给选中的1个货道补货')
  })
  it('asks at the second try if the machine has reported a lack meanwhile', async () => {
    const app = await open([cola, tea], 5)
    await startBatch(app)
    await app.tap('Cola')
    app.world.lanes[7]![0]!.channel_state = 4
    await app.tap('pages.replenish.oneClickReplenishment')
    await app.see('pages.replenish.replenishTip')
    await app.tap('pages.replenish.oneClickReplenishment')
    await app.see('是否给选中的1个货道补货')
  })
  it('uses a report that arrives only after another try', async () => {
    const app = await open([cola, tea], 5)
    await startBatch(app)
    await app.tap('Cola')
    const late = app.hold(list)
    for (let tries = 0; tries < 2; tries++) {
      await app.tap('pages.replenish.oneClickReplenishment')
      await app.see('pages.replenish.replenishTip')
      await app.settled()
    }
    app.world.lanes[7]![0]!.channel_state = 4
    late.reply()
    await app.see('货道号：11 缺货')
    await app.tap('pages.replenish.oneClickReplenishment')
    await app.see('是否给选中的1个货道补货')
  })
  it('keeps the lanes if the server refuses to reload them after an error', async () => {
    const app = await open([cola, tea], 5)
    await startBatch(app)
    await app.tap('Cola')
    const late = app.hold(list)
    await app.tap('pages.replenish.oneClickReplenishment')
    await app.see('pages.replenish.replenishTip')
    late.reply({ state: 0 })
    await app.settled()
    await seeMarked(app, '1/2')
  })
})

describe('keeps the selection if the server', () => {
  it.each([
    { does: 'has no clerk for the machine', reply: () => ({ state: 0, msg: '未分配补货员' }), says: '未分配补货员' },
    { does: 'refuses', reply: () => ({ state: 0, msg: 'SQL error' }), says: 'tips.operateError' },
    { does: "doesn't reply", reply: () => Promise.reject(new TypeError('lost')), says: 'own.request.unknown' },
  ])('$does', async ({ reply, says }) => {
    const app = await open([cola], 1, { replies: { [stock]: reply } })
    await startBatch(app)
    await app.tap('Cola')
    await app.tap('pages.replenish.oneClickReplenishment')
    await app.tap('common.confirm')
    await app.see(says)
    await seeMarked(app, '1/1')
  })
})

it('shows the new stock if only the reply was lost', async () => {
  const app = await open([{ ...cola, channel_stock: 3 }])
  await startBatch(app)
  await app.tap('Cola')
  const { lose } = app.hold(stock)
  await app.tap('pages.replenish.oneClickReplenishment')
  await app.tap('common.confirm')
  app.world.lanes[7]![0]!.channel_stock = 8
  lose()
  await app.see('8/8')
})

it('opens only lanes with goods, and reloads the list on return', async () => {
  const app = await open([cola, empty])
  await app.tap('pages.goods.goodsTip')
  await app.see('pages.machine.channelUnBindGoods')
  await app.tap('common.confirm')
  await app.tap('Cola')
  await app.at('managementItem_2/replenish/replenishOperate')
  expect(JSON.parse(app.query().channel_goods as string)).toMatchObject([
    { channel_id: 71, machine_id: 7, machine_dev: 1 },
  ])
  const before = app.requests(list).length
  await app.back()
  expect(app.requests(list)).toHaveLength(before + 1)
})

it.each([
  { when: 'there are none', setup: {}, says: 'tips.noData' },
  {
    when: 'no reply comes',
    setup: { replies: { [list]: () => Promise.reject(new TypeError('lost')) } },
    says: 'tips.loadFail',
  },
])('shows $says instead of the lanes if $when', async ({ setup, says }) => {
  const app = await open([], 1, setup)
  await app.see(says)
  await app.miss('own.loading')
})
