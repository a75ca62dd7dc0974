/*
 * Checks how the amounts of a drink depend on each other: reductions on the recipe and the rates,
 * `addOns.most` on the add-ons, and the steps of the making on what has an amount. It also covers
 * the checks that look for overflow, missing volumes and gaps before a save. `drinkOf` builds a
 * drink from a context, a model and some lanes. The setters change that drink in place, so within
 * a test the order of calls matters, and later expectations build on earlier ones.
 */
import { describe, expect, it } from 'vitest'
import type { LevelPreset } from '@/api/recipes'
import type { DrinksModel } from '@/deployment/models'
import { mostAddOns, offersAddOns } from './addOns'
import {
  canReduce,
  chooseSyrup,
  presetSweetness,
  presetTemperature,
  setAddOn,
  setBase,
  setLevel,
  setRate,
  sweetnessBounds,
  setUseRates,
} from './amounts'
import { gapQuestion, lanesWithoutVolume, overflow } from './checks'
import { chooseTemperature, makePlainCoffee, needsTemperatures, temperatureChoices, temperaturePlace } from './choices'
import type { Context } from './editors'
import { drinkOf, lane, lanes } from './testDrinks'

/**
 * Sizes left out are 0. Copying a 0 clears the level, except that of a hot drink, which keeps its
 * amount.
 */
const preset = (size: number, size1 = 0, size2 = 0, size3 = 0, size4 = 0): LevelPreset => ({
  machine_dev: 0,
  title: '',
  size,
  size1,
  size2,
  size3,
  size4,
})

describe('the reductions of a recipe', () => {
  /** `base`: 9 portions of lane 07. `level`: a temperature, which adds ice. `reduction`: what it takes off lane 07 in return. */
  function milkTea() {
    const drink = drinkOf('machine', 'milkTeaI', lanes(5, 7, 13))
    const [base] = drink.recipe.cold_big // lane 07: this model's recipes don't list lane 05
    setBase(drink, base!, 9)
    const [level] = drink.temperature.levels
    return { drink, base: base!, level: level!, reduction: level!.reductions[0]! }
  }
  // With `useRates` off, `setBase` only caps a typed reduction at the new base: 9 stays 9 under a
  // base of 10, and becomes 1 under a base of 1.
  it("shrink with the recipe, but don't grow with it", () => {
    const { drink, base, reduction } = milkTea()
    reduction.amount = 9
    setBase(drink, base, 10)
    expect(reduction.amount).toBe(9)
    setBase(drink, base, 1)
    expect(reduction.amount).toBe(1)
  })
  it('are calculated from the rates only while `useRates` is on', () => {
    const { drink, base, level, reduction } = milkTea()
    // This only stores the rate. While `useRates` is off, the 4 portions added next take nothing
    // off the recipe.
    setRate(drink, drink.temperature, 0, 50)
    setLevel(drink, drink.temperature, level, 4)
    expect(reduction.amount).toBe(0)
    // Turning the rates on recalculates at once: 50% of 4 portions is 2.
    setUseRates(drink, drink.temperature, true)
    expect(reduction.amount).toBe(2)
    // 50% of 20 would be 10, but the recipe has only 9 to give. Once the base is 12, the full 10
    // fits.
    setLevel(drink, drink.temperature, level, 20)
    expect(reduction.amount).toBe(9)
    setBase(drink, base, 12)
    expect(reduction.amount).toBe(10)
    // Rates are held between 0 and 100 and stored as text with two decimals, so -30 counts as 0
    // and 1000 becomes "100.00".
    setRate(drink, drink.temperature, 0, -30)
    expect(reduction.amount).toBe(0)
    setRate(drink, drink.temperature, 0, 30)
    expect(reduction.amount).toBe(6)
    setRate(drink, drink.temperature, 0, 1000)
    expect(drink.temperature.rates[0]!.rate).toBe('100.00')
    setRate(drink, drink.temperature, 0, 30)
    // On a machine, the last calculated amount stays when the rates are turned off, and then
    // counts as typed. The 6 comes from 30% of 20, and adding only 4 no longer changes it.
    setUseRates(drink, drink.temperature, false)
    setLevel(drink, drink.temperature, level, 4)
    expect(reduction.amount).toBe(6)
  })
  it('are impossible if the recipe has nothing to reduce, or is plain coffee', () => {
    const { drink, base } = milkTea()
    expect(canReduce(drink)).toBe(true)
    setBase(drink, base, 0)
    expect(canReduce(drink)).toBe(false)
    const coffee = drinkOf('machine', 'coffeeII', lanes(12))
    setBase(coffee, coffee.recipe.cold_big[0]!, 2)
    expect(canReduce(coffee)).toBe(true)
    makePlainCoffee(coffee, true)
    expect(canReduce(coffee)).toBe(false)
  })
  it("are impossible in plans that can't store them", () => {
    const able = (['machine', 'plan'] as const).map(context => {
      const drink = drinkOf(context, 'milkTeaII', lanes(6, 7, 8, 9, 10, 11, 12, 13))
      // The recipe is filled in both contexts, so that the plan's `false` doesn't just come from
      // an empty recipe.
      for (const row of drink.recipe.cold_big) setBase(drink, row, 2)
      return canReduce(drink)
    })
    expect(able).toEqual([true, false])
  })
})

