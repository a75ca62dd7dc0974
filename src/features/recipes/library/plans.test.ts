import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { allMachineDev } from '@/deployment/devices'
import { plans } from '../../../../stand-in/records/drinks'
import type { World } from '../../../../stand-in/world'
import { loseCreation } from '../../../../tests/createAgain'

const { milkTeaI, milkTeaIII, coffeeII, coffeeV } = allMachineDev
const list = '/nomall/collocation/yun_index'
const cloud = 'managementItem_20/cloudRecipe/cloudRecipe'
const own = 'managementItem_20/myRecipe/myRecipe'

const aPlan = (co_id: number, co_title: string, co_dev: number, agent_id = 0) =>
  plans.make({ co_id, co_title, co_dev, co_type: allMachineDev.milkTeaMachine.includes(co_dev) ? 5 : 8, agent_id })

describe("the platform's plans", () => {
  const take = '/new_admin/yun/add'
  const open = (setup: Setup & Partial<World> = {}) =>
    openApp(cloud, {
      plans: [aPlan(1, 'Classic teas', milkTeaI), aPlan(2, 'Espresso', coffeeV), aPlan(3, 'Fruit teas', milkTeaIII)],
      ...setup,
    })
  const mark = (name: string) => `选择：${name}`

  it("are copied to the operator's library if selected, even those that the open tab hides", async () => {
    const app = await open()
    await app.tap('pages.recipe.addToMyRecipeLibrary')
    await app.see('pages.recipe.recipeTip')
    for (const name of ['Fruit teas', 'Classic teas', 'Espresso']) await app.tap(mark(name))
    await app.tap('添加至我的配方库(3)')
    await app.see('tips.addSuccess')
    expect(app.sent(take)).toMatchObject({ co_id: '1,2,3', co_type: '5,8,5' })

    await app.tap(mark('Espresso'))
    await app.tap('machine.milkTeaMachine')
    await app.miss('Espresso')
    await app.tap('添加至我的配方库(1)')
    await expect.poll(() => app.sent(take)).toMatchObject({ co_id: '2', co_type: '8' })
    await app.relaunch(`/${own}`)
    for (const name of ['Fruit teas', 'Classic teas', 'Espresso']) await app.see(name)
  })
  it.each([
    ['a refusal', () => ({ state: 0 }), 'tips.addError', 'tips.addError'],
    ['a lost reply', () => Promise.reject(new TypeError('lost')), '请在“我的配方库”中确认', 'own.request.makeAgain'],
  ])('stay selected after %s', async (_, reply, says, saysThen) => {
    const app = await open({ replies: { [take]: reply } })
    await app.tap(mark('Espresso'))
    await app.tap('添加至我的配方库(1)')
    await app.see(says)
    await app.tap('添加至我的配方库(1)')
    await app.see(saysThen)
  })
  it('open on a tap beside the checkbox, and show the same tab on return', async () => {
    const app = await open()
    await app.tap('machine.coffeeMachine')
    await app.tap('Espresso')
    await app.at('managementItem_20/cloudRecipe/cloudChannel')
    expect(app.query()).toEqual({ recipe_id: '2', col_dev: String(coffeeV), col_type: '8' })
    await app.back()
    await expect.poll(() => app.requests(list)).toHaveLength(3)
    expect(app.sent(list)).toMatchObject({ type: '8', page: '1', agent_id: '0' })
    await app.fill('pages.recipe.recipePlanNameTip', 'Esp')
    await app.press('Enter')
    await expect.poll(() => app.sent(list)).toMatchObject({ type: '8', keywords: 'Esp', agent_id: '0' })
  })
})

