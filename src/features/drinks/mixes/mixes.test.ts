import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { imgUrl } from '@/deployment'
import { phrase, type TextKey } from '@/language'
import type { PagePath } from '@/navigation/pages'
import { notice } from '@/ui/notice'
import { drinks, type Drink } from '../../../../stand-in/records/drinks'
import { aGoods } from '../../../../stand-in/records/goods'
import { aLane, type Lane } from '../../../../stand-in/records/lanes'
import { aMachine } from '../../../../stand-in/records/machines'
import { createAgain } from '../../../../tests/createAgain'

const list = 'managementItem_5/machineChannel/collocateCargoWay'
const picker = 'managementItem_5/changeGoods/changeGoods'
const iceCream = 'managementItem_5/channelDetail/iceCreamCol'
const cottonCandy = 'managementItem_5/channelDetail/cottonCandyCol'
const saveIceCream = '/nomall/Goods/collocation_update'
const saveCandy = '/nomall/goods/cotton_collocation_create'

const fillings = ['Ice', 'Berry', 'Cocoa', 'Mango', 'Nuts', 'Oats', 'Mint', 'Cups']
const lanes = fillings.map((goods_title, n) =>
  aLane({ channel_id: 7001 + n, channel_name: String(n + 21), goods_id: n + 1, goods_title, goods_price: n + 1 }),
)
/** `family`: 3 ice cream, 14 cotton candy. `own`: the mixes that the operator has added. */
const world = (family: number, own?: Partial<Drink>[]) => ({
  machines: [aMachine({ machine_id: 7, machine_code: 'A7', machine_has_type: family })],
  lanes: { 7: lanes },
  goods: [
    aGoods({ master_id: 1, master_title: 'Cloud', master_cover: '/cloud.png', master_price: 9, master_cost_price: 2 }),
    aGoods({ master_id: 2, master_title: 'Fog', master_cover: '' }),
  ],
  ...(own && { drinks: { 7: own.map((drink, n) => drinks.make({ collocation_id: 7000 + n, ...drink })) } }),
})
const open = (
  family: number,
  { own, ...setup }: Setup & { own?: Partial<Drink>[]; lanes?: Record<number, Lane[]> } = {},
) =>
  openApp(`/${list}?machine_code=A7&machine_id=7&machine_type=${family}&machine_dev=20` as PagePath, {
    ...world(family, own),
    ...setup,
  })
type App = Awaited<ReturnType<typeof open>>
async function pick(app: App, row: string, goods: string) {
  await app.tap(row)
  await app.at(picker)
  await app.tap(goods)
  await app.tap('common.confirm')
}
const prices = { price: 9, discount_price: 8, member_price: 7 }
const shownPrices = '零售价 9.00 折扣价 8.00 会员价 7.00'
/** The list's request to the editor. `isChange`: 2 adds or edits a mix, 3 only shows it. */
const requestOf = (app: App) => JSON.parse(app.query().msg!) as Record<string, unknown>