describe('add-ons', () => {
  // Where amounts are summed, 0.5 + 1.2 = 1.7 allows 2. In binary, 0.1 + 2.7 + 0.2 comes out just
  // above 3 and would round up to 4, if the sum weren't first cut to one decimal. Where kinds are
  // counted, 0.5, 1.2 and 3 allow 3, whatever they add up to.
  it.each([
    ['the sum of all amounts, rounded up', 'milkTeaI', [0.5, 1.2], 2],
    ['the sum of all amounts, even if it is inexact in binary', 'milkTeaI', [0.1, 2.7, 0.2], 3],
    ['the number of kinds, on some models', 'milkTeaVI', [0.5, 1.2, 3], 3],
    ['1, even if no add-on has an amount', 'milkTeaVI', [], 1],
  ] as const)('a customer can take at most %s', (_, model, amounts, most) => {
    const drink = drinkOf('machine', model, lanes(13, 14, 15))
    amounts.forEach((amount, n) => (drink.addOns.levels[n]!.amount = amount))
    expect(mostAddOns(drink)).toBe(most)
  })
  it('lower `addOns.most` if a changed amount makes it too high', () => {
    const drink = drinkOf('machine', 'milkTeaVI', lanes(13, 14))
    drink.addOns.most = 2
    // Only one of the two kinds has an amount now, so the limit drops from 2 to 1. `setAddOn` can
    // only lower `most`; it doesn't raise it when amounts are added.
    setAddOn(drink, drink.addOns.levels[0]!, 1)
    expect(drink.addOns.most).toBe(1)
  })
  it.each([
    ['machine', [6, 8, 12], false], // goods in lane 08 allow add-ons in plans, but not on this machine
    ['plan', [6, 8, 12], true],
    ['machine', [8, 13], true],
  ] as const)('are offered for a %s with goods in lanes %j: %s', (context, over, offered) =>
    expect(offersAddOns(drinkOf(context, 'milkTeaI', lanes(...over)))).toBe(offered),
  )
})

describe('the amounts of syrup', () => {
  it('are whole portions for the second syrup, and at most 6', () => {
    const drink = drinkOf('machine', 'milkTeaI', [lane(6), lane(12, { volume: 2 })])
    const { levels } = drink.sweetness
    Object.assign(levels[0]!, { amount: 7.3 })
    Object.assign(levels[1]!, { amount: 2.1 })
    expect(sweetnessBounds(drink)).toEqual({ step: 0.1, max: 25.5 })
    // 7.3 rounds up to 8 and is then cut to 6, while 2.1 becomes 3. The levels also take over the
    // volume of lane 12, which the preset below needs.
    chooseSyrup(drink, '12') // rounds up
    expect(levels.map(({ amount, volume }) => [amount, volume])).toEqual([[6, 2], [3, 2], [0, 2], [0, 2]]) // prettier-ignore
    expect(sweetnessBounds(drink)).toEqual({ step: 1, max: 6 })
    // At 2 ml a portion, 11 ml is 5.5 portions and becomes 5; 30 ml is 15 and is cut to 6.
    presetSweetness(drink, preset(11, 30)) // converts ml to portions, and rounds down
    expect(levels.map(({ amount }) => amount)).toEqual([5, 6, 0, 0])
  })
  it('stay as they are for the second syrup of models that need no whole portions', () => {
    const drink = drinkOf('machine', 'milkTeaVI', lanes(6, 7))
    drink.sweetness.levels[0]!.amount = 2.1
    chooseSyrup(drink, '07')
    expect(drink.sweetness.levels[0]!.amount).toBe(2.1)
  })
  it.each([
    ['machine', 'milkTeaX'],
    ['plan', 'coffeeIX'],
    ['plan', 'coffeeX'],
  ] as const)('are tenths of a portion in a %s for %s', (context, model) =>
    expect(sweetnessBounds(drinkOf(context, model, lanes(5, 6)))).toEqual({ step: 0.1, max: 25.5 }),
  )
  it('are tenths of a portion for the first syrup, when a preset in ml is copied', () => {
    const drink = drinkOf('machine', 'milkTeaI', [lane(6, { volume: 4 }), lane(12)])
    // At 4 ml a portion, 11 ml is 2.75 and becomes 2.7, and 300 ml is 75 and is cut to 25.5. The
    // last level stays 0 although the preset has 8 ml for it, because `sweetLevels` leaves it out.
    presetSweetness(drink, preset(11, 300, 8, 8))
    expect(drink.sweetness.levels.map(({ amount }) => amount)).toEqual([2.7, 25.5, 2, 0])
  })
})

