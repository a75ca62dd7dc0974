import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { allMachineDev } from '@/deployment/devices'
import type { PagePath } from '@/navigation/pages'
import { plans } from '../../../../stand-in/records/drinks'
import { amountsIn, lanesAsNumbers } from '../../../../tests/amounts'

const { milkTeaI, milkTeaIV, milkTeaVI, coffeeI, coffeeIV, coffeeV, coffeeVI, coffeeVIII, coffeeX } = allMachineDev

type Page =
  'channelDetail/colDetail' | 'channelDetail/coffeeColDetail' | `cloudChannelDetail/cloud${'Col' | 'Coffee'}Detail`

/** Opens the first drink of a plan: by default the operator's, with `agent_id` 0 the platform's. */
async function open(model: number, page: Page, { agent_id = 7, id = '50005000' } = {}) {
  const co_type = allMachineDev.milkTeaMachine.includes(model) ? 5 : 8
  const address: PagePath = `/managementItem_20/${page}?id=${id}&recipe_id=5&col_dev=${model}&col_type=${co_type}`
  const app = await openApp(address, { plans: [plans.make({ co_id: 5, co_dev: model, co_type, agent_id })] })
  /** The drink's stored amounts, prices and state. */
  const storedDrink = () => {
    const { make: _, ...drink } = app.world.planContents[5]!.drinks[0]!
    return amountsIn(JSON.stringify(drink))
  }
  return { app, address, storedDrink }
}
const milkTeaPath = '/nomall/collocation/update_plan_collocation'
const coffeePath = '/new_admin/yun/plan_update'

describe("a plan's drink that is saved without a change", () => {
  it.each([
    ['milk tea I', milkTeaI, milkTeaPath],
    ['milk tea IV', milkTeaIV, milkTeaPath],
    ['milk tea VI', milkTeaVI, coffeePath],
    ['coffee I', coffeeI, coffeePath],
    ['coffee IV', coffeeIV, coffeePath],
    ['coffee V', coffeeV, coffeePath],
    ['coffee VI', coffeeVI, coffeePath],
    ['coffee VIII', coffeeVIII, coffeePath],
    ['coffee X', coffeeX, coffeePath],
  ])('stays the same, also if its lanes are stored as numbers: %s', async (_, model, path) => {
    const { app, address, storedDrink } = await open(
      model,
      path === milkTeaPath ? 'channelDetail/colDetail' : 'channelDetail/coffeeColDetail',
    )
    await app.see('common.confirm')
    const before = storedDrink()
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(storedDrink()).toEqual(before)
    const first = app.sent(path)
    const { drinks } = app.world.planContents[5]!
    drinks[0] = JSON.parse(lanesAsNumbers(JSON.stringify(drinks[0]))) as (typeof drinks)[0]
    await app.relaunch(address)
    await app.tap('common.confirm')
    await expect.poll(() => app.requests(path)).toHaveLength(2)
    expect(app.sent(path)).toEqual(first)
  })
})

it.each([
  ['cloudChannelDetail/cloudColDetail', milkTeaI, '08 Tapioca pearls 60.00ml 6秒'],
  ['cloudChannelDetail/cloudCoffeeDetail', milkTeaVI, '60.00ml 6秒'],
  ['cloudChannelDetail/cloudCoffeeDetail', coffeeIV, '12 Cocoa powder 20.00ml 2秒 水 15.00ml 3秒'],
] as const)("shows the platform's drinks read-only: %s", async (page, model, text) => {
  const { app } = await open(model, page, { agent_id: 0 })
  await app.see('common.normal')
  await app.tap('pages.machine.recipeSet')
  await app.see(text)
  expect(app.shows('common.confirm')).toBe(false)
  expect(app.openFields()).toEqual([])
})

