import { describe, expect, it } from 'vitest'
import { makeWorld } from '../../stand-in/world'
import { allMachineDev, devicesOf, drinksModel, familyOf } from './devices'
import { drinksModels } from './models'

describe('the device table has the ids of deployment', () => {
  it.each([
    { mode: 1, coffeeIV: 1152, milkTeaX: 1171, iceCreamIII: 1139, riceII: 1169, shareCarI: 511, phoneCaseType: NaN },
    { mode: 2, coffeeIV: 194, milkTeaX: 208, iceCreamIII: 204, riceII: 207, shareCarI: 138, phoneCaseType: 17 },
    { mode: 3, coffeeIV: 1152, milkTeaX: 1171, iceCreamIII: 1139, riceII: 1169, shareCarI: 511, phoneCaseType: NaN },
    { mode: 4, coffeeIV: 1712, milkTeaX: 2044, iceCreamIII: 1634, riceII: 1983, shareCarI: 511, phoneCaseType: NaN },
    { mode: 5, coffeeIV: 1712, milkTeaX: 2044, iceCreamIII: 1634, riceII: 2168, shareCarI: 511, phoneCaseType: NaN },
  ] as const)('$mode', ({ mode, ...models }) => expect(devicesOf(mode)).toMatchObject(models))
})

it('has groups of milk tea and coffee models', () => {
  expect(devicesOf(2)).toMatchObject({
    milkTeaMachineI_III: [112, 130],
    milkTeaI_IIAndcoffeeI_II: [112, 130, 170, 126, 139],
  })
  expect(allMachineDev).toMatchObject({ milkTeaMachineI_III: [203, 475], milkTeaMachineII: [306] })
})

it('offers coffee X (221) as the tenth coffee model in every deployment', () => {
  // Position 0 stands for all models.
  const last = ([1, 2, 3, 4, 5] as const).map(mode => devicesOf(mode).coffeeMachineNull[10])
  expect(last).toEqual([221, 221, 221, 221, 221])
})

it('finds each model that mixes drinks among the machines of the example data', () => {
  const models = makeWorld().machines.flatMap(({ machine_has_type, machine_has_dev }) => {
    const model = drinksModel(machine_has_dev)
    return model && familyOf(model) === machine_has_type ? model : []
  })
  expect(drinksModels.filter(model => !models.includes(model))).toEqual([])
})
