import { describe, expect, it, vi } from 'vitest'
import type { CollocationDetail, CollocationFormula } from '@/api/drinks'
import type { ChannelRecord } from '@/api/lanes'
import type { CoffeeDrinkSettings, PlanGoods, PlanLane } from '@/api/recipes'
import { overflow } from '@/shared/drinks/checks'
import { machineLane, newDrink, planLane } from '@/shared/drinks/drink'
import { editorOf } from '@/shared/drinks/editors'
import { readMachineDrink } from '@/shared/drinks/stored/machineDrink'
import { readPlanCoffee } from '@/shared/drinks/stored/planCoffee'
import { readPlanMilkTea } from '@/shared/drinks/stored/planMilkTea'
import { createStandIn } from './standIn'
import { makeWorld } from './world'

// The app reads `location`, which Node doesn't have.
vi.hoisted(() => vi.stubGlobal('location', new URL('http://stand-in')))

function visitor() {
  const world = makeWorld()
  // The key is the text that `ask` sends as its `Authorization` header, so the two have to match.
  world.tokens.token = 'demo'
  const { handle } = createStandIn(world)
  async function ask<T>(path: string, fields: Record<string, unknown>): Promise<T> {
    // A form holds only texts, so a number such as 118 is sent as '118'.
    const body = new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)]))
    const request = new Request(`http://stand-in${path}`, { method: 'POST', headers: { Authorization: 'token' }, body })
    // Keeps just `data` from the reply. `T` is the caller's claim about its shape and isn't
    // checked.
    return ((await (await handle(request)).json()) as { data: T }).data
  }
  return { world, ask }
}
type Listed = { cate_id: number; cate_title: string; channel_id: string }
const menu = async (ask: ReturnType<typeof visitor>['ask'], code: string) =>
  (await ask<{ detail: Listed[] }>('/dev', { req_type: 'gen_cream_cate', code })).detail

/** The number of lanes from which a drink takes a plausible amount, and the choices that overflow the cup. */
const look = (drink: ReturnType<typeof newDrink>) => ({
  used: drink.recipe.cold_big.filter(({ amount }) => amount > 0 && amount <= 20).length,
  ...overflow(drink),
})
/**
 * `look` merges the lists from `overflow` into its result, so a drink that fits the cup has these
 * three, all empty.
 */
const noErrors = { addOns: [], temperatures: [], sweetnesses: [] }

describe('the first drink uses several lanes and never overflows the cup', () => {
  // Made outside the tests because `it.each` needs the machines and plans while the tests are
  // being collected.
  const { world, ask } = visitor()
  const mixing = world.machines.filter(machine => [5, 8].includes(machine.machine_has_type))
  it.each(mixing)('on $machine_title', async ({ machine_id, machine_code, machine_has_type, machine_has_dev }) => {
    const { list } = await ask<{ list: ChannelRecord[] }>('/nomall/channel/index', { machine_id })
    // The drink needs the machine's lanes first. `readMachineDrink` then fills in the recipe in
    // place, and `look` reads it from there.
    const drink = newDrink(editorOf('machine', machine_has_type, machine_has_dev), list.map(machineLane))
    // If the menu is empty, the default gives the id 0 instead of an error.
    const [{ cate_id } = { cate_id: 0 }] = await menu(ask, machine_code)
    const fields = { req_type: 'gen_cate_detail', code: machine_code, cate_id }
    readMachineDrink(drink, await ask<CollocationDetail>('/dev', fields))
    // Accepts any number of lanes, so a failure here points to an overflow. The next line checks
    // the number.
    expect(look(drink)).toEqual({ used: expect.any(Number) as number, ...noErrors })
    expect(look(drink).used).toBeGreaterThan(1)
  })
  it.each(world.plans.slice(-8))('in the plan $co_title', async ({ co_id, co_type, co_dev }) => {
    // The same path serves both lists: `type` 0 gives the plan's lanes, and 1 its drinks.
    const lanes = await ask<{ list: PlanLane[] }>('/nomall/collocation/yun_tea', { co_id, type: 0 })
    const [first] = (await ask<{ list: { detail_id: number }[] }>('/nomall/collocation/yun_tea', { co_id, type: 1 }))
      .list
    const drink = newDrink(editorOf('plan', co_type, co_dev), lanes.list.map(planLane))
    const { list } = await ask<{ list: unknown }>('/new_admin/yun/detail', { detail_id: first?.detail_id })
    // Plans store milk tea and coffee in different shapes, so the drink's editor decides which
    // function reads the reply.
    if (drink.editor.milkTea) readPlanMilkTea(drink, list as PlanGoods & { info: CollocationFormula })
    else readPlanCoffee(drink, list as CoffeeDrinkSettings)
    expect(look(drink)).toMatchObject(noErrors)
    expect(look(drink).used).toBeGreaterThan(1)
  })
})

it('moves the requested drinks to the front, in the requested order', async () => {
  const { ask } = visitor()
  const before = await menu(ask, '860921118')
  const [one, two, three] = before
  // The position starts at 1: the third drink gets 1 and the first gets 2. The second isn't sent,
  // and should follow them.
  const json = [three, one].map((drink, n) => ({ collocation_id: drink!.cate_id, sort: n + 1 }))
  await ask('/nomall/goods/collocation_sort', { json: JSON.stringify(json) })
  const after = await menu(ask, '860921118')
  expect(after.slice(0, 3)).toEqual([three, one, two])
  // The same length shows that the move neither lost nor doubled a drink.
  expect(after).toHaveLength(before.length)
})

it("copies a plan's drinks to a machine, with that machine's lane ids", async () => {
  const { ask, world } = visitor()
  const plan = world.plans.find(one => one.agent_id === 7 && one.co_dev === 475)!
  const goods = { title: '新品', cover: '', price: 12, state: 1 }
  const info = { formula: [{ channel_name: '08', time: '20.00' }], add: { add: [] } }
  // The goods and the formula are JSON texts inside form fields, so they are turned into text
  // before `ask` sends them.
  const saved = { co_id: plan.co_id, detail_id: 0, goods: JSON.stringify(goods), formula: JSON.stringify(info) }
  await ask('/nomall/collocation/update_plan_collocation', saved)
  await ask('/new_admin/yun/plan_copy', { co_id: plan.co_id, tar_machine_id: '118' })
  // The plan names its lane 08. On machine 118 that becomes 118 * 1000 + 8 = 118008.
  expect((await menu(ask, '860921118')).find(drink => drink.cate_title === '新品')).toMatchObject({
    channel_id: '118008',
  })
})

it('offers default mixes on an ice-cream machine only while it has none of its own', async () => {
  const { ask } = visitor()
  // A function, because the menu has to be asked for again after each change.
  const creams = () => ask<Listed[]>('/dev', { req_type: 'gen_cream_cate', code: '860921131' })
  // Default mixes all have the id 0, which tells them from a machine's own.
  expect((await creams()).map(({ cate_id }) => cate_id)).toEqual([0, 0, 0, 0, 0])
  const own = { machine_id: 131, collocation_id: 0, channel_id: '131002,131005', collocation_title: '香草' }
  await ask('/nomall/Goods/collocation_update', own)
  // One mix of its own is enough to replace all five defaults.
  const [cream, ...others] = await creams()
  expect([cream?.cate_title, others]).toEqual(['香草', []])
  await ask('/nomall/Goods/collocation_del', { collocation_id: cream?.cate_id, state: 2 })
  // With its own mix deleted, the machine offers the five defaults again.
  expect(await creams()).toHaveLength(5)
})
