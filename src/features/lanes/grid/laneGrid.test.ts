import { describe, expect, it, onTestFinished } from 'vitest'
import { openApp, type Setup } from '@kit'
import { laneName } from '@/shared/lanes/laneTile'
import { tapLimits } from '@/ui/overlay/lastTap'
import { aLane, type Lane } from '../../../../stand-in/records/lanes'
import { aMachine } from '../../../../stand-in/records/machines'

const grid = 'managementItem_5/machineChannel/machineChannel'
const editor = 'managementItem_5/channelDetail/channelDetail'
const list = '/new_admin/channel/list'

const goods = (channel_id: number, channel_name: string, goods_title: string, more: Partial<Lane> = {}) =>
  aLane({ channel_id, channel_name, channel_name_show: channel_name, goods_id: channel_id, goods_title, ...more })
const cola = goods(71, '01', 'Cola', { goods_master_id: 5, channel_capacity: 8 })
const tea = goods(72, '02', 'Tea', {
  channel_name: '12',
  goods_id: 82,
  goods_master_id: 6,
  channel_capacity: 6,
  channel_style: 2,
  goods_price: 5,
  goods_promotion_price: 4,
  goods_member_price: 3,
  goods_cost_price: 2,
})
const empty = aLane({ channel_id: 73, channel_name: '03', channel_name_show: '03' })

const open = (
  lanes: Lane[],
  {
    family = 1,
    model = 0,
    page = grid,
    ...setup
  }: Setup & Partial<Record<'family' | 'model', number>> & { page?: string } = {},
) =>
  openApp(`/${page}?machine_code=A7&machine_id=7&machine_type=${family}&machine_dev=${model}` as never, {
    machines: [aMachine({ machine_id: 7, machine_has_type: family })],
    lanes: { 7: lanes },
    ...setup,
  })
type App = Awaited<ReturnType<typeof open>>
async function startBatch(app: App) {
  await app.tap('common.batchOperation')
  await app.see('common.batchSet')
}

it('opens a lane in its editor, and reloads the list on return', async () => {
  const app = await open([tea, cola])
  expect(app.sent(list)).toMatchObject({ machine_id: '7', machine_dev: '0' })
  await app.tap('Tea')
  await app.at(editor)
  expect(JSON.parse(app.query().channel_goods!)).toMatchObject({
    channel_id: 72,
    new_channel_name: '02',
    channel_goods_id: 82,
    machine_id: 7,
    machine_dev: 0,
    channel_device_type: 1,
    channel_goods_title: 'Tea',
    channel_goods_price: '5.00',
    channel_goods_promotion_price: '4.00',
    channel_goods_member_price: '3.00',
    channel_goods_cost_price: '2.00',
  })
  const before = app.requests(list).length
  app.world.lanes[7]![0]!.goods_title = 'Green tea'
  await app.back()
  await app.see('Green tea')
  expect(app.requests(list)).toHaveLength(before + 1)
})

it('opens the next lane at the first tap after a new lane was set up', async () => {
  const names = Array.from({ length: 60 }, (_, at) => String(at + 1).padStart(2, '0'))
  // All new lanes have the id 0.
  const app = await open(names.map(name => aLane({ channel_id: 0, channel_name: name, channel_name_show: name })))
  const place = () => app.element(laneName('32'))!.getBoundingClientRect().top
  await app.see(laneName('32'))
  app.element(laneName('32'))!.scrollIntoView({ block: 'center' })
  const before = place()
  await app.tap(laneName('31'))
  await app.at(editor)
  Object.assign(app.world.lanes[7]![30]!, { channel_id: 731, goods_id: 5, goods_title: 'Cola' })
  tapLimits.unseen = 60_000 // ms for which a lane that has just moved ignores taps
  onTestFinished(() => void (tapLimits.unseen = NaN))
  await app.back()
  await app.see('Cola')
  expect(place()).toBeCloseTo(before, 0)
  await app.tap(laneName('32'))
  await app.at(editor)
})

