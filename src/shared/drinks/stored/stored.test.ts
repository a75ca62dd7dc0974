import { describe, expect, it } from 'vitest'
import type { CollocationDetail, CollocationFormula } from '@/api/drinks'
import type { CoffeeDrinkSettings, PlanGoods } from '@/api/recipes'
import { drinksModels, type DrinksModel } from '@/deployment/models'
import { isRecord } from '@/domain/records'
import { hasWaterChannel } from '@/shared/lanes/laneRules'
import { chooseSyrup, laneBounds, setAddOn, setBase, setLevel, setRate, setUseRates } from '../amounts'
import type { Drink, DrinkLane } from '../drink'
import { cupsOf, type Cup } from '../editors'
import { sweetLevels } from './formula'
import { withLaneNumbers } from './laneNumbers'
import { readMachineDrink, writeMachineDrink } from './machineDrink'
import { readPlanCoffee, writePlanCoffee } from './planCoffee'
import { readPlanMilkTea, writePlanMilkTea } from './planMilkTea'
import { overflow } from '../checks'
import { drinkOf, lane, lanes } from '../testDrinks'

/** A saved drink as the server returns it. */
const stored = {
  planMilkTea(drink: Drink) {
    const { goods, formula } = writePlanMilkTea(drink)
    const { pic, disprice, memberprice, ...others } = JSON.parse(goods) as PlanGoods & Record<string, string>
    return {
      ...others,
      cover: pic!,
      promotion_price: disprice!,
      member_price: memberprice!,
      info: JSON.parse(formula) as CollocationFormula,
    }
  },
  planCoffee: (drink: Drink) => JSON.parse(writePlanCoffee(drink)) as CoffeeDrinkSettings,
  machine(drink: Drink): CollocationDetail {
    const { formula, add, temp, sweet, make, other_formula, ...fields } = writeMachineDrink(drink)
    const part = <T>(text: string | undefined) => (text ? (JSON.parse(text) as T) : undefined)
    return {
      ...fields,
      goods_master_id: fields.master_id,
      coll_cost_price: fields.cost_price,
      coll_price: fields.price,
      coll_discount_price: fields.discount_price,
      coll_member_price: fields.member_price,
      coll_rate: fields.rate,
      coll_cate_title: fields.coll_cate_title ?? '',
      collocation_state: fields.state,
      coll_set: fields.add_set ?? 1,
      info: {
        formula: part(formula),
        add: part(add),
        temp: part(temp),
        sweet: part(sweet),
        make: part(make),
        other_formula: part(other_formula),
      } as Partial<CollocationFormula>,
    }
  },
}

/** Sets the portions in a recipe, by lane. */
const amounts = (drink: Drink, given: Record<string, number>, cup: Cup = 'cold_big') => {
  for (const row of drink.recipe[cup]) row.amount = given[row.lane.name] ?? 0
}

