/*
 * Checks the rules that look up lanes by purpose, on models with a list of their own, on models
 * that fall back to a usual list and on models that mix no drinks. The tables hold written-out
 * lanes. One test instead puts together the lanes of a layout and compares them with those of a
 * machine in the test world, so the two must agree.
 */
import { describe, expect, it } from 'vitest'
import { allMachineDev } from '@/deployment/devices'
import { drinksModels } from '@/deployment/models'
import { storedLanes } from '../../../stand-in/answers/lanes'
import { makeWorld } from '../../../stand-in/world'
import { layoutOf } from './laneLayouts'
import * as rules from './laneRules'

const { freshI, iceCreamI, iceCreamII, iceCreamIII, juiceI } = allMachineDev
const { milkTeaI, milkTeaII, milkTeaIV, milkTeaV, milkTeaVII, milkTeaX } = allMachineDev
const { coffeeI, coffeeII, coffeeIII, coffeeVI, coffeeVII, coffeeVIII, coffeeIX } = allMachineDev
/**
 * No model has this number, so `layoutOf` returns an empty layout and the rules use their
 * defaults.
 */
const unknown = 999
// Families: 3 ice cream, 4 juice, 5 milk tea, 8 coffee, 15 and 18 french fries.

describe('the lanes of a model', () => {
  // Lanes are compared as one text, so their order counts too: `makeSort` must keep the order of
  // the layout. An empty text means no lanes. milkTeaII has no `noAddOn` and model 0 no layout, so
  // both show the usual "06 07 12 20-23".
  it.each([
    ['decChannel', milkTeaIV, '03 04 05 06 07 08 09 10 11 12 13 21 22'],
    ['decChannel', freshI, ''],
    ['decrementChannel', milkTeaII, '12 20 21 22 23'],
    ['decrementChannel', milkTeaV, ''],
    ['disableAddChannel', milkTeaII, '06 07 12 20 21 22 23'],
    ['disableAddChannel', milkTeaX, '06 07 08 12'],
    ['basicChannel', milkTeaVII, '11 12 13 14 15 16 17 18'],
    ['basicChannel', 0, '06 07 12 20 21 22 23'],
    ['syrupChannel', coffeeVII, '08 09 16'],
    ['makeSort', milkTeaI, '26 27 23 24 25 05 15 16 20 17 21 18 22 19 12 13 14 06 07 08 09 10 11'],
    ['makeSort', coffeeII, '05 12 13 14 15 16 17 18 19 00'],
    ['makeSort', unknown, ''],
    ['hasWaterChannel', coffeeVIII, '15 16 17'],
    ['hasMilkFoamChannel', coffeeIX, '08 09 10'],
  ] as const)('%s of %i: %s', (rule, model, lanes) => expect(rules[rule](model).join(' ')).toBe(lanes))

  it('include the lanes for water', () => {
    expect(rules.temperatureChannel(milkTeaI)).toEqual({ iceWater: '05', hotWater: '07', water: '08' })
    expect(rules.temperatureChannel(coffeeIII)).toEqual({ iceWater: '05', hotWater: '22', water: '' })
    expect(rules.temperatureChannel(freshI)).toBeUndefined()
  })
})

describe('each lane holds supplies or has its turn when a drink is made, on the model', () => {
  const world = makeWorld()
  const older = ['coffeeI', 'coffeeII', 'coffeeIV'] // have lanes that no drink uses
  it.each(drinksModels.filter(model => !older.includes(model)))('%s', name => {
    const model = allMachineDev[name]
    const machine = world.machines.find(({ machine_has_dev }) => machine_has_dev === model)!
    const supplies = Object.values(layoutOf(model).supplies!).flat()
    // Sorted as numbers, since the default sort would put 10 before 2. For milkTeaIV, supplies 1
    // and 2 and the steps 03 to 22 give 1 to 22. A lane that is missing, or that is both a supply
    // and a step, makes the comparison fail.
    const used = [...supplies, ...rules.makeSort(model).map(Number)].sort((one, other) => one - other)
    expect(used).toEqual(storedLanes(world, machine.machine_id).map(({ channel_name }) => Number(channel_name)))
  })
})

// A model without `recipe` starts at the usual lane of its family, 5 for coffee and 6 for milk
// tea, and 999 stands for no upper limit.
describe('the lanes that the recipe of a drink lists', () => {
  it.each([
    [8, coffeeVII, 10, 15],
    [8, coffeeIII, 5, 999],
    [8, milkTeaV, 5, 999], // a milk-tea model in the coffee family counts as unknown
    [5, milkTeaV, 8, 999],
    [5, unknown, 6, 999],
    [3, iceCreamI, 0, 999],
  ])('family %i, model %i: %i to %i', (family, model, min, max) =>
    expect(rules.getRecipeChannel(family, model)).toEqual({ min, max }),
  )
})

describe('lanes whose portions have a volume', () => {
  it.each([
    [3, iceCreamII, '02 07', '01 08'],
    [3, iceCreamI, '', '02 07'],
    [3, iceCreamIII, '', '02 07'],
    [5, milkTeaVII, '03', '02'],
    [5, unknown, '05', '04'],
    [8, coffeeI, '06', '05'],
    [8, coffeeVI, '03 05', '02 04'],
    [8, coffeeVIII, '05 07', '04 06'],
    [8, unknown, '05', '04'],
    [4, juiceI, '', '05'],
    [8, coffeeVI, '', '05,07'], // one value that names several lanes
  ])('family %i, model %i: "%s", but not "%s"', (family, model, have, lack) => {
    // "05,07" becomes NaN as a number, which fails each comparison, so several lanes count as
    // having no volume.
    const has = (lane: string) => rules.isVolumeChannel(family, model, lane)
    // An empty `have` leaves no lanes to check, so this line then passes and only `lack` is
    // tested.
    expect(have.split(' ').filter(Boolean).map(has)).not.toContain(false)
    expect(lack.split(' ').map(has)).not.toContain(true)
  })
})

it('finds the lane for beans on coffee machines, and none on others', () => {
  const lanes = ['03', '04', 6] as const
  // Lanes are compared as numbers, so '04' matches 4, and both texts and numbers are accepted.
  expect(lanes.map(lane => rules.isBeansChannel(8, coffeeVI, lane))).toEqual([false, true, false])
  expect(lanes.map(lane => rules.isBeansChannel(8, coffeeVIII, lane))).toEqual([false, false, true])
  expect(lanes.map(lane => rules.isBeansChannel(5, coffeeVI, lane))).toEqual([false, false, false])
  expect(rules.isBeansChannel(8, coffeeI, '')).toBe(false)
})

it('finds the lanes for sauces on french-fries machines, and the heated lanes on noodle machines', () => {
  expect([1, 15, 18].map(family => rules.getSauceChannel(family)[0])).toEqual([undefined, 121, 11])
  // Lanes 1 to 18 aren't heated, and one of them is enough to make the answer false for the whole
  // list.
  const heated = [['19'], ['19', '24'], ['19', '05'], ['18']].map(rules.isHotNoodleChannel)
  expect(heated).toEqual([true, true, false, false])
  expect(rules.isHotNoodleChannel('19')).toBe(true)
})