it('stores the reductions of a coffee only as rates, and says so where the amounts are', async () => {
  const { app } = await open(coffeeI, 'channelDetail/coffeeColDetail')
  await app.tap('pages.machine.temperatureSet')
  await app.fill('pages.machine.normalIce', '2')
  await app.press('Tab')
  await app.see('方案只保存减量比例。请在上方勾选“按减量比例自动计算”，并填写比例。')
  const amount = () => app.element('正常冰 14 Fructose syrup') as HTMLInputElement
  expect(amount().disabled).toBe(true)
  await app.tap('pages.machine.useDecRatioCount')
  await app.fill('14 Fructose syrup', '100')
  await app.press('Tab')
  expect(app.shows('方案只保存减量比例')).toBe(false)
  expect(Number(amount().value)).toBeGreaterThan(0)
  await app.tap('pages.machine.useDecRatioCount')
  expect(Number(amount().value)).toBe(0) // wouldn't be stored
  await app.tap('common.confirm')
  await app.see('“温度配置-正常冰”：减量项减少的总体积不能小于当前加量的体积')
  expect(app.sent(coffeePath)).toBeUndefined()
})

it('changes the price of a coffee that was stored with syrup, but without reductions', async () => {
  const { app, address } = await open(coffeeI, 'channelDetail/coffeeColDetail')
  await app.see('common.confirm')
  const syrup = [1, 2, 1, 0].map((time, type) => ({ time, type }))
  Object.assign(app.world.planContents[5]!.drinks[0]!, { sweet_big: syrup })
  await app.relaunch(address)
  await app.fill('pages.goods.retailPrice', '20')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(JSON.parse(app.sent(coffeePath)!.goods!)).toMatchObject({ price: '20.00', sweet_big: syrup })
})

it('gives a coffee the water of a lane that its making lacks', async () => {
  const { app } = await open(coffeeVI, 'channelDetail/coffeeColDetail')
  await app.tap('pages.machine.clodDrink')
  const { goods_title } = app.world.planContents[5]!.lanes.find(({ channel_name }) => channel_name === '10')!
  await app.fill(`10 ${goods_title} 水`, '2')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  const { make } = JSON.parse(app.sent(coffeePath)!.goods!) as { make: unknown }
  expect(make).toContainEqual({ channel_name: '10' })
})

it('keeps the editor open and shows the reason if the server refuses a coffee', async () => {
  const { app } = await open(coffeeV, 'channelDetail/coffeeColDetail')
  await app.see('common.confirm')
  const late = app.hold(coffeePath)
  await app.tap('common.confirm')
  late.reply({ state: 0, msg: '方案已锁定', data: {} })
  await app.see('方案已锁定')
  await app.see('common.confirm')
})

it('offers a retry if the drink fails to load', async () => {
  const { app, address } = await open(coffeeV, 'channelDetail/coffeeColDetail')
  await app.see('common.confirm')
  const late = app.hold('/new_admin/yun/detail')
  late.reply({ state: 1, msg: '', data: { list: { title: 'Latte', cold_big: 5 } } })
  await app.relaunch(address)
  await app.see('tips.loadFail')
  await app.tap('own.list.retry')
  await app.see('common.confirm')
})

it.each([
  ['milk tea', milkTeaI, 'channelDetail/colDetail', milkTeaPath, 'info'],
  ['coffee', coffeeIV, 'channelDetail/coffeeColDetail', coffeePath, 'cold_big'],
] as const)('changes the price of a %s without a stored recipe', async (_, model, page, path, recipe) => {
  const { app, address } = await open(model, page)
  const goods = { title: 'Tea', price: '12.00', cover: '/3.png', state: 1 }
  for (const drink of [goods, { ...goods, [recipe]: null }]) {
    Object.assign(app.world.planContents[5]!, { drinks: [{ detail_id: 50005000, ...drink }] })
    await app.relaunch(address)
    await app.fill('pages.goods.retailPrice', '13')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(path)).toMatchObject({ co_id: '5', detail_id: '50005000' })
    expect(app.sent(path)!.goods).toMatch(/"price":"?13/)
  }
})

it('saves no drink in a plan without lanes', async () => {
  const { app } = await open(coffeeV, 'channelDetail/coffeeColDetail')
  await app.see('common.confirm')
  app.world.planContents[5]!.lanes = []
  await app.relaunch('/managementItem_20/channelDetail/coffeeColDetail?id=50005000&recipe_id=5&col_dev=2144&col_type=8')
  await app.tap('common.confirm')
  await app.see('tips.operateError')
  expect(app.sent(coffeePath)).toBeUndefined()
})