describe('a stored drink', () => {
  it('has ml for some lanes, and portions for the others, in a plan for milk tea', () => {
    const drink = drinkOf('plan', 'milkTeaI', lanes(4, 5, 6, 7, 12, 13, 14))
    amounts(drink, { '06': 2.5, 13: 2 })
    Object.assign(drink.goods, { title: 'Tea', picture: '/1.png', price: '12.00' })
    setLevel(drink, drink.temperature, drink.temperature.levels[1]!, 4)
    setLevel(drink, drink.sweetness, drink.sweetness.levels[0]!, 3)
    chooseSyrup(drink, '12')
    setAddOn(drink, drink.addOns.levels[0]!, 1)
    const { goods, formula } = writePlanMilkTea(drink)
    expect(goods).toBe(
      '{"pic":"/1.png","title":"Tea","price":"12.00","disprice":"","memberprice":"","cost_price":"","cate_id":0,"cate_title":"","state":1,"coll_set":1}',
    )
    const none = [{ channel_name: '07', time: '0.00' }]
    const rates = { use_pre: 0, pre_set: [{ channel_name: '07', pre: 0 }] }
    expect(formula).toBe(
      JSON.stringify({
        formula: [
          { channel_name: '06', time: '12.50' },
          { channel_name: '07', time: '0.00' },
          { channel_name: '12', time: 0 },
          { channel_name: '13', time: '2.0' },
          { channel_name: '14', time: 0 },
        ],
        add: {
          add: [
            [
              { channel_name: '13', time: '1.0' },
              { channel_name: '14', time: 0 },
            ],
            none,
            none,
          ],
          ...rates,
          add_set: 1,
        },
        temp: {
          opt: 0,
          type: 0,
          type_set: ['0.00', '20.00', '0.00', '0.00', '0.00'].map(time => ({ time })),
          ...rates,
          temp: [none, none, none, none, none],
        },
        sweet: {
          channel_type: '12',
          opt: 0,
          type: 0,
          type_set: ['3.0', 0, 0, 0].map(time => ({ time })),
          ...rates,
          temp: [none, none, none, none],
        },
        make: { rock: 0, order: ['05', '12', '13', '14', '06', '07'] },
      }),
    )
    chooseSyrup(drink, '06') // the only syrup that is stored in ml
    expect((JSON.parse(writePlanMilkTea(drink).formula) as CollocationFormula).sweet.type_set[0]).toEqual({
      time: '15.00',
    })
  })

  it.each<[DrinksModel, Record<string, unknown>]>([
    [
      'coffeeI',
      {
        cold_big: [
          { channel_name: '10', time: '7.50' },
          { channel_name: '18', time: '2.0' },
        ],
        hot_big: [],
        hot_big_water: [],
        ccb: undefined,
        make_opt: undefined,
        make: [{ channel_name: '10' }, { channel_name: '00' }],
      },
    ],
    [
      'milkTeaVI', // its plans use the coffee editor
      {
        cold_big: [
          { channel_name: '10', time: '7.50' },
          { channel_name: '18', time: '10.00' },
        ],
      },
    ],
    [
      'coffeeVII',
      {
        cold_big: [{ channel_name: '10', time: 1.5 }],
        make_opt: { is_rock: 0, is_stamp: 0 },
        cold_small_water: [],
      },
    ],
  ])('has the parts that a plan for %s needs', (model, parts) => {
    const drink = drinkOf('plan', model, lanes(10, 18))
    amounts(drink, { 10: 1.5, 18: 2 })
    expect(stored.planCoffee(drink)).toMatchObject(JSON.parse(JSON.stringify(parts)) as object)
    for (const [name, part] of Object.entries(parts))
      if (part === undefined) expect(stored.planCoffee(drink)).not.toHaveProperty(name)
  })

  it('has the foam of every cup, in plans with two cup sizes', () => {
    const drink = drinkOf('plan', 'coffeeVIII', lanes(12, 14, 15, 18)) // 18 has a syrup, which no recipe lists
    Object.assign(drink.recipe.hot_small[1]!.foam!, { bubbleRate: 0, motorRate: 50 })
    drink.recipe.cold_big[2]!.water = 3
    expect(stored.planCoffee(drink)).toMatchObject({
      cold_big: ['12', '14', '15'].map(channel_name => ({ channel_name })),
      cold_big_foam: [
        { channel_name: '12', p10: 10, p11: 80, p12: 35 },
        { channel_name: '14', p10: 10, p11: 80, p12: 35 },
      ],
      hot_small_foam: [{ channel_name: '12' }, { channel_name: '14', p10: 0, p11: 50, p12: 35 }],
      cold_big_water: [{ channel_name: '15', time: 3 }],
    })
  })

  it.each<[DrinksModel, DrinkLane[], members: string]>([
    ['coffeeVI', lanes(7), 'hot ccb chb'],
    ['coffeeX', lanes(7, 16), 'hot cmf ccb chb'],
    [
      'coffeeVII',
      lanes(12),
      'hot_big cold_big hot_small cold_small temp_big temp_small sweet_big sweet_small ccb chb ccs chs',
    ],
    [
      'coffeeIX',
      lanes(10),
      'hot_big cold_big hot_small cold_small temp_big temp_small sweet_big sweet_small cmf ccb chb ccs chs',
    ],
  ])('has the fields of `other_formula` that %s needs, on a machine', (model, over, members) => {
    const other = JSON.parse(writeMachineDrink(drinkOf('machine', model, over)).other_formula) as object
    expect(Object.keys(other).join(' ')).toBe(members)
  })

  it('has amount and water of a lane in one text, and the foam among the brewing settings, on a machine', () => {
    const drink = drinkOf('machine', 'coffeeVIII', [lane(12, { goods: 0 }), lane(13), lane(14), lane(15)])
    Object.assign(drink.recipe.hot_big[3]!, { amount: 2, water: 3.5 })
    const { cmf, hot_big, chb } = stored.machine(drink).info.other_formula!
    expect(hot_big?.at(-1)).toEqual({ channel_name: '15', time: '2.0,3.5' })
    expect(cmf).toEqual({ p1: 0, p2: '13' }) // the first foam lane with goods
    expect(chb).toMatchObject({ p1: 12.5, p10: 10, p11: 80, p12: 35, p14: 0 })
    // Without a foam lane.
    expect(stored.machine(drinkOf('machine', 'coffeeX', lanes(7))).info.other_formula?.cmf?.p2).toBe('')
  })
  it('has the first milk foam if the stored lane is 0', () => {
    const drink = drinkOf('machine', 'coffeeVIII', lanes(12, 13))
    const info = { other_formula: { cmf: { p1: 1, p2: '0' } } }
    readMachineDrink(drink, withLaneNumbers({ ...stored.machine(drink), info }))
    expect(drink.milkFoam).toMatchObject({ lane: '12', customerChooses: true })
    expect(drink.recipe.hot_big[0]!.foam).toEqual({ bubbleRate: 10, motorRate: 80, hotTemperature: 35 }) // the defaults
  })
})

