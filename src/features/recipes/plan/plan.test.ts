import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { imgUrl } from '@/deployment'
import { allMachineDev } from '@/deployment/devices'
import { plans } from '../../../../stand-in/records/drinks'

const { milkTeaIII, milkTeaVI, coffeeI, coffeeV } = allMachineDev
const own = 'managementItem_20/myRecipe/myChannel'
const cloud = 'managementItem_20/cloudRecipe/cloudChannel'
const laneEditor = 'managementItem_20/channelDetail/channelDetail'
const list = '/nomall/collocation/yun_tea'
const change = '/nomall/collocation/del_collocation'

/** Lane 01 holds "Syrup 01", and so on. */
const lanes = (count: number) =>
  Array.from({ length: count }, (_, n) => {
    const channel_name = String(n + 1).padStart(2, '0')
    return { channel_name, goods_id: n + 1, goods_title: `Syrup ${channel_name}`, goods_cover: '/icon.svg', size: 10 }
  })
const drink = (detail_id: number, title: string, state = 1) => ({
  detail_id,
  title,
  cover: '',
  state,
  price: 12,
  promotion_price: 10,
  member_price: 9,
})
const drinks = (count: number) => Array.from({ length: count }, (_, n) => drink(n + 1, `Drink ${n + 1}`))

interface Content {
  model?: number
  lanes?: object[]
  drinks?: object[]
}
function open(page: typeof own | typeof cloud, { model = coffeeI, ...given }: Content, setup: Setup = {}) {
  const co_type = allMachineDev.milkTeaMachine.includes(model) ? 5 : 8
  const content = { lanes: lanes(20), drinks: [], ...given } as { lanes: []; drinks: [] }
  return openApp(`/${page}?recipe_id=5&col_dev=${model}&col_type=${co_type}`, {
    plans: [plans.make({ co_id: 5, co_dev: model, co_type, agent_id: page === own ? 7 : 0 })],
    planContents: { 5: content },
    ...setup,
  })
}
async function openDrinks(given: Content, setup?: Setup) {
  const app = await open(own, given, setup)
  await app.tap('operate.recipeList')
  return app
}
type App = Awaited<ReturnType<typeof open>>
/** A JSON field of the top page's address. */
const given = (app: App, name: string) => JSON.parse(app.query()[name]!) as unknown

describe("the lanes of the operator's plan", () => {
  it('open in the lane editor, with the id, model and family of their plan', async () => {
    const stored = { ...lanes(1)[0], goods_cover: undefined, cover: `${imgUrl}/icon.svg` }
    const app = await open(own, { lanes: [stored, { channel_name: '02', goods_id: 0, goods_title: '' }] })
    await app.see('pages.market.selectGoods')
    expect(app.shows('pages.machine.fictitiousChannel')).toBe(false)
    await app.tap('Syrup 01')
    await app.at(laneEditor)
    expect(given(app, 'channel')).toMatchObject({
      channel_name: '01',
      goods_id: 1,
      goods_title: 'Syrup 01',
      goods_cover: '/icon.svg',
      recipe_id: 5,
      col_dev: coffeeI,
      col_type: 8,
    })
  })

  it('show their pictures', async () => {
    await open(own, {})
    await expect.poll(() => document.querySelector(`img[src="${imgUrl}/icon.svg"]`)).toBeTruthy()
  })
  it('are edited together, including virtual ones, but not the first five', async () => {
    const app = await open(own, {})
    await app.tap('common.batchOperation')
    await app.tap('pages.goods.changeGoods')
    await app.see('pages.machine.pleaseSelectChannel')
    expect([app.canTap('Syrup 05'), app.canTap('Syrup 06')]).toEqual([false, true])
    await app.tap('Syrup 07')
    await app.tap('Syrup 06')
    await app.scrollTo('pages.machine.fictitiousChannel') // the title above the virtual lanes
    await app.tap('Syrup 19')
    await app.see('选中货道(3/15)')
    await app.tap('pages.recipe.changeVolumeUnit')
    await app.at(laneEditor)
    expect(app.query().type).toBe('2')
    expect(given(app, 'channels')).toMatchObject(
      ['06', '07', '19'].map(channel_name => ({ channel_name, size: '10.00', recipe_id: 5 })),
    )
    await app.back()
    await app.see('选中货道(3/15)') // nothing was changed yet
    await app.tap('pages.recipe.changeVolumeUnit')
    await app.tap('common.confirm')
    await app.at(own)
    await app.see('选中货道(0/15)')
    await app.tap('common.cancel')
    await app.see('common.batchOperation')
  })

  it('no longer count as selected once a colleague has removed them', async () => {
    const app = await open(own, { lanes: lanes(7) })
    await app.tap('common.batchOperation')
    await app.see('common.cancel')
    await app.tap('Syrup 06')
    await app.tap('Syrup 07')
    await app.see('选中货道(2/2)')
    app.world.planContents[5]!.lanes.pop()
    await app.drag()
    await app.see('选中货道(1/1)')
  })
})