describe('an ice-cream machine', () => {
  it('shows the mixes that it came with until the operator adds one, and again once he has deleted it', async () => {
    const app = await open(3)
    await app.see('Berry+Nuts')
    await app.tap('pages.machine.addNewFormula')
    await app.at(iceCream)
    await app.see('Berry+Nuts')
    expect(app.sent('/nomall/channel/index')).toMatchObject({ machine_id: '7', machine_dev: '20' })
    await app.tap('Cocoa')
    await app.see('Berry+Cocoa+Nuts')
    await app.tap('common.confirm')
    await app.see(phrase('tips.plaeseSelect', 'pages.goods.goodsImg'))
    await pick(app, 'pages.goods.goodsImg', 'Cloud')
    await app.miss(phrase('tips.plaeseSelect', 'pages.goods.goodsImg'))
    await app.see('Berry+Cocoa+Nuts')
    await app.tap('common.confirm')
    await app.see('pages.machine.collocationTip')
    expect(app.sent(saveIceCream)).toBeUndefined()
    await createAgain(saveIceCream)
    await app.at(list)
    expect(app.sent(saveIceCream)).toMatchObject({
      machine_id: '7',
      collocation_id: '0',
      collocation_title: 'Berry+Cocoa+Nuts',
      channel_id: '7002,7003,7005',
      channel_name: '02,03,05',
      collocation_pic: '/cloud.png',
    })
    await app.miss('Berry+Nuts')

    await app.tap('Berry+Cocoa+Nuts')
    await app.tap('common.edit')
    await app.at(iceCream)
    await app.tap('Cocoa')
    await app.tap('common.confirm')
    await app.at(list)
    await app.see('Berry+Nuts')
    expect(app.world.drinks[7]).toMatchObject([{ channel_id: '7002,7005', collocation_pic: '/cloud.png' }])

    await app.tap('Berry+Nuts')
    await app.tap('common.delete')
    await app.tap('common.confirm')
    await app.see('Berry+Oats')
    expect(app.world.drinks[7]).toEqual([])
  })

  it('keeps a saved picture if the mix is opened again before the list has reloaded', async () => {
    const old = { collocation_title: 'Old', collocation_pic: '/icon.svg', channel_id: '7002', ...prices }
    const app = await open(3, { own: [old] })
    await app.see(`Old ${shownPrices}`)
    expect(document.querySelector('.goods-tile img')).toHaveProperty('src', `${imgUrl}/icon.svg`)
    await app.tap('Old')
    await app.tap('common.edit')
    await pick(app, 'pages.goods.goodsImg', 'Cloud')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    app.hold('/dev') // the list of mixes
    await app.at(list)
    await app.tap('Old')
    await app.tap('common.edit')
    await app.tap('Nuts')
    await app.tap('common.confirm')
    await app.at(list)
    expect(app.sent(saveIceCream)).toMatchObject({ collocation_pic: '/cloud.png', channel_id: '7002,7005' })
  })

  it("keeps the user's input if the lanes fail to load before a save", async () => {
    const app = await open(3, { own: [{ collocation_title: 'Old', collocation_pic: '/old.png', channel_id: '7002' }] })
    await app.tap('Old')
    await app.tap('common.edit')
    await app.tap('Nuts')
    const lanes = app.hold('/nomall/channel/index')
    await app.tap('common.confirm')
    lanes.reply({ state: 0, msg: 'Busy' })
    await app.see('Busy')
    await app.see('Berry+Nuts')
    await app.tap('common.confirm')
    await app.at(list)
    expect(app.requests(saveIceCream)).toHaveLength(1)
  })

  it('shows the mixes that it came with, but lets nobody change them', async () => {
    const app = await open(3)
    await app.tap('Berry+Oats')
    expect(app.shows('common.delete')).toBe(false)
    await app.tap('common.detail')
    await app.at(iceCream)
    expect(requestOf(app)).toMatchObject({
      isChange: 3,
      colChannel: ['7002', '7006'],
      colImg: '/tolvoImg/collocate_2.png',
    })
    await app.see('Berry+Oats')
    expect(['Berry', 'Mango', 'Oats'].filter(app.isMarked)).toEqual(['Berry', 'Oats'])
    expect(app.openFields()).toEqual([])
    expect(app.shows('common.confirm')).toBe(false)
  })

  it('offers no lane that was never set up', async () => {
    const some = lanes.map((lane, n) => (n === 3 || n === 5 ? { ...lane, channel_id: 0, goods_title: '' } : lane))
    const app = await open(3, { own: [], lanes: { 7: some } })
    await app.tap('pages.machine.addNewFormula')
    await app.see('货道号：04')
    expect(['Cocoa', '货道号：04', '货道号：06'].map(app.canTap)).toEqual([true, false, false])
  })

  it('accepts no more than nine mixes of the operator', async () => {
    const own = Array.from({ length: 9 }, (_, n) => ({ collocation_title: `Mix ${n}` }))
    const app = await open(3, { own })
    await app.tap('pages.machine.addNewFormula')
    await app.see('pages.machine.maxAddCollocationTip')
    await app.tap('common.confirm')
    await app.tap('Mix 8')
    await app.tap('common.delete')
    await app.tap('common.confirm')
    await app.miss('Mix 8')
    await app.tap('pages.machine.addNewFormula')
    await app.at(iceCream)
    expect(requestOf(app)).toMatchObject({ isChange: 2, colId: 0, colChannel: [], colImg: '' })
  })

  it('refuses a mix without ingredients', async () => {
    const app = await open(3, {
      own: [{ collocation_title: 'Old', collocation_pic: '/old.png', channel_id: '7004,999' }],
    })
    await app.tap('Old')
    await app.tap('common.edit')
    await app.see('4.00')
    await app.tap('Mango')
    await app.see('common.none')
    await app.tap('common.confirm')
    await app.see('pages.machine.collocationTip1')
    expect(app.sent(saveIceCream)).toBeUndefined()
  })

  it.each<[string, name: string, edit: (app: App) => Promise<unknown>]>([
    ['a changed one', 'Mango', app => app.tap('Mango').then(() => app.tap('common.edit'))],
    [
      'a new one',
      'Berry+Nuts',
      async app => {
        await app.tap('pages.machine.addNewFormula')
        await pick(app, 'pages.goods.goodsImg', 'Cloud')
      },
    ],
  ])('names the saved ice cream to a user who has left its editor: %s', async (_, name, edit) => {
    const app = await open(3, {
      own: [{ collocation_title: 'Mango', collocation_pic: '/old.png', channel_id: '7004' }],
    })
    await edit(app)
    await app.see(name)
    const late = app.hold(saveIceCream)
    await app.tap('common.confirm')
    await expect.poll(() => app.requests(saveIceCream)).toHaveLength(1)
    await app.tap('own.back')
    await app.at(list)
    late.reply()
    await expect.poll(() => notice.value?.text).toContain(`${name}：`)
  })
})