/** Sets everything that the drink's editor offers to varying values. */
function fill(drink: Drink): void {
  const { editor, recipe, addOns, temperature, sweetness, making, milkFoam } = drink
  Object.assign(drink.goods, {
    id: 3,
    title: 'Tea',
    picture: '/3.png',
    cost: 2,
    price: 12,
    smallPrice: 9,
    discount: 10,
    member: 8,
    tax: 6,
    rate: '83.33',
    categoryId: 5,
    category: 'Hot',
    disabled: true,
  })
  let amount = 0
  const next = (lane?: DrinkLane) => (++amount % 5) + (lane && laneBounds(editor, lane).step === 0.1 ? 0.3 : 1)
  for (const cup of cupsOf(editor)) {
    const bubbleRate = next() // the same for all foam lanes of a cup, since machines store it only once
    for (const row of recipe[cup]) {
      setBase(drink, row, next(row.lane))
      if (hasWaterChannel(editor.model).includes(row.lane.name)) row.water = next()
      if (row.foam && editor.foam) row.foam = { bubbleRate, motorRate: 60, hotTemperature: 40 }
    }
  }
  chooseSyrup(drink, sweetness.syrups.at(-1)?.name ?? '')
  for (const level of [...temperature.levels, ...sweetLevels(drink)]) level.amount = next()
  for (const addOn of addOns.levels) addOn.amount = next(addOn.lane)
  for (const levels of [addOns, temperature, sweetness]) {
    levels.rates.forEach((_, n) => setRate(drink, levels, n, 10 + n))
    setUseRates(drink, levels, true)
  }
  if (editor.smallLevels) for (const level of [...temperature.levels, ...sweetLevels(drink)]) level.small = next()
  Object.assign(temperature, { chosen: 1, customerChooses: true })
  Object.assign(sweetness, { chosen: 2, customerChooses: true })
  addOns.most = 2
  making.order.reverse()
  making.shake = Boolean(editor.shake && !editor.latteArt)
  making.latteArt = Boolean(editor.latteArt)
  if (editor.weight) drink.weight = 30
  sweetness.coldPercent = '80.00'
  if (editor.foamChoice) Object.assign(milkFoam, { lane: '17', customerChooses: true })
  for (const cup of cupsOf(editor)) if (editor.hot) drink.brewing[cup].p1 = next()
}

const everyLane = Array.from({ length: 30 }, (_, n) => lane(n + 1, { volume: [3.33, 10, 6.7][n % 3]! }))

/** The prices, amounts and settings that a drink is sold with. An amount is lost if no lane gives it. */
const served = ({ editor, goods, recipe, brewing, addOns, temperature, sweetness, ...others }: Drink) => ({
  goods: [goods.title, goods.picture, goods.category, goods.disabled],
  prices: [goods.cost, goods.price, goods.discount, goods.member],
  recipe: cupsOf(editor).map(cup => recipe[cup].map(({ amount, water, foam }) => ({ amount, water, foam }))),
  brewing: cupsOf(editor).map(cup => brewing[cup]),
  levels: [temperature, sweetness].map(({ levels }) =>
    levels.filter(({ lane }) => lane).map(({ amount, small }) => ({ amount, small })),
  ),
  choices: [temperature, sweetness].map(({ chosen, customerChooses }) => ({ chosen, customerChooses })),
  syrup: sweetness.syrup,
  most: editor.milkTea && addOns.most,
  making: others.making,
  milkFoam: others.milkFoam,
  weight: others.weight,
})

