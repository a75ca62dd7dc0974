// Every operator platform numbers the models of its machines by itself.
import { machineFamilies, screenKinds } from '@/domain/machineFamilies'
import type { Deployment } from './settings'
import { developmentMode } from '.'

/** The generations of a machine family, in their order. */
export const generations = ['I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX', 'X'] as const

interface Models {
  coffee: readonly number[]
  milkTea: readonly number[]
  iceCream: readonly number[]
  rice: readonly number[]
  shareCar: readonly number[]
}

const four: Models = {
  coffee: [445, 512, 946, 1712, 2144, 2148, 2145, 2194, 2210, 221],
  milkTea: [203, 306, 475, 170, 958, 1089, 1139, 1309, 1302, 2044],
  iceCream: [15, 20, 1634],
  rice: [415, 1983],
  shareCar: [511],
}
const one: Models = {
  coffee: [445, 512, 946, 1152, 1178, 1161, 1179, 1189, 1191, 221],
  milkTea: [203, 306, 475, 170, 958, 1032, 1050, 1119, 1116, 1171],
  iceCream: [15, 20, 1139],
  rice: [415, 1169],
  shareCar: [511],
}
const models: Record<Deployment['developmentMode'], Models> = {
  1: one,
  2: {
    coffee: [126, 139, 175, 194, 205, 206, 209, 217, 220, 221],
    milkTea: [112, 113, 130, 170, 180, 187, 190, 192, 193, 208],
    iceCream: [15, 19, 204],
    rice: [123, 207],
    shareCar: [138],
  },
  3: one, // has no numbers of its own, and shares its image server with 1
  4: four,
  5: {
    ...four,
    coffee: [445, 512, 946, 1712, 2169, 2170, 2171, 2172, 2175, 221],
    rice: [415, 2168],
  },
}

/** `coffeeI`, `coffeeII` ... with their ids. */
const named = <Family extends string, const Generation extends string>(
  family: Family,
  of: readonly Generation[],
  ids: readonly number[],
) =>
  Object.fromEntries(of.map((generation, i) => [family + generation, ids[i]])) as Readonly<
    Record<`${Family}${Generation}`, number>
  >

/** What the positions of the filter's model column stand for; position 0 is every model. */
const choices = (...ids: readonly number[]): readonly (number | '')[] => ['', ...ids]

/** The device table of a deployment: family codes, screen kinds, named models, groups of models, filter lists. */
export function devicesOf(mode: Deployment['developmentMode']) {
  const { coffee, milkTea, iceCream, rice, shareCar } = models[mode]
  const coffees = named('coffee', generations, coffee)
  const milkTeas = named('milkTea', generations, milkTea)
  const { coffeeI, coffeeII } = coffees
  const { milkTeaI, milkTeaII, milkTeaIII, milkTeaIV, milkTeaV } = milkTeas
  // Only deployment 2 sells a tenth coffee machine; elsewhere its id is known but not offered.
  const coffeeMachine = mode === 2 ? coffee : coffee.slice(0, 9)
  return {
    ...machineFamilies,
    phoneCaseType: mode === 2 ? 17 : NaN, // NaN: no family code equals it
    ...screenKinds,

    ...coffees,
    ...milkTeas,
    ...named('iceCream', ['I', 'II', 'III'], iceCream),
    freshI: 6,
    freshII: 7,
    juiceI: 10,
    juiceII: 11,
    ...named('rice', ['I', 'II'], rice),
    ...named('shareCar', ['I'], shareCar),

    coffeeMachine,
    milkTeaMachine: milkTea,
    milkTeaMachineI_III: [milkTeaI, milkTeaIII],
    milkTeaMachineII: [milkTeaII],
    milkTeaMachineIV: [milkTeaIV],
    milkTeaMachineV: [milkTeaV],
    coffeeMachineI: [coffeeI],
    coffeeMachineII: [coffeeII],
    milkTeaI_IIAndcoffeeI_II: [milkTeaI, milkTeaIII, milkTeaIV, coffeeI, coffeeII],

    saleMachineNull: choices(screenKinds.isScreen, screenKinds.noScreen),
    freshMachineNullAndNegative: choices(6, 7, -1),
    iceCreamMachineNull: choices(...iceCream),
    juiceMachineNull: choices(10, 11),
    milkTeaMachineNull: choices(...milkTea),
    riceMachineNull: choices(...rice),
    coffeeMachineNull: choices(...coffeeMachine),
    shareCarMachineNull: choices(...shareCar),
    pizzaMachineNull: choices(),
    diyMilkTeaMachineNull: choices(),
    yogurtMachineNull: choices(),
    noodleMachineNull: choices(),
    cottonCandyMachineNull: choices(),
    frenchFriesMachineNull: choices(),
    hamburgerMachineNull: choices(),
    frenchFriesSodaWaterMachineNull: choices(),
  }
}

/** The device table of this deployment. */
export const allMachineDev = devicesOf(developmentMode)