it('opens several lanes together, in the order of the grid', async () => {
  const app = await open([tea, empty, cola])
  await startBatch(app)
  await app.tap('common.batchSet')
  await app.see('pages.machine.pleaseSelectChannel')
  await app.tap('pages.market.selectGoods')
  await app.tap('Tea')
  await app.see('选中货道(2/3)')
  await app.tap('common.selectAll')
  await app.see('选中货道(3/3)')
  await app.tap('Cola')
  await app.tap('common.batchSet')
  await app.at(editor)
  expect(JSON.parse(app.query().batch!)).toEqual({
    machineId: 7,
    machineType: 1,
    machineDev: 0,
    channelNum: ['02', '03'],
    hChannelNum: ['12', '03'],
    channelIds: [72, 73],
    goodsIds: [6, -1],
    channelGoodsIds: [82, 0],
    channelStyles: [2, 1],
    moreCapacity: [6, 8],
  })
  await app.back()
  await app.see('common.batchOperation')
})

it('keeps the selection after a reload, except for lanes that the machine no longer has', async () => {
  const app = await open([cola, tea])
  await startBatch(app)
  const { reply } = app.hold(list)
  await app.drag()
  await expect.poll(() => app.requests(list)).toHaveLength(2)
  await app.tap('Tea')
  await app.tap('Cola')
  reply({ state: 1, data: { list: [tea] } })
  await app.miss('Cola')
  await app.see('选中货道(1/1)')
})

it("opens the machine's drinks even if its lanes fail to load", async () => {
  const app = await open([], { family: 3, model: 15, replies: { [list]: () => ({ state: 2 }) } })
  await app.see('tips.loadFail')
  await app.tap('pages.machine.collocate')
  await app.at('managementItem_5/machineChannel/collocateCargoWay')
})

it('shows sauces separately, and excludes them from batch setting', async () => {
  const app = await open([goods(71, '121', 'Ketchup'), goods(72, '01', 'Fries')], { family: 15 })
  await app.see('pages.machine.sauceChannel')
  await startBatch(app)
  await app.tap('common.selectAll')
  await app.see('选中货道(1/1)')
  expect(app.canTap('Ketchup')).toBe(false)
})

it('shows whether a locker is in use, if that is known', async () => {
  const use = '/nomall/network/getOrdersMachine'
  const replies: Record<string, () => object> = { [use]: () => ({ state: 1, data: [{ channel_id: '73', use: 1 }] }) }
  const app = await open([cola, { ...empty, channel_self: 1 }], { replies })
  await app.see('pages.machine.used')
  expect(app.sent(use)).toMatchObject({ machine_id: '7', channel_id: '73' })
  replies[use] = () => ({ state: 0 })
  await app.tap('Cola')
  await app.back()
  await app.miss('pages.machine.used')
})

describe('offers batch setting, mixing drinks or neither for the lanes of', () => {
  it.each([
    ['a vending machine', 1, 0, 'common.batchOperation'],
    ['an ice-cream machine', 3, 15, 'pages.machine.collocate'],
    ['the ice-cream machine III', 3, 1634, undefined],
    ['a juice machine', 4, 10, undefined],
    ['a cotton-candy machine', 14, 0, 'pages.machine.collocate'],
    ['a machine for french fries and soda', 18, 0, 'common.batchOperation'],
  ] as const)('%s', async (_, family, model, button) => {
    const app = await open([cola], { family, model })
    await app.see('Cola')
    expect(['common.batchOperation', 'pages.machine.collocate'].filter(app.shows)).toEqual(button ? [button] : [])
  })
})

it("sums up a machine's stock by goods, in tiles that can't be tapped", async () => {
  const more = goods(74, '04', 'Tea', { channel_stock: 3, goods_price: 7 })
  const lanes = [goods(75, '121', 'Ketchup'), cola, { ...tea, channel_stock: 5, goods_price: 6 }, more]
  const app = await open(lanes, { family: 15, page: `${grid}Stock` })
  await app.see('库存 8')
  await app.see('7.00') // the price of `more`, which is listed before `tea`
  await app.see('pages.machine.sauceChannel')
  const titles = app.rows(/Cola|Tea|Ketchup/)
  expect([titles, titles.filter(app.canTap)]).toEqual([['Cola', 'Tea', 'Ketchup'], []])
})