describe("the drinks of the operator's plan", () => {
  it('load page by page, and show a changed state without a reload', async () => {
    const app = await openDrinks({ drinks: drinks(25) })
    await app.see('Drink 1')
    await app.scrollTo('tips.noMore')
    await app.see('Drink 25')
    const requestsBefore = app.requests(list).length
    await app.tap('Drink 25')
    await app.tap('common.disable')
    await app.see('common.abnormal')
    expect(app.sent(change)).toMatchObject({ detail_id: '25', state: '0' })
    expect(app.requests(list)).toHaveLength(requestsBefore)
    await app.tap('Drink 25')
    await app.tap('pages.machine.enable')
    await app.miss('common.abnormal')
  })

  it('are enabled and disabled together', async () => {
    const app = await openDrinks({ drinks: [drink(1, 'Latte'), drink(2, 'Mocha', 0), drink(3, 'Cocoa', 0)] })
    await app.tap('common.batchOperation')
    await app.tap('pages.machine.enable')
    await app.see('pages.recipe.recipeTip')
    expect(app.sent(change)).toBeUndefined()
    await app.tap('Mocha')
    await app.tap('Cocoa')
    await app.tap('pages.machine.enable')
    await app.miss('common.abnormal')
    expect(app.sent(change)).toMatchObject({ detail_id: '2,3', state: '1' })
    await app.tap('Cocoa')
    await app.tap('common.disable')
    await app.see('common.abnormal')
    expect(app.rows(/.*异常/)).toEqual([expect.stringContaining('Cocoa')]) // the others are still enabled
    expect(app.sent(change)).toMatchObject({ detail_id: '3', state: '0' })
  })

  it('are deselected once a colleague has deleted them', async () => {
    const app = await openDrinks({ drinks: [drink(1, 'Latte'), drink(2, 'Mocha', 0), drink(3, 'Cocoa', 0)] })
    await app.tap('common.batchOperation')
    await app.see('common.cancel')
    await app.tap('Mocha')
    await app.tap('Cocoa')
    app.world.planContents[5]!.drinks.splice(1, 1)
    await app.drag()
    await app.miss('Mocha')
    await app.tap('pages.machine.enable')
    await app.miss('common.abnormal')
    expect(app.sent(change)).toMatchObject({ detail_id: '3' })
  })

  it('have no actions if they are neither enabled nor disabled', async () => {
    const app = await openDrinks({ drinks: [drink(1, 'Latte', 5)] })
    await app.tap('Latte')
    expect(app.shows('common.delete')).toBe(false)
    await app.see('common.abnormal')
  })

  it('are deleted after a confirmation, and stay if the server refuses', async () => {
    const app = await openDrinks({ drinks: [drink(1, 'Latte'), drink(2, 'Mocha')] })
    const late = app.hold(change)
    const remove = async () => {
      await app.tap('Mocha')
      await app.tap('common.delete')
      await app.see('pages.recipe.deleteRecipeTip')
      await app.tap('common.confirm')
    }
    await remove()
    late.reply({ state: 0, msg: '', data: {} })
    await app.see('tips.operateError')
    await remove()
    await app.miss('Mocha')
    expect(app.sent(change)).toMatchObject({ detail_id: '2', state: '2' })
    await app.see('Latte')
  })

  it('reload after a lost reply', async () => {
    const app = await openDrinks({ drinks: [drink(1, 'Latte')] })
    const late = app.hold(change)
    await app.tap('Latte')
    await app.tap('common.disable')
    app.world.planContents[5]!.drinks[0]!.state = 0
    late.lose()
    await app.see('own.request.unknown')
    await app.see('common.abnormal')
  })

  it.each([
    ['milk tea', milkTeaIII, 'managementItem_20/channelDetail/colDetail'],
    ['coffee', coffeeV, 'managementItem_20/channelDetail/coffeeColDetail'],
    ['milk tea VI, in the coffee editor', milkTeaVI, 'managementItem_20/channelDetail/coffeeColDetail'],
  ] as const)('open in their editor: %s', async (_, model, editor) => {
    const app = await openDrinks({ model, drinks: [drink(7, 'Latte')] })
    const co_type = model === coffeeV ? '8' : '5'
    await app.tap('Latte')
    await app.tap('pages.machine.editCollocation')
    await app.at(editor)
    expect(app.query()).toEqual({ id: '7', recipe_id: '5', col_dev: String(model), col_type: co_type })
  })
})

it('adds a new milk tea to a plan', async () => {
  const app = await openApp(`/${own}?recipe_id=27&col_dev=475&col_type=5`)
  await app.tap('operate.recipeList')
  await app.tap('pages.machine.addNewFormula')
  await app.tap('pages.goods.changeGoods')
  await app.tap('Lemon tea')
  await app.tap('common.confirm')
  await app.tap('pages.machine.recipeSet')
  const { goods_title } = app.world.planContents[27]!.lanes.find(lane => lane.channel_name === '08')!
  await app.fill(`08 ${String(goods_title)}`, '3')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  await app.at(own)
  await app.scrollTo('Lemon tea')
})

describe("shows the platform's plans read-only", () => {
  it.each([
    ['milk tea', milkTeaIII, 'cloudColDetail'],
    ['coffee', coffeeV, 'cloudCoffeeDetail'],
  ])('%s', async (_, model, drinkPage) => {
    const app = await open(cloud, { model, drinks: [drink(7, 'Latte')] })
    await app.tap('Syrup 02')
    await app.at('managementItem_20/cloudChannelDetail/cloudChannelDetail')
    expect(given(app, 'channel')).toMatchObject({ channel_name: '02', recipe_id: 5, col_dev: model })
    await app.back()
    await app.tap('operate.recipeList')
    await app.see('Latte 零售价 12.00 折扣价 10.00 会员价 9.00')
    expect(app.shows('common.batchOperation')).toBe(false)
    await app.tap('Latte')
    await app.at(`managementItem_20/cloudChannelDetail/${drinkPage}`)
    expect(app.query()).toMatchObject({ id: '7', recipe_id: '5', col_dev: String(model) })
  })
})