describe('a drink that is opened and saved without a change stays the same', () => {
  it.each(drinksModels)('on a machine: %s', model => {
    const drink = drinkOf('machine', model, everyLane)
    fill(drink)
    const opened = drinkOf('machine', model, everyLane)
    readMachineDrink(opened, stored.machine(drink))
    expect(writeMachineDrink(opened)).toEqual(writeMachineDrink(drink))
    expect(opened.goods).toEqual({ ...drink.goods, rate: 83.33, smallPrice: drink.editor.milkTea ? '' : 9 })
    expect(served(opened)).toEqual(served(drink))
  })
  it.each(drinksModels)('in a plan: %s', model => {
    const drink = drinkOf('plan', model, everyLane)
    fill(drink)
    const opened = drinkOf('plan', model, everyLane)
    if (drink.editor.milkTea) {
      drink.goods.categoryId = 0
      readPlanMilkTea(opened, stored.planMilkTea(drink))
      expect(writePlanMilkTea(opened)).toEqual(writePlanMilkTea(drink))
    } else {
      readPlanCoffee(opened, stored.planCoffee(drink))
      expect(writePlanCoffee(opened)).toEqual(writePlanCoffee(drink))
    }
    expect(served(opened)).toEqual(served(drink))
  })
  it('even if the volumes of its lanes have changed', () => {
    const drink = drinkOf('machine', 'milkTeaI', everyLane)
    fill(drink)
    const opened = drinkOf(
      'machine',
      'milkTeaI',
      everyLane.map(one => ({ ...one, volume: one.volume + 1 })),
    )
    readMachineDrink(opened, stored.machine(drink))
    expect(writeMachineDrink(opened)).toEqual(writeMachineDrink(drink))
  })
})

it('saves the ids and names of all lanes that a recipe uses, even of lanes without a volume', () => {
  const drink = drinkOf('machine', 'milkTeaI', lanes(6, 7, 13))
  amounts(drink, { '06': 2, 13: 1 })
  const opened = drinkOf('machine', 'milkTeaI', [lane(6, { volume: 0 }), lane(7), lane(13, { volume: 0 })])
  readMachineDrink(opened, stored.machine(drink))
  expect(writeMachineDrink(opened)).toMatchObject({ channel_id: '106,113', channel_name: '06,13' })
})

/** Copies of a record, in each of which one part is empty or missing. */
function lacking<Stored extends object>(
  stored: Stored,
  empty: unknown,
): [part: string, empty: Stored, missing: Stored][] {
  return Object.entries(stored).flatMap(([name, part]: [string, unknown]) => {
    if (typeof part !== 'object' || !part) return []
    const others = Object.fromEntries(Object.entries(stored).filter(([other]) => other !== name))
    const inner = isRecord(part) ? lacking(part, empty) : []
    return [
      [name, { ...stored, [name]: empty }, others as Stored],
      ...inner.map(([at, ...both]): [string, Stored, Stored] => {
        const [one, other] = both.map(changed => ({ ...stored, [name]: changed }))
        return [`${name}.${at}`, one!, other!]
      }),
    ]
  })
}

describe.each([[null], [''], [[]]])('a part that is stored as %j counts as missing', empty => {
  const expectSame = <Stored extends object>(
    model: DrinksModel,
    stored: Stored,
    read: (drink: Drink, of: Stored) => void,
  ) => {
    const opened = (of: Stored) => {
      const drink = drinkOf('machine', model, everyLane)
      read(drink, of)
      return drink
    }
    const parts = lacking(stored, empty)
    expect(parts.length).toBeGreaterThan(4)
    for (const [part, emptied, missing] of parts) expect(opened(emptied), part).toEqual(opened(missing))
  }
  it.each<DrinksModel>(['milkTeaI', 'coffeeI', 'coffeeVIII'])('on a machine: %s', model => {
    const drink = drinkOf('machine', model, everyLane)
    fill(drink)
    expectSame(model, stored.machine(drink), readMachineDrink)
  })
  it('in plans', () => {
    const [milkTea, coffee] = (['milkTeaI', 'coffeeVIII'] as const).map(model => drinkOf('plan', model, everyLane))
    fill(milkTea!)
    fill(coffee!)
    expectSame('milkTeaI', stored.planMilkTea(milkTea!), readPlanMilkTea)
    expectSame('coffeeVIII', stored.planCoffee(coffee!), readPlanCoffee)
  })
})

