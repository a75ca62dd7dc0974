import { machineFamilies, screenKinds } from '@/domain/machineFamilies'
import { drinksModels, generationsOf, isCoffee, modelIds, type DrinksModel, type Model } from './models'
import type { Deployment } from './settings'
import { developmentMode } from '.'

/** The options of the machine filter's model column. The first one is for all models. */
const choices = (...ids: readonly number[]): readonly (number | '')[] => ['', ...ids]

/** A deployment's device table: the codes of families, screens and models. */
export function devicesOf(mode: Deployment['developmentMode']) {
  const ids = modelIds(mode)
  const { coffeeI, coffeeII, milkTeaI, milkTeaII, milkTeaIII, milkTeaIV, milkTeaV } = ids
  const all = (family: string) => generationsOf(family).map(generation => ids[(family + generation) as Model])
  const [coffeeMachine, milkTeaMachine] = [all('coffee'), all('milkTea')]
  return {
    ...machineFamilies,
    phoneCaseType: mode === 2 ? 17 : NaN, // NaN: no family code equals it
    ...screenKinds,
    ...ids,

    coffeeMachine,
    milkTeaMachine,
    milkTeaMachineI_III: [milkTeaI, milkTeaIII],
    milkTeaMachineII: [milkTeaII],
    milkTeaMachineIV: [milkTeaIV],
    milkTeaMachineV: [milkTeaV],
    coffeeMachineI: [coffeeI],
    coffeeMachineII: [coffeeII],
    // In spite of its name, this has milk tea III and IV, but not II.
    milkTeaI_IIAndcoffeeI_II: [milkTeaI, milkTeaIII, milkTeaIV, coffeeI, coffeeII],

    saleMachineNull: choices(screenKinds.isScreen, screenKinds.noScreen),
    freshMachineNullAndNegative: choices(...all('fresh'), -1), // -1: any other model
    iceCreamMachineNull: choices(...all('iceCream')),
    juiceMachineNull: choices(...all('juice')),
    milkTeaMachineNull: choices(...milkTeaMachine),
    riceMachineNull: choices(...all('rice')),
    coffeeMachineNull: choices(...coffeeMachine),
    shareCarMachineNull: choices(...all('shareCar')),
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

/** This deployment's device table. */
export const allMachineDev = devicesOf(developmentMode)

const { milkTeaType, coffeeType } = machineFamilies
export const familyOf = (model: DrinksModel): number => (isCoffee(model) ? coffeeType : milkTeaType)

const byId = new Map<unknown, DrinksModel>(drinksModels.map(model => [allMachineDev[model], model]))
/** Finds a milk-tea or coffee model by its id, which must be a number. */
export const drinksModel = (id: unknown): DrinksModel | undefined => byId.get(id)
