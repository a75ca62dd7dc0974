import { describe, expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { liftFingers, openApp, swipe, withRights, type Setup } from '@kit'
import { allMachineDev } from '@/deployment/devices'
import { nav } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import { drinks, type Drink } from '../../../../stand-in/records/drinks'
import { aLane, type Lane } from '../../../../stand-in/records/lanes'
import { aMachine } from '../../../../stand-in/records/machines'

const { milkTeaII, coffeeI, coffeeV, coffeeVI } = allMachineDev
const lanesPath = '/nomall/channel/index'
const change = '/nomall/Goods/collocation_del'
const sort = '/nomall/goods/collocation_sort'

const aDrink = (collocation_id: number, collocation_title: string, more: Partial<Drink> = {}) =>
  drinks.make({ collocation_id, collocation_title, price: 12, ...more })
const lane = (channel_name: string, goods_title: string) =>
  aLane({
    channel_id: 7000 + Number(channel_name),
    channel_name,
    channel_name_show: channel_name,
    goods_title,
    goods_id: 9,
  })
/** Without a base lane, a milk-tea machine doesn't show its drinks. */
const base = lane('12', 'Black tea')
const menu = [
  aDrink(7001, 'Pearl tea', { discount_price: 10, member_price: 9 }),
  aDrink(7002, 'Cocoa', { state: 0 }),
  aDrink(7003, 'Green tea'),
]

function addressOf(model = milkTeaII, latte?: string): PagePath {
  const [family, page] = model === milkTeaII ? ([5, 'mikeTeaChannel'] as const) : ([8, 'coffeeChannel'] as const)
  const query = { machine_code: 'A7', machine_id: '7', machine_type: String(family), machine_dev: String(model) }
  return `/managementItem_5/machineChannel/${page}?${new URLSearchParams({ ...query, ...(latte && { latte }) })}`
}
const open = (
  {
    own = menu,
    lanes = [base],
    model = milkTeaII,
    latte,
  }: { own?: Drink[]; lanes?: Lane[]; model?: number; latte?: string } = {},
  setup: Setup = {},
) =>
  openApp(addressOf(model, latte), {
    machines: [
      aMachine({
        machine_id: 7,
        machine_code: 'A7',
        machine_has_type: model === milkTeaII ? 5 : 8,
        machine_has_dev: model,
      }),
    ],
    lanes: { 7: lanes },
    drinks: { 7: own },
    ...setup,
  })
async function openDrinks(...given: Parameters<typeof open>) {
  const app = await open(...given)
  await app.tap('operate.recipeList')
  return app
}
const titles = (app: Awaited<ReturnType<typeof open>>) => app.rows(/Pearl tea|Green tea|Cocoa|Tea \d+/)

describe('the drinks tab of a milk-tea machine', () => {
  const waitForLanes = async () => {
    const app = await open()
    const late = app.hold(lanesPath)
    await app.relaunch(addressOf())
    await app.tap('operate.recipeList')
    return { app, late }
  }
  const lanesReply = { state: 1, data: { list: [{ channel_id: 1, new_channel_name: '12', channel_goods_id: 0 }] } }
  it('opens once the lanes have loaded, even if the base lane has no goods', async () => {
    const { app, late } = await waitForLanes()
    late.reply(lanesReply)
    await app.see('Pearl tea 零售价 12.00 折扣价 10.00 会员价 9.00 状态 正常')
  })
  it('stays closed if the lanes fail to load, until the user taps it again', async () => {
    const { app, late } = await waitForLanes()
    late.lose()
    await app.see('tips.loadFail')
    await app.tap('own.list.retry')
    await app.see('Black tea')
    expect(app.shows('Pearl tea')).toBe(false)
    await app.tap('operate.recipeList')
    await app.see('Pearl tea')
  })
  it('stays closed if the user opens a lane while the lanes reload', async () => {
    const app = await open()
    await app.tap('Black tea')
    await app.at('managementItem_5/channelDetail/channelDetail')
    const late = app.hold(lanesPath)
    await app.back()
    await app.tap('operate.recipeList')
    await app.tap('Black tea')
    await app.at('managementItem_5/channelDetail/channelDetail')
    late.reply(lanesReply)
    await app.back()
    await app.see('Black tea')
    expect(app.shows('Pearl tea')).toBe(false)
  })
  it('stays closed if the machine has no base lane', async () => {
    const app = await open({ lanes: [lane('01', 'Cups')] })
    await app.tap('operate.recipeList')
    await app.see('pages.machine.unbindBaseMaterial')
    await app.tap('common.confirm')
    await app.see('Cups')
  })
})

describe('one drink', () => {
  it('can be enabled if it is disabled', async () => {
    const app = await openDrinks()
    await app.tap('Cocoa')
    await app.tap('pages.machine.enable')
    await app.see('tips.operateSuccess')
    expect(app.sent(change)).toMatchObject({ collocation_id: '7002', state: '1' })
    await app.miss('common.disable')
  })
  it('is deleted after a confirmation', async () => {
    const app = await openDrinks()
    await app.tap('Cocoa')
    await app.tap('common.delete')
    await app.tap('common.confirm')
    await app.miss('Cocoa')
  })
  it('stays in the list if the server refuses to disable it', async () => {
    const app = await openDrinks({}, { replies: { [change]: () => ({ state: 0 }) } })
    await app.tap('Pearl tea')
    await app.tap('common.disable')
    await app.see('tips.operateError')
    expect(titles(app)).toHaveLength(3)
  })
  it("opens in the drink editor for its machine's family", async () => {
    const app = await openDrinks({ model: coffeeVI })
    await app.tap('Pearl tea')
    await app.tap('pages.machine.editCollocation')
    await app.at('managementItem_5/channelDetail/coffeeDetail')
    const machine = { machine_code: 'A7', machine_id: '7', machine_type: '8', machine_dev: String(coffeeVI) }
    expect(app.query()).toEqual({ ...machine, collocate_id: '7001' })
  })
})

it('lets a user without the right to change drinks only open them', async () => {
  const app = await openDrinks({ model: coffeeV, own: [menu[0]!] }, withRights(10) as Setup)
  await app.tap('Pearl tea')
  await app.see('pages.machine.editCollocation')
  expect(['own.disable', 'common.delete', 'common.sort', 'common.batchOperation'].filter(app.canTap)).toEqual([])
  await app.tap('common.cancel')
  await app.tap('pages.machine.latteArt')
  await app.see('印花图片18')
  expect(app.shows('common.save')).toBe(false)
})

it('changes several drinks together, and requires a selection', async () => {
  const app = await openDrinks({ own: menu.map(drink => ({ ...drink, state: 1 })) })
  await app.tap('common.batchOperation')
  await app.see('common.selectAll')
  await app.tap('common.disable')
  await app.see('pages.recipe.recipeTip')
  await app.tap('common.selectAll')
  await app.tap('Cocoa')
  await app.tap('common.disable')
  await app.see('tips.operateSuccess')
  expect(app.requests(change).map(({ fields }) => [fields.collocation_id, fields.state])).toEqual([['7001,7003', '0']])
})

it("selects all drinks, even those that don't show yet, and keeps a selection made during the save", async () => {
  const app = await openDrinks({ own: Array.from({ length: 17 }, (_, n) => aDrink(7001 + n, `Tea ${n + 1}.`)) })
  await app.tap('common.batchOperation')
  await app.tap('common.selectAll')
  await app.see('选定 17')
  await app.tap('Tea 2.')
  const late = app.hold(change)
  await app.tap('own.disable')
  await app.tap('Tea 2.')
  late.reply()
  await app.see('选定 1')
  expect(app.sent(change)!.collocation_id!.split(',')).toHaveLength(16)
  expect(app.isMarked('Tea 2.')).toBe(true)
})

it('keeps the selection after a pull to refresh, even of drinks that no longer show', async () => {
  const own = Array.from({ length: 20 }, (_, n) => aDrink(7001 + n, `Tea ${n + 1}.`))
  const app = await openDrinks({ own })
  await app.tap('common.batchOperation')
  await app.see('common.selectAll')
  await app.tap('Tea 2.')
  await app.scrollTo('Tea 20.')
  await app.tap('Tea 20.')
  app.list().scrollTo({ top: 0 })
  await app.drag()
  await app.miss('Tea 20.')
  await app.tap('own.disable')
  await app.see('tips.operateSuccess')
  expect(app.sent(change)).toMatchObject({ collocation_id: '7002,7020', state: '0' })
})

describe('sorting drinks', () => {
  const many = Array.from({ length: 20 }, (_, n) => aDrink(7001 + n, `Tea ${n + 1}`))
  async function startSorting(own = menu, setup: Setup = {}) {
    const app = await openDrinks({ own }, setup)
    await app.tap('common.sort')
    await app.see('common.save')
    return app
  }
  const places = () => [...document.querySelectorAll<HTMLElement>('.place')]
  /** The distance from one tile to another. */
  function way(from: number, to: number) {
    const [one, other] = [places()[from]!, places()[to]!]
    return { x: other.offsetLeft - one.offsetLeft, y: other.offsetTop - one.offsetTop }
  }
  /** Holds a tile until it can be dragged, and drags it. */
  async function drag(at: number, by: { x?: number; y: number }, manner: Parameters<typeof swipe>[2] = {}) {
    const tile = places()[at]!
    await swipe(() => tile, [{}], { stay: true })
    await expect.poll(() => tile.matches('.dragged')).toBe(true)
    await swipe(() => tile, [{ by }], manner)
  }

  it('moves a dragged drink, and keeps the order after a reload', async () => {
    const app = await startSorting()
    await drag(2, way(2, 0))
    await expect.poll(() => titles(app)).toEqual(['Green tea', 'Pearl tea', 'Cocoa'])
    await app.tap('common.save')
    await app.see('tips.operateSuccess')
    expect(JSON.parse(app.sent(sort)!.json!)).toEqual(
      [7003, 7001, 7002].map((collocation_id, n) => ({ collocation_id, sort: n + 1 })),
    )
    await app.tap('operate.channelList')
    await app.tap('operate.recipeList')
    await expect.poll(() => titles(app)).toEqual(['Green tea', 'Pearl tea', 'Cocoa'])
  })

  it('follows the dragging finger while another one touches the screen', async () => {
    const app = await startSorting()
    const tile = places()[2]!
    await drag(2, way(2, 1), { stay: true })
    await swipe(() => tile, [{}, { from: { x: 20 } }], { stay: true })
    await swipe(() => tile, [{}], { stay: true })
    await swipe(() => tile, [{ by: way(1, 0) }])
    await expect.poll(() => titles(app)).toEqual(['Green tea', 'Pearl tea', 'Cocoa'])
  })

  it('works with a mouse, and reacts to the next tap', async () => {
    const app = await startSorting()
    await userEvent.dragAndDrop(places()[0]!, places()[2]!)
    await expect.poll(() => titles(app)).toEqual(['Cocoa', 'Green tea', 'Pearl tea'])
    await app.tap('上移Green tea')
    expect(titles(app)).toEqual(['Green tea', 'Cocoa', 'Pearl tea'])
  })

  it('scrolls if the finger moves at once, and while a drink is dragged at the bottom', async () => {
    const app = await startSorting(many)
    await swipe(() => places()[4]!, [{ by: { y: -200 } }], { stop: 100 })
    await expect.poll(() => app.list().scrollTop).toBeGreaterThan(100)
    expect(titles(app)[4]).toBe('Tea 5')
    await drag(7, { y: 300 }, { stay: true })
    await expect.poll(() => titles(app).slice(15)).toEqual(['Tea 17', 'Tea 18', 'Tea 19', 'Tea 20', 'Tea 8'])
    await liftFingers()
    await app.settled()
    expect(titles(app).at(-1)).toBe('Tea 8')
  })

  describe('a drag has no effect', () => {
    const before = ['Pearl tea', 'Cocoa', 'Green tea']
    async function startDragging() {
      const app = await startSorting()
      await drag(2, way(2, 0), { stay: true })
      await expect.poll(() => titles(app)).toEqual(['Green tea', 'Pearl tea', 'Cocoa'])
      return app
    }
    it('if the phone cancels the touch', async () => {
      const app = await startDragging()
      await liftFingers(true)
      await expect.poll(() => titles(app)).toEqual(before)
    })
    it('if the drinks reload meanwhile', async () => {
      const app = await startDragging()
      void nav.open('profile/bank/bank')
      await app.at('profile/bank/bank')
      await app.back()
      await expect.poll(() => titles(app)).toEqual(before)
      await liftFingers()
      await app.settled()
      expect(titles(app)).toEqual(before)
    })
    it('if the user goes back', async () => {
      const app = await startDragging()
      await app.back()
      await expect.poll(places).toEqual([])
      await liftFingers()
      await app.relaunch(addressOf())
      await app.tap('operate.recipeList')
      expect(titles(app)).toEqual(before)
    })
  })

  it('moves drinks by buttons, and restores the order on cancel', async () => {
    const app = await startSorting()
    await app.tap('上移Cocoa')
    expect(titles(app)).toEqual(['Cocoa', 'Pearl tea', 'Green tea'])
    expect(document.activeElement).toBe(app.element('下移Cocoa')) // the first drink can't move up
    await expect.poll(() => document.querySelector('[aria-live]')!.textContent).toContain('Cocoa：第1位，共3位')
    await app.tap('下移Pearl tea')
    expect(titles(app)).toEqual(['Cocoa', 'Green tea', 'Pearl tea'])
    await app.tap('common.cancel')
    await expect.poll(() => titles(app)).toEqual(['Pearl tea', 'Cocoa', 'Green tea'])
    expect(app.requests(sort)).toEqual([])
  })

  it('keeps the new order when further drinks appear at the end', async () => {
    const app = await startSorting(many)
    await app.tap('上移Tea 2')
    expect(titles(app)).toHaveLength(15)
    await app.scrollTo('Tea 20')
    expect(titles(app)).toHaveLength(20)
    expect(titles(app).slice(0, 3)).toEqual(['Tea 2', 'Tea 1', 'Tea 3'])
    expect(titles(app).at(-1)).toBe('Tea 20')
  })

  it("saves the places of all drinks, also of those that don't show yet", async () => {
    const app = await startSorting(many)
    await app.tap('上移Tea 2')
    await app.tap('common.save')
    await app.see('tips.operateSuccess')
    expect(JSON.parse(app.sent(sort)!.json!)).toEqual(
      [7002, 7001, ...many.slice(2).map(drink => drink.collocation_id)].map((collocation_id, n) => ({
        collocation_id,
        sort: n + 1,
      })),
    )
  })

  it('keeps a refused order for another attempt', async () => {
    const replies = { [sort]: () => ({ state: 0, msg: 'The machine is busy' }) }
    const app = await startSorting(menu, { replies })
    await app.tap('上移Cocoa')
    await app.tap('common.save')
    await app.see('The machine is busy')
    expect(titles(app)).toEqual(['Cocoa', 'Pearl tea', 'Green tea'])
    await app.tap('common.cancel')
    await expect.poll(() => titles(app)).toEqual(['Pearl tea', 'Cocoa', 'Green tea'])
  })

  it('still shows the new order if the list fails to reload after the save', async () => {
    const app = await startSorting()
    await app.tap('上移Cocoa')
    const late = app.hold('/dev') // the list of drinks
    await app.tap('common.save')
    late.lose()
    await app.see('own.list.retry')
    expect(titles(app)).toEqual(['Cocoa', 'Pearl tea', 'Green tea'])
    await app.tap('own.list.retry')
    await app.see('common.sort')
    expect(titles(app)).toEqual(['Cocoa', 'Pearl tea', 'Green tea'])
  })

  it('keeps the new order for another attempt if both the save and the reload get no reply', async () => {
    const app = await startSorting()
    await app.tap('上移Cocoa')
    const saving = app.hold(sort)
    const late = app.hold('/dev') // the list of drinks
    await app.tap('common.save')
    saving.lose()
    late.lose()
    await app.see('own.list.retry')
    await new Promise(resolve => setTimeout(resolve, 300)) // sorting would end after 150 ms
    expect(titles(app)).toEqual(['Cocoa', 'Pearl tea', 'Green tea'])
    await app.tap('common.save')
    await app.see('tips.operateSuccess')
  })
})

describe('the lanes tab', () => {
  const lanes = [lane('01', 'Cups'), lane('05', 'Milk'), lane('18', 'Syrup')]
  it('lists virtual lanes separately, and tells the editor that a lane is virtual', async () => {
    const app = await open({ model: coffeeI, lanes })
    await app.see('以下是虚拟货道')
    await app.tap('Syrup')
    await app.at('managementItem_5/channelDetail/channelDetail')
    expect(app.query().fict).toBe('1')
    expect(JSON.parse(app.query().channel_goods!)).toMatchObject({
      new_channel_name: '18',
      machine_id: 7,
      machine_dev: coffeeI,
    })
  })
  it('can copy lanes to other machines, after a hint that the user can switch off', async () => {
    const app = await open({ model: coffeeI, lanes })
    await app.tap('pages.machine.pasteToOtherMachine')
    await app.tap('tips.notShowAgain')
    await app.tap('common.confirm')
    const picker = 'managementItem_2/machineList/mikeTeaMachine'
    await app.at(picker)
    expect(JSON.parse(app.query().copy_msg!)).toMatchObject({ machine_id: 7, channel_names: ['05', '18'] })
    await app.back()
    const late = app.hold(lanesPath)
    await app.tap('pages.machine.pasteToOtherMachine')
    late.lose()
    await app.see('tips.loadFail')
    app.world.lanes[7]![1]!.goods_id = 4 // a colleague's change, which must be copied
    await app.tap('pages.machine.pasteToOtherMachine')
    await app.at(picker)
    expect(JSON.parse(app.query().copy_msg!)).toMatchObject({ goods_ids: [4, 9] })
  })
})

describe('the latte art of a coffee machine', () => {
  const save = '/new_admin/machine/stamp_price_save'
  const pictures = '/new_admin/machine/stamp_pic_list'
  const machines = '/new_admin/machine/device_list'
  const picture = new File(['x'], 'heart.png', { type: 'image/png' })
  async function openArt(latte?: string, setup: Setup = {}) {
    const app = await open({ model: coffeeV, ...(latte && { latte }) }, setup)
    await app.tap('pages.machine.latteArt')
    return app
  }

  it("is saved, and later shows the saved price, not the one in the page's address", async () => {
    const app = await openArt('2', { phone: { pickPicture: () => Promise.resolve(picture) } })
    await app.fill('pages.machine.latteArtPrice', '2,5')
    await app.tap('印花图片2')
    await app.tap('pages.advertisement.selectFromAlbum')
    await app.tap('common.save')
    await app.see('tips.operateSuccess')
    const { stamp_price, stamp_pic } = app.sent(save)!
    expect([stamp_price, stamp_pic!.split(',').length]).toEqual(['2.50', 18])
    expect(app.world.machines[0]!.stamp_price).toBe(2.5)
    await app.relaunch(addressOf(coffeeV, '2'))
    await app.tap('pages.machine.latteArt')
    await app.see('印花图片1')
    expect(Number(app.value('pages.machine.latteArtPrice'))).toBe(2.5)
    expect([1, 2, 3].filter(n => app.canTap(`更换印花图片${n}`))).toEqual([2])
  })
  it("keeps a colleague's changes, and is not saved if they fail to load", async () => {
    const app = await openArt('2', { phone: { pickPicture: () => Promise.resolve(picture) } })
    await app.tap('印花图片2')
    await app.tap('pages.advertisement.selectFromAlbum')
    const [machine] = app.world.machines
    Object.assign(machine!, { stamp_price: 3, stamp_pic: '/star.png' + ','.repeat(17) })
    await app.tap('common.save')
    await app.see('tips.operateSuccess')
    expect(app.sent(save)).toMatchObject({
      stamp_price: '3.00',
      stamp_pic: expect.stringMatching(/^\/star\.png,\/[^,]+,{16}$/) as string,
    })
    app.hold(pictures).reply({ state: 0, msg: 'Busy' })
    await app.tap('common.save')
    await app.see('Busy')
    expect(app.requests(save)).toHaveLength(1)
  })
  it("keeps a colleague's price if the user has not changed it since the last save", async () => {
    const app = await openArt('2', { phone: { pickPicture: () => Promise.resolve(picture) } })
    const [machine] = app.world.machines
    async function saveAs(price: string) {
      await app.fill('pages.machine.latteArtPrice', price)
      await app.tap('common.save')
      await expect.poll(() => machine!.stamp_price).toBe(Number(price))
    }
    const former = app.value('pages.machine.latteArtPrice')!
    await saveAs('6')
    await saveAs(former)

    await saveAs('6')
    machine!.stamp_price = 7 // a colleague's change
    await app.tap('印花图片2')
    await app.tap('pages.advertisement.selectFromAlbum')
    await app.tap('common.save')
    await expect.poll(() => machine!.stamp_pic).toContain('.png')
    expect(machine!.stamp_price).toBe(7)
  })
  it('ignores a late reply to an earlier load', async () => {
    const app = await openArt('2')
    await app.tap('operate.channelList')
    const early = app.hold(machines)
    await app.tap('pages.machine.latteArt')
    await app.fill('pages.machine.latteArtPrice', '6')
    await app.tap('common.save')
    await app.see('tips.operateSuccess')
    early.reply({ state: 1, data: { list: [{ machine_id: 7, stamp_price: 2 }] } })
    await app.settled()
    expect(app.value('pages.machine.latteArtPrice')).toBe('6.00')
  })
  it('is saved neither without a price nor with a negative one', async () => {
    const app = await openArt(undefined, { replies: { [machines]: () => ({ state: 0 }) } })
    await app.tap('common.save')
    await app.see('pages.machine.latteArtPriceTip')
    await app.fill('pages.machine.latteArtPrice', '-1')
    await app.tap('common.save')
    await app.see('pages.machine.latteArtPriceTip')
    expect(app.requests(save)).toEqual([])
  })
  it.each([pictures, machines])('is not saved if %s fails to load', async path => {
    const app = await openArt('2', { replies: { [path]: () => ({}) } })
    await app.see('tips.loadFail')
    expect(app.shows('common.save')).toBe(false)
  })
  it.each([{ state: 0 }, { state: 1, data: { list: ',,' } }])(
    'can be set up on a machine that has none: %j',
    async none => {
      const app = await openArt('2', { replies: { [pictures]: () => none } })
      await app.see('印花图片18')
      await app.tap('common.save')
      expect(app.sent(save)).toMatchObject({ stamp_price: '0.00' })
    },
  )
})