it.each<DrinksModel>(['milkTeaI', 'coffeeI'])('keeps the tax, and a rate that is too high: %s', model => {
  const drink = drinkOf('machine', model, everyLane)
  fill(drink)
  drink.temperature.rates[0]!.rate = '150.00'
  const opened = drinkOf('machine', model, everyLane)
  readMachineDrink(opened, stored.machine(drink))
  const { goods_tax, temp } = writeMachineDrink(opened)
  expect([goods_tax, JSON.parse(temp)]).toMatchObject([6, { pre_set: { 0: { pre: '150.00' } } }])
})

it.each([undefined, null, ''])('sends 0 for a discount rate that is stored as %j', none => {
  const opened = drinkOf('machine', 'coffeeV', everyLane)
  readMachineDrink(opened, { ...stored.machine(drinkOf('machine', 'coffeeV', everyLane)), coll_rate: none as never })
  expect(writeMachineDrink(opened).rate).toBe(0)
})

it('keeps the picture on the foam if the stored drink has no `make`', () => {
  const drink = drinkOf('machine', 'coffeeV', everyLane)
  fill(drink)
  const { info, ...fields } = stored.machine(drink)
  const opened = drinkOf('machine', 'coffeeV', everyLane)
  readMachineDrink(opened, { ...fields, info: { ...info, make: undefined } })
  expect(writeMachineDrink(opened).stamp).toBe(1)
})

describe('the reduction rates of a coffee in a plan', () => {
  const over = lanes(5, 10, 14)
  const drink = drinkOf('plan', 'coffeeI', over)
  for (const row of drink.recipe.cold_big) setBase(drink, row, 9)
  for (const levels of [drink.temperature, drink.sweetness]) setLevel(drink, levels, levels.levels[0]!, 4)
  /** Lane 14 is reduced by as much as a temperature or sweetness adds. */
  const rates = { use_pre: 1, pre_set: [{ channel_name: '14', pre: '100.00' }] }
  const settings = stored.planCoffee(drink)
  const came: CoffeeDrinkSettings = {
    ...settings,
    temp_opt: { ...settings.temp_opt!, ...rates },
    sweet_opt: { ...settings.sweet_opt!, ...rates, pre_set: [{ channel_name: '14', pre: 100 }] },
  }
  const open = (over: readonly DrinkLane[]) => {
    const opened = drinkOf('plan', 'coffeeI', over)
    readPlanCoffee(opened, came)
    return opened
  }

  it('determine the reductions when the coffee is opened', () => {
    const opened = open(over)
    const off = [opened.temperature, opened.sweetness].map(({ levels }) => levels[0]!.reductions[0]!.amount)
    expect(off).toEqual([4, 4])
    expect(overflow(opened)).toEqual({ addOns: [], temperatures: [], sweetnesses: [] })
    setUseRates(opened, opened.temperature, false)
    expect(opened.temperature.levels[0]!.reductions[0]!.amount).toBe(0) // it couldn't be stored
  })
  it('are saved unchanged, or as the user has changed them', () => {
    // Lane 15 is new in the plan, and has no stored rate.
    expect(stored.planCoffee(open(lanes(5, 10, 14, 15)))).toMatchObject({ temp_opt: came.temp_opt, sweet_opt: came.sweet_opt }) // prettier-ignore
    const opened = open(over)
    setRate(opened, opened.temperature, 0, 50)
    expect(stored.planCoffee(opened).temp_opt).toMatchObject({ use_pre: 1, pre_set: [{ pre: '50.00' }] })
    expect(settings.temp_opt).not.toHaveProperty('use_pre') // saved before the user set any rates
  })
  it('are saved for a coffee that had none', () => {
    const [first, again] = [drinkOf('plan', 'coffeeI', over), drinkOf('plan', 'coffeeI', over)]
    readPlanCoffee(first, settings)
    setUseRates(first, first.sweetness, true)
    setRate(first, first.sweetness, 0, 50)
    readPlanCoffee(again, stored.planCoffee(first))
    expect(again.sweetness).toMatchObject({ useRates: true, rates: [{ rate: '50.00' }] })
    expect(again.sweetness.levels[0]!.reductions).toMatchObject([{ amount: 2 }])
    expect(again.temperature).toMatchObject({ useRates: false })
  })
})
