import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import type { PlanLane } from '@/api/recipes'
import { allMachineDev } from '@/deployment/devices'
import type { PagePath } from '@/navigation/pages'
import { aGoods } from '../../../../stand-in/records/goods'
import { amountsOf, type HandedLane } from './planLane'

const { milkTeaI, milkTeaIV, coffeeV, coffeeVI, coffeeX } = allMachineDev
const plan = 'managementItem_20/myRecipe/myChannel'
const save = '/nomall/collocation/update_plan_channel'

const aLane = (channel_name: string, col_dev: number, more: Partial<HandedLane> = {}): HandedLane => ({
  channel_name,
  goods_id: 4,
  goods_title: 'Milk',
  goods_cover: 'milk.png',
  size: 10,
  recipe_id: 27,
  col_dev,
  col_type: allMachineDev.milkTeaMachine.includes(col_dev) ? 5 : 8,
  ...more,
})
const oatDrink = aGoods({ master_id: 9, master_title: 'Oat drink', master_cover: 'oat.png' })
const waters = ['water1_size', 'water2_size', 'water3_size']

it.each([
  ['milk tea I', milkTeaI, '03', []],
  ['milk tea I', milkTeaI, '05', ['size']],
  ['milk tea IV', milkTeaIV, '03', ['size']],
  ['coffee V', coffeeV, '03', ['size', ...waters]],
  ['coffee VI', coffeeVI, '04', waters],
  ['coffee VI', coffeeVI, '08', ['size', 'water_size']],
  ['coffee X', coffeeX, '08', ['size']],
])('%s (%i): lane %s has the amounts %j', (_, model, lane, fields) => {
  expect(amountsOf(aLane(lane, model)).map(({ field }) => field)).toEqual(fields)
})

const open = (
  page: 'channelDetail/channelDetail' | 'cloudChannelDetail/cloudChannelDetail',
  query: object,
  setup?: Setup,
) =>
  openApp(
    `/managementItem_20/${page}?${new URLSearchParams(
      Object.entries(query).map(([name, value]) => [name, JSON.stringify(value)]),
    ).toString()}` as PagePath,
    { goods: [oatDrink], ...setup },
  )
const editor = 'channelDetail/channelDetail'
type App = Awaited<ReturnType<typeof open>>
const sent = (app: App) => JSON.parse(app.sent(save)!.channel!) as Partial<PlanLane>[]
const chooseGoods = async (app: App) => {
  await app.tap('pages.goods.changeGoods')
  await app.tap('Oat drink')
  await app.tap('common.confirm')
  await app.see('Oat drink')
}

describe('one lane', () => {
  it('saves new goods and amounts', async () => {
    const app = await openApp(`/${plan}?recipe_id=27&col_dev=475&col_type=5`, { goods: [oatDrink] })
    await app.tap('货道号：06')
    await chooseGoods(app)
    await app.fill('体积/1单位', '12,5')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(save)).toMatchObject({ co_id: '27' })
    expect(Object.entries(sent(app)[0]!)).toEqual([
      ['channel_name', '06'],
      ['goods_cover', 'oat.png'],
      ['goods_title', 'Oat drink'],
      ['size', '12.50'],
      ...['water_size', 'water1_size', 'water2_size', 'water3_size'].map(water => [water, '0.00']),
      ['goods_id', 9],
    ])
    await app.at(plan)
    await app.tap('Oat drink')
    await app.see('货道详情')
    expect(app.value('体积/1单位')).toBe('12.50')
  })
  it('keeps the saved values if it is opened again before the plan has reloaded', async () => {
    const app = await openApp(`/${plan}?recipe_id=27&col_dev=475&col_type=5`, { goods: [oatDrink] })
    await app.tap('货道号：06')
    await chooseGoods(app)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    app.hold('/nomall/collocation/yun_tea')
    await app.at(plan)
    await app.tap('货道号：06')
    await app.fill('体积/1单位', '7')
    await app.tap('common.confirm')
    await app.at(plan)
    expect(sent(app)).toMatchObject([{ goods_title: 'Oat drink', size: '7.00' }])
  })
  it.each([
    ['', '0.00'],
    ['-3', '10.00'],
  ])('saves an empty amount as 0, and the old amount instead of a negative one: "%s"', async (typed, size) => {
    const app = await open(editor, { channel: aLane('06', milkTeaI) })
    await app.fill('体积/1单位', typed)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(sent(app)).toMatchObject([{ size }])
  })
  it("stays open with the user's input after a refusal", async () => {
    const app = await open(editor, { channel: aLane('03', coffeeV) }, { replies: { [save]: () => ({ state: 0 }) } })
    await app.fill('热水/1单位', '7')
    await app.fill('冷水/1单位', '8')
    await app.tap('common.confirm')
    await app.see('tips.operateError')
    await app.tap('common.confirm')
    await expect.poll(() => app.requests(save)).toHaveLength(2)
    expect(sent(app)).toMatchObject([{ size: '10.00', water2_size: '7.00', water3_size: '8.00' }])
  })
})

describe('several lanes', () => {
  const channels = [aLane('09', coffeeV, { recipe_id: 2, water_size: 5 }), aLane('07', coffeeV)]
  const own = { goods_title: 'Milk', goods_cover: 'milk.png', goods_id: 4 }
  /** The second lane, after a colleague has changed it. */
  const changed = { ...channels[1], size: '8.00', goods_title: 'Soy' }
  const setup = { planContents: { 2: { lanes: [channels[0], changed], drinks: [] } } } as Setup

  it('get the same goods, and keep their volumes', async () => {
    const app = await open(editor, { type: 1, channels }, setup)
    await app.see('09, 07')
    await app.tap('common.confirm')
    await app.see('pages.goods.goodsTip')
    expect(app.requests(save)).toEqual([])
    await chooseGoods(app)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    const goods = { goods_title: 'Oat drink', goods_cover: 'oat.png', goods_id: 9 }
    expect(app.sent(save)).toMatchObject({ co_id: '2' })
    expect(sent(app)).toEqual([
      { channel_name: '09', size: '10.00', ...goods },
      { channel_name: '07', size: '8.00', ...goods },
    ])
  })
  it('get the same volume, and keep their goods', async () => {
    const app = await open(editor, { type: 2, channels }, setup)
    expect(app.shows('pages.goods.changeGoods')).toBe(false)
    Object.assign(app.world.planContents[2]!.lanes[1]!, { goods_title: 'Rice' }) // while the page is open
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(sent(app)).toEqual([
      { channel_name: '09', size: 20, ...own },
      { channel_name: '07', size: 20, ...own, goods_title: 'Rice' },
    ])
  })
  it.each([1, 2])('are not saved if none is selected: type %i', async type => {
    const app = await open(editor, { type, channels: [] })
    await app.tap('common.confirm')
    await app.see('pages.machine.pleaseSelectChannel')
    expect(app.requests(save)).toEqual([])
  })
})

it("shows the platform's lanes read-only", async () => {
  const channel = aLane('08', coffeeVI, { water_size: '2.50' })
  const app = await open('cloudChannelDetail/cloudChannelDetail', { channel })
  for (const text of ['08', 'Milk', '10 ml/1秒', '2.50 ml/1秒']) await app.see(text)
  expect(app.shows('common.confirm')).toBe(false)
})
