import { allMachineDev } from '@/deployment/devices'
import { generationsOf } from '@/deployment/models'
import { sameId } from '@/domain/records'
import { phrase, t, type TextKey } from '@/language'
import type { FilterOption, FilterValue } from '@/ui/filter/filterRows'

const { isScreen, noScreen, freshI, freshII, juiceI, juiceII, phoneCaseType } = allMachineDev

/** A family of machines. */
interface Kind {
  name: TextKey
  /** The names of its models, in the order of the filter's model column. */
  models?: readonly TextKey[]
  /**
   * The ids of these models or, with `byScreen`, the numbers for machines with and without a screen. The last of `models` may have
   * no id: it stands for all others.
   */
  ids?: readonly number[]
  /** The model id or kind of screen at each position of the filter's model column. '' is for all. */
  choices?: readonly (number | '')[]
  /** The names of these models outside the filter, if they differ. */
  called?: readonly TextKey[]
  /** Machines differ by their screen, not by model. */
  byScreen?: true
}

const screens = {
  models: ['machine.hasScreen', 'machine.noScreen'],
  ids: [isScreen, noScreen],
  choices: allMachineDev.saleMachineNull,
  byScreen: true,
} as const

/** The machine families, indexed by their code. */
const kinds: readonly (Kind | undefined)[] = [
  undefined,
  { name: 'machine.vendingMachine', called: ['own.kinds.screenVending', 'own.kinds.plainVending'], ...screens },
  {
    name: 'machine.freshMachine',
    models: ['machine.singleCabinet', 'machine.doubleCabinet', 'machine.common'],
    ids: [freshI, freshII],
    choices: allMachineDev.freshMachineNullAndNegative,
    called: ['own.kinds.singleFresh', 'own.kinds.doubleFresh', 'own.kinds.commonFresh'],
  },
  {
    name: 'machine.iceCreamMachine',
    models: ['machine.iceCreamMachineI', 'machine.iceCreamMachineII', 'machine.iceCreamMachineIII'],
    ids: [allMachineDev.iceCreamI, allMachineDev.iceCreamII, allMachineDev.iceCreamIII],
    choices: allMachineDev.iceCreamMachineNull,
  },
  {
    name: 'machine.juiceMachine',
    models: ['machine.appleJuice', 'machine.orangeJuice'],
    ids: [juiceI, juiceII],
    choices: allMachineDev.juiceMachineNull,
    called: ['own.kinds.appleJuice', 'own.kinds.orangeJuice'],
  },
  {
    name: 'machine.milkTeaMachine',
    models: generationsOf('milkTea').map(generation => `machine.milkTeaMachine${generation}` as const),
    ids: allMachineDev.milkTeaMachine,
    choices: allMachineDev.milkTeaMachineNull,
  },
  { name: 'machine.weighingCabinet', called: ['own.kinds.screenWeighing', 'own.kinds.plainWeighing'], ...screens },
  {
    name: 'machine.riceMachine',
    models: ['machine.riceMachineI', 'machine.riceMachineII'],
    ids: [allMachineDev.riceI, allMachineDev.riceII],
    choices: allMachineDev.riceMachineNull,
  },
  {
    name: 'machine.coffeeMachine',
    models: generationsOf('coffee').map(generation => `machine.coffeeMachine${generation}` as const),
    ids: allMachineDev.coffeeMachine,
    choices: allMachineDev.coffeeMachineNull,
  },
  { name: 'machine.shareCarMachine', choices: allMachineDev.shareCarMachineNull },
  { name: 'machine.pizzaMachine', choices: allMachineDev.pizzaMachineNull },
  { name: 'machine.diyMilkTeaMachine', choices: allMachineDev.diyMilkTeaMachineNull },
  { name: 'machine.yogurtMachine', choices: allMachineDev.yogurtMachineNull },
  { name: 'machine.noodleMachine', choices: allMachineDev.noodleMachineNull },
  { name: 'machine.cottonCandyMachine', choices: allMachineDev.cottonCandyMachineNull },
  { name: 'machine.frenchFriesMachine', choices: allMachineDev.frenchFriesMachineNull },
  { name: 'machine.hamburgerMachine', choices: allMachineDev.hamburgerMachineNull },
  { name: 'machine.phoneCaseMachine' },
  { name: 'machine.frenchFriesSodaWaterMachine', choices: allMachineDev.frenchFriesSodaWaterMachineNull },
]

/** The name of a machine's model or, if that has none, of its family. Empty for an unknown family. */
export function machineTypes(family?: unknown, model?: unknown, screen?: unknown): string {
  const kind = kinds[Number(family)]
  if (!kind || (kind.name === 'machine.phoneCaseMachine' && !phoneCaseType)) return ''
  const { name, models = [], called = models, ids = [], byScreen } = kind
  const at = ids.findIndex(id => sameId(id, byScreen ? screen : model))
  return phrase(called[at < 0 ? ids.length : at] ?? name)
}

/** Converts a position in the model column to a model id or a kind of screen. */
export function machineDev(family: unknown, position: unknown): { dev: number | ''; screen: number | '' } {
  const { choices = [], byScreen } = kinds[Number(family)] ?? {}
  const chosen = choices[Number(position)] ?? ''
  return byScreen ? { dev: '', screen: chosen } : { dev: chosen, screen: '' }
}

/** The filter's families and models. The value of a model is its position, for `machineDev`. */
export const familyOptions = (): FilterOption[] =>
  kinds.flatMap((kind, code) => (kind ? { value: code, text: t(kind.name) } : []))
export const modelOptions = (family: FilterValue | undefined): FilterOption[] =>
  (kinds[Number(family)]?.models ?? []).map((model, i) => ({ value: i + 1, text: t(model) }))