describe("the operator's own plans", () => {
  const rename = '/nomall/collocation/update_plan'
  const open = (setup: Setup & Partial<World> = {}) =>
    openApp(own, {
      plans: [aPlan(1, 'Classic teas', milkTeaI, 7), aPlan(2, 'Espresso', coffeeV, 7), aPlan(3, 'Not mine', coffeeV)],
      ...setup,
    })

  it('can be renamed, and keep their model', async () => {
    const app = await open()
    await app.see('Classic teas')
    expect(app.shows('Not mine')).toBe(false)
    await app.tap('Espresso')
    await app.tap('pages.recipe.editPlanName')
    await app.fill('Espresso', 'Ristretto')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(rename)).toMatchObject({ co_id: '2', machine_dev: String(coffeeV), co_title: 'Ristretto' })
    await app.see('Ristretto')
  })
  it('need a name', async () => {
    const app = await open()
    await app.tap('Espresso')
    await app.tap('pages.recipe.editPlanName')
    await app.fill('Espresso', ' ')
    await app.tap('common.confirm')
    await app.see('pages.recipe.planNameTip')
    expect(app.sent(rename)).toBeUndefined()
    await app.fill('pages.recipe.planNameTip', 'Ristretto')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
  })
  it('keep their name if the server refuses a new one', async () => {
    const app = await open({ replies: { [rename]: () => ({ state: 0 }) } })
    await app.tap('Espresso')
    await app.tap('pages.recipe.editPlanName')
    await app.fill('Espresso', 'Ristretto')
    await app.tap('common.confirm')
    await app.see('tips.operateError')
    await app.see('Espresso')
  })
  it('are deleted after a confirmation', async () => {
    const app = await open()
    await app.tap('Espresso')
    await app.tap('common.delete')
    await app.see('pages.recipe.deletePlanTip')
    await app.tap('common.confirm')
    await app.miss('Espresso')
    await app.see('Classic teas')
  })
  it.each([
    [
      'pages.recipe.editRecipeList',
      'managementItem_20/myRecipe/myChannel',
      { recipe_id: '2', col_dev: String(coffeeV), col_type: '8' },
    ],
    [
      'pages.recipe.copyToMachine',
      'managementItem_2/machineList/mikeTeaMachine',
      { copy_msg: JSON.stringify({ type: 8, machine_dev: coffeeV, machine_id: 0, col_id: 2 }) },
    ],
  ])('open further pages: %s', async (action, address, query) => {
    const app = await open()
    await app.tap('Espresso')
    await app.tap(action)
    await app.at(address)
    expect(app.query()).toEqual(query)
  })
  it('load page by page, and are found by name', async () => {
    const many = Array.from({ length: 21 }, (_, n) => aPlan(n + 1, `Plan ${n + 1}.`, milkTeaI, 7))
    const app = await open({ plans: many })
    await app.see('Plan 1.')
    await app.scrollTo('Plan 21.')
    await app.see('tips.noMore')
    await app.fill('pages.recipe.recipePlanNameTip', 'Plan 21')
    await app.press('Enter')
    await app.miss('Plan 1.')
    await app.see('Plan 21.')
  })
})

describe('a new plan', () => {
  const create = '/new_admin/yun/agent_plan_create'

  it('requires a name, and then shows in the library', async () => {
    const app = await openApp(own, { plans: [], machines: [] })
    await app.tap('pages.recipe.addPlan')
    await app.tap('common.confirm')
    await app.see('pages.recipe.planNameTip')
    expect(app.requests(create)).toEqual([])
    await app.fill('pages.recipe.planNameTip', 'Winter')
    await app.tap('machine.milkTeaMachineI')
    await app.tap('machine.coffeeMachineII')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(create)).toMatchObject({ machine_dev: String(coffeeII), co_title: 'Winter' })
    await app.at(own)
    await app.see('Winter')
    await app.see('machine.coffeeMachineII')
  })
  it('is created again after a lost reply only if the user confirms', async () => {
    const app = await openApp('managementItem_20/addRecipe/addRecipe')
    await app.fill('pages.recipe.planNameTip', 'Winter')
    await loseCreation(create)
  })
  it("keeps the user's input after a refusal", async () => {
    const app = await openApp('managementItem_20/addRecipe/addRecipe', { replies: { [create]: () => ({ state: 0 }) } })
    await app.fill('pages.recipe.planNameTip', 'Winter')
    await app.tap('common.confirm')
    await app.see('tips.operateError')
    await app.tap('common.confirm')
    await expect.poll(() => app.requests(create)).toHaveLength(2)
    expect(app.sent(create)).toMatchObject({ machine_dev: String(milkTeaI), co_title: 'Winter' })
  })
})