describe('a lane that a stored making order lacks', () => {
  /** A stored order names only these lanes. */
  function made(context: Context, model: DrinksModel, order: string) {
    const drink = drinkOf(context, model, lanes(3, 4, 5, 6, 7, 10, 11, 12, 13, 14))
    // Filtering keeps the drink's own order of steps, so `order` only says which lanes remain, not
    // how they are arranged.
    drink.making.order = drink.making.order.filter(({ name }) => order.split(' ').includes(name))
    const steps = () => drink.making.order.map(({ name }) => name).join(' ')
    const give = (name: string, amount: number) =>
      setBase(
        drink,
        drink.recipe.cold_big.find(row => row.lane.name === name)!,
        amount,
      )
    return { drink, steps, give }
  }
  // A new step goes before the last one of the model, here 00 or 04. If the stored order lacks
  // that one too, as in the first row, the new step goes to the end.
  it.each<[Context, DrinksModel, before: string, after: string]>([
    ['plan', 'milkTeaI', '05 12', '05 12 10'],
    ['plan', 'coffeeI', '11 00', '11 10 00'],
    ['plan', 'coffeeIV', '11 00', '11 10 00'],
    ['machine', 'coffeeVI', '05 07 04', '05 07 10 04'], // 04 has the beans
  ])('joins once it gets an amount, before the coffee: %s, %s', (context, model, before, after) => {
    const { steps, give } = made(context, model, before)
    // An amount of 0 adds no step. Of the two calls below, the first adds it and the second finds
    // it there, so it isn't listed twice.
    give('10', 0)
    expect(steps()).toBe(before)
    give('10', 2)
    give('10', 3)
    expect(steps()).toBe(after)
  })
  it('joins for an add-on, for ice and for a syrup', () => {
    const { drink, steps } = made('plan', 'milkTeaI', '10')
    setAddOn(drink, drink.addOns.levels[0]!, 1)
    setLevel(drink, drink.temperature, drink.temperature.levels[0]!, 1)
    setLevel(drink, drink.sweetness, drink.sweetness.levels[0]!, 1)
    expect(steps()).toBe('10 13 05 06')
    // The first sweetness keeps its 1 portion but now takes it from lane 12, so that lane joins.
    // The step of the former syrup, 06, isn't removed.
    chooseSyrup(drink, '12')
    expect(steps()).toBe('10 13 05 06 12')
  })
})