describe('a cotton-candy machine', () => {
  it('adds a cotton candy of three sugars, which stays the same when it is saved again', async () => {
    const app = await open(14, { own: [] })
    await app.tap('pages.machine.addNewFormula')
    await app.at(cottonCandy)
    expect(app.sent('/nomall/channel/index')).toMatchObject({ machine_id: '7', machine_dev: '20' })
    await pick(app, 'pages.goods.changeGoods', 'Fog')
    await app.tap('common.confirm')
    await app.see('pages.goods.goodsTip') // "Fog" has no picture
    await pick(app, 'pages.goods.changeGoods', 'Cloud')
    await app.tap('pages.goods.shape1')
    await app.tap('pages.goods.shape3')
    await app.tap('common.confirm')
    const sugar = (step: TextKey, lane: string) =>
      document
        .querySelector<HTMLInputElement>(`.page:not(.under) [aria-label="${phrase(step)}"] [value="${lane}"]`)!
        .click()
    sugar('pages.goods.secondSugar', '03')
    sugar('pages.goods.borderSugar', '02')
    await app.tap('pages.goods.shape3')
    await app.tap('pages.goods.shape5') // keeps the sugars
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    await app.at(list)
    const made = { machine_id: '7', collocation_set: '5', out: '01,03,02', master_id: '1' }
    expect(app.sent(saveCandy)).toMatchObject({ ...made, id: '0' })

    await app.tap('Cloud')
    await app.tap('common.edit')
    await app.see('pages.goods.borderSugar')
    await app.tap('common.confirm')
    await app.at(list)
    expect(app.sent(saveCandy)).toMatchObject({ ...made, id: String(app.world.drinks[7]![0]!.collocation_id) })
    expect(app.world.drinks[7]).toHaveLength(1)
  })

  it('reports a lost reply, and asks before it adds the cotton candy again', async () => {
    const app = await open(14, { own: [] })
    await app.tap('pages.machine.addNewFormula')
    await pick(app, 'pages.goods.changeGoods', 'Cloud')
    await app.tap('pages.goods.shape1')
    await app.tap('pages.goods.shape3')
    await app.tap('common.confirm')
    app.loseNextReply()
    await app.tap('common.confirm')
    await app.see('own.request.unknownNew')
    expect(app.shows('own.request.notStored')).toBe(false)
    await app.tap('common.confirm')
    await app.see('own.request.makeAgain')
    expect(app.world.drinks[7]).toHaveLength(1)
  })

  it('shows which cotton candy is out of order, and why the server refuses to save it', async () => {
    const heart = { collocation_title: 'Heart', collocation_pic: '/h.png', collocation_set: 4, out: '02,01', state: 0 }
    const replies = { [saveCandy]: () => ({ state: 0, msg: 'No sugar' }) }
    const app = await open(14, { own: [{ ...heart, ...prices }], replies })
    await app.see(`Heart ${shownPrices}`)
    await app.see('common.abnormal')
    await app.tap('Heart')
    await app.tap('common.edit')
    await app.see('pages.goods.shape4')
    for (const times of [1, 2]) {
      await app.tap('common.confirm')
      await app.see('No sugar')
      expect(app.requests(saveCandy)).toHaveLength(times)
    }
  })

  it("keeps a shape that the app doesn't know", async () => {
    const own = [{ collocation_title: 'Star', collocation_pic: '/s.png', collocation_set: 9, out: '02,01' }]
    const app = await open(14, { own })
    await app.tap('Star')
    await app.tap('common.edit')
    await app.see('tips.plaeseSelect')
    await app.tap('common.confirm')
    await app.at(list)
    expect(app.sent(saveCandy)).toMatchObject({ collocation_set: '9', out: '02,01' })
  })

  it('refuses a cotton candy if no lane has sugar', async () => {
    const app = await open(14, { own: [], lanes: { 7: [] } })
    await app.tap('pages.machine.addNewFormula')
    await pick(app, 'pages.goods.changeGoods', 'Cloud')
    await app.tap('common.confirm')
    await app.see(phrase('tips.plaeseSelect', 'pages.goods.firstSugar'))
    expect(app.sent(saveCandy)).toBeUndefined()
  })
})

it.each([iceCream, cottonCandy] as const)('shows an empty page if the address %s names no machine', async address => {
  const app = await openApp(address)
  await app.see('tips.noData')
  expect(app.shows('common.confirm')).toBe(false)
})