describe('temperatures', () => {
  it.each([
    ['milkTeaI', [3, 2.9, 25.5, 1, 2]],
    ['coffeeII', [3, 2.9, 25.5, 7, 2]],
    ['milkTeaVI', [3, 2.9, 25.5, 7, 7]],
    ['milkTeaII', [3, 2.9, 25.5, 7, 7]], // has no lane for hot water
  ] as const)('copies from a preset only the amounts that %s uses, and keeps the others', (model, amounts) => {
    const drink = drinkOf(
      'machine',
      model,
      lanes(5, 7, 8, 30).map(one => ({ ...one, volume: 10 })),
    )
    // No size in the preset converts to 7 portions, so a 7 in the result marks a level that was
    // left alone.
    for (const level of drink.temperature.levels) level.amount = 7
    presetTemperature(drink, preset(29.95, 29.8, 300, 10, 20)) // 2.995 portions become 3, but 2.98 become 2.9
    expect(drink.temperature.levels.map(({ amount }) => amount)).toEqual(amounts)
  })
  it('keeps the amount of a hot drink if the preset has none, or if its lane gives no ml', () => {
    const amounts = [10, 0].map(volume => {
      const drink = drinkOf('machine', 'milkTeaI', [lane(5), lane(7, { volume })])
      for (const level of drink.temperature.levels) level.amount = 4
      // The first drink has a volume but gets 0 ml, the second gets 20 ml but has no volume. Both
      // come to 0 portions, which overwrites the 4 in the other levels but not in the hot one.
      presetTemperature(drink, preset(0, 0, 0, 0, volume ? 0 : 20))
      return drink.temperature.levels.map(({ amount }) => amount)
    })
    expect(amounts).toEqual([[0, 0, 0, 0, 4], [0, 0, 0, 0, 4]]) // prettier-ignore
  })
  it('stores the default as a position among the choices for milk tea, and as a temperature for coffee', () => {
    const milkTea = drinkOf('machine', 'milkTeaVI', [])
    const coffee = drinkOf('machine', 'coffeeVI', [])
    // `chooseTemperature` takes a position. On this milk tea, position 3 is temperature 4, so the
    // stored number alone doesn't tell the temperature: read it through `temperaturePlace` and
    // `temperatureChoices`.
    chooseTemperature(milkTea, 3)
    chooseTemperature(coffee, 1)
    expect([milkTea, coffee].map(drink => drink.temperature.chosen)).toEqual([3, 4])
    expect([milkTea, coffee].map(drink => temperatureChoices(drink)[temperaturePlace(drink)])).toEqual([4, 4])
  })
  it('switches to hot for plain coffee, and back to normal ice', () => {
    const drink = drinkOf('machine', 'coffeeII', [])
    makePlainCoffee(drink, true)
    expect([drink.temperature.chosen, temperatureChoices(drink)]).toEqual([4, [0, 4]])
    // The switch back is needed because 4 isn't among the choices [0, 1, 2] of other coffee, and
    // the drink would be left with a default that can't be shown.
    makePlainCoffee(drink, false)
    expect([drink.temperature.chosen, temperatureChoices(drink)]).toEqual([0, [0, 1, 2]])
  })
  it.each([
    ['hot', 'milkTeaI', true],
    ['hot', 'milkTeaVI', true],
    ['at room temperature', 'milkTeaIII', true],
    ['at room temperature', 'milkTeaX', false],
  ] as const)('have amounts for a drink that is always %s, on %s: %s', (_, model, needed) => {
    const drink = drinkOf('machine', model, [])
    // Position 3 is hot on some models and room temperature on others. The first value of a row
    // names which, and is used only in the title.
    chooseTemperature(drink, 3)
    expect(needsTemperatures(drink)).toBe(needed)
    // Once customers may choose, they can pick a temperature with an amount, whatever the default
    // is.
    drink.temperature.customerChooses = true
    expect(needsTemperatures(drink)).toBe(true)
  })
})

describe('the add-ons, temperatures and sweetnesses that overflow the cup', () => {
  /** The first add-on, temperature and sweetness add 2 portions each. `base`: the portions of every lane in the recipe. */
  const added = (model: 'milkTeaI' | 'milkTeaVI' | 'coffeeI', base: number) => {
    const drink = drinkOf('machine', model, lanes(5, 6, 7, 10, 13, 14))
    for (const row of drink.recipe.cold_big) setBase(drink, row, base)
    // The amounts are written directly and not with `setLevel`, so the reductions stay as they
    // were and nothing makes up for the 2 portions.
    for (const levels of [drink.addOns, drink.temperature, drink.sweetness])
      for (const level of levels.levels.slice(0, 1)) level.amount = 2
    return drink
  }
  it('are all that add more than they take off the recipe', () => {
    const drink = added('milkTeaI', 5)
    const found = overflow(drink)
    expect(found.addOns.map(addOn => addOn.lane.name)).toEqual(['13'])
    expect(found).toMatchObject({ temperatures: [0], sweetnesses: [0] })
    // Each level now takes off the 2 portions that it adds, so the cup is no fuller than with the
    // recipe alone.
    for (const levels of [drink.addOns, drink.temperature, drink.sweetness]) levels.levels[0]!.reductions[0]!.amount = 2
    expect(overflow(drink)).toEqual({ addOns: [], temperatures: [], sweetnesses: [] })
  })
  it('include the sweetness of a coffee with nothing to reduce, but not that of a milk tea', () => {
    expect(overflow(added('milkTeaI', 0))).toMatchObject({ temperatures: [0], sweetnesses: [] })
    expect(overflow(added('coffeeI', 0))).toMatchObject({ temperatures: [0], sweetnesses: [0] })
  })
  it('include none that the editor hides', () => {
    const coffee = drinkOf('machine', 'coffeeII', lanes(5, 30))
    presetTemperature(coffee, preset(0, 0, 0, 0, 20))
    // Makes sure that the hot level does have an amount. It is then missing from the result
    // because this coffee doesn't offer hot, not because it adds nothing.
    expect(coffee.temperature.levels[4]!.amount).toBe(4)
    const alwaysWarm = added('coffeeI', 5)
    alwaysWarm.temperature.chosen = 3
    const unsweetened = added('milkTeaI', 5)
    unsweetened.sweetness.chosen = 3
    const withoutGoods = added('milkTeaI', 5)
    withoutGoods.addOns.levels[0]!.lane.goods = 0
    expect([coffee, alwaysWarm, unsweetened, withoutGoods].map(one => overflow(one))).toMatchObject([
      { temperatures: [] },
      { temperatures: [], sweetnesses: [0] },
      { temperatures: [0], sweetnesses: [] },
      { temperatures: [0], addOns: [] },
    ])
    // With the choice open, a customer can still take the first sweetness, so its 2 portions count
    // again although the default is unsweetened.
    unsweetened.sweetness.customerChooses = true
    expect(overflow(unsweetened).sweetnesses).toEqual([0])
  })
  it('are none that overflow as stored, unless they add still more', () => {
    const stored = added('coffeeI', 5)
    // A second drink is built because `setLevel` changes it in place; a shared one would be
    // compared with itself. Equal amounts aren't reported, but 2.1 portions of syrup against the
    // stored 2 are.
    const drink = added('coffeeI', 5)
    expect(overflow(drink, stored)).toEqual({ addOns: [], temperatures: [], sweetnesses: [] })
    setLevel(drink, drink.sweetness, drink.sweetness.levels[0]!, 2.1)
    expect(overflow(drink, stored)).toMatchObject({ temperatures: [], sweetnesses: [0] })
  })
  it('are none on models that require no reductions, nor for plain coffee', () => {
    const coffee = added('coffeeI', 5)
    // Only the flag is set. `makePlainCoffee` would also switch the temperature to hot, and that
    // could hide the ice by itself.
    coffee.plainCoffee = true
    for (const drink of [added('milkTeaVI', 5), coffee])
      expect(overflow(drink)).toEqual({ addOns: [], temperatures: [], sweetnesses: [] })
  })
})

describe('the lanes whose amounts would be stored as 0 ml', () => {
  const flat = (...numbers: number[]) => numbers.map(number => lane(number, { volume: 0 }))
  // The expected names come in the order recipe, temperature, sweetness. Of the recipe, only lanes
  // 07 and 13 get amounts, so 05 and 06, or 10 on the coffee machine, are there for their ice or
  // syrup.
  it.each<[Context, DrinksModel, string[]]>([
    ['machine', 'milkTeaI', ['07', '05', '06']], // lane 13 is dosed in whole portions, which are stored as such
    ['plan', 'milkTeaI', ['07', '05', '06']],
    ['plan', 'milkTeaVI', ['07', '13']], // its plans store the amounts of temperatures and sweetnesses in portions
    ['machine', 'coffeeI', ['13', '10']], // lane 05 never has a volume
    ['machine', 'coffeeIV', []], // stores portions
  ])('are those without a volume, in a %s for %s: %j', (context, model, expected) => {
    const drink = drinkOf(context, model, flat(5, 6, 7, 10, 13))
    // A missing volume does no harm while nothing is dosed from the lane.
    expect(lanesWithoutVolume(drink)).toEqual([])
    for (const row of drink.recipe.cold_big) if (['07', '13'].includes(row.lane.name)) row.amount = 2
    for (const { levels } of [drink.temperature, drink.sweetness]) levels[0]!.amount = 2
    expect(lanesWithoutVolume(drink).map(({ name }) => name)).toEqual(expected)
  })
  it("don't include the lane of a syrup that is stored in portions, or that the drink never has", () => {
    const drink = drinkOf('machine', 'milkTeaI', flat(6, 12))
    drink.sweetness.levels[0]!.amount = 2
    chooseSyrup(drink, '12')
    expect(lanesWithoutVolume(drink)).toEqual([])
    // The 2 portions survive both changes of syrup, so lane 06 is reported as soon as it is the
    // syrup again.
    chooseSyrup(drink, '06')
    expect(lanesWithoutVolume(drink)).toHaveLength(1)
    // A drink that is always unsweetened never uses the syrup, so its amount no longer matters.
    // The fixed temperature below works the same way.
    drink.sweetness.chosen = 3
    expect(lanesWithoutVolume(drink)).toEqual([])
    const alwaysWarm = drinkOf('machine', 'milkTeaX', flat(5))
    alwaysWarm.temperature.levels[0]!.amount = 2
    expect(lanesWithoutVolume(alwaysWarm)).toHaveLength(1)
    alwaysWarm.temperature.chosen = 3
    expect(lanesWithoutVolume(alwaysWarm)).toEqual([])
  })
})

describe('a save asks', () => {
  const [empty, unpriced] = ['own.drink.isEmpty', 'own.drink.lacksSmallPrice']
  const drink = (model: DrinksModel, amount = 0, context: Context = 'machine') => {
    const one = drinkOf(context, model, lanes(5, 6, 10, 13))
    // Only the first lane of the large cold cup gets the amount. With the default of 0, the whole
    // drink counts as empty.
    one.recipe.cold_big[0]!.amount = amount
    return one
  }
  it('whether to sell an empty milk tea, unless it was already on sale', () => {
    const disabled = drink('milkTeaVI')
    disabled.goods.disabled = true
    const [onlyWater, onlySyrup] = [drink('milkTeaVI'), drink('milkTeaVI')]
    // Hot water alone, or syrup alone, is enough for a drink not to be empty.
    onlyWater.temperature.levels[4]!.amount = 1
    onlySyrup.sweetness.levels[0]!.amount = 1
    const plans = (['milkTeaI', 'milkTeaVI'] as const).map(model => drink(model, 0, 'plan'))
    expect([drink('milkTeaVI'), ...plans].map(one => gapQuestion(one))).toEqual([empty, empty, empty])
    expect([disabled, onlyWater, onlySyrup, drink('coffeeV')].filter(one => gapQuestion(one))).toEqual([])
    // The question is left out only if the stored drink was both empty and on sale. One with a
    // recipe, or one that was disabled, doesn't count as a consent to sell it empty.
    const stored = [drink('milkTeaVI', 2), disabled, drink('milkTeaVI')]
    expect(stored.map(one => gapQuestion(drink('milkTeaVI'), one))).toEqual([empty, empty, undefined])
  })
  it('whether to sell a small cup that has a recipe without a price, unless it was stored so', () => {
    const [small, priced] = [drink('coffeeV'), drink('coffeeV')]
    priced.goods.smallPrice = 9
    expect(gapQuestion(small, priced)).toBeUndefined() // it has no recipe
    for (const one of [small, priced]) one.recipe.hot_small[0]!.amount = 2
    // The third stored drink lacks a price too, but it had no small recipe, so the gap is new and
    // the question is asked. Only the last one had the same gap already.
    const stored = [undefined, priced, drink('coffeeV'), small]
    expect(stored.map(one => gapQuestion(small, one))).toEqual([unpriced, unpriced, unpriced, undefined])
    expect(gapQuestion(priced)).toBeUndefined()
    small.goods.disabled = true
    expect(gapQuestion(small)).toBeUndefined()
    const [cold, onlyWater] = [drink('coffeeVII'), drink('coffeeVII')]
    cold.recipe.cold_small[0]!.amount = 2
    // Water counts as a recipe for the small cup, even if no lane has an amount.
    onlyWater.recipe.hot_small[0]!.water = 2
    expect([cold, onlyWater].map(one => gapQuestion(one))).toEqual([unpriced, unpriced])
  })
})
