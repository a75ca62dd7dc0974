import { allMachineDev } from '@/deployment/devices'
import { generationsOf } from '@/deployment/models'
import { sameId } from '@/domain/records'
import { phrase, t, type TextKey } from '@/language'
import type { FilterOption, FilterValue } from '@/ui/filter/filterRows'

const { isScreen, noScreen, freshI, freshII, juiceI, juiceII, phoneCaseType } = allMachineDev

interface Kind {
  name: TextKey
  /** Names of the models, in the order of the filter's model column. */
  models?: readonly TextKey[]
  /** Their ids; a name more than ids stands for all other models. */
  ids?: readonly number[]
  /** What the positions of the model column stand for. */
  choices?: readonly (number | '')[]
  /** A model's name stands before the family's, not in its place. */
  joined?: true
  /** The screen tells its machines apart, not the model. */
  byScreen?: true
}

const screens = {
  models: ['machine.hasScreen', 'machine.noScreen'],
  ids: [isScreen, noScreen],
  choices: allMachineDev.saleMachineNull,
  joined: true,
  byScreen: true,
} as const

/** The machine families; the position is the family's code. */
const kinds: readonly (Kind | undefined)[] = [
  undefined,
  { name: 'machine.vendingMachine', ...screens },
  {
    name: 'machine.freshMachine',
    models: ['machine.singleCabinet', 'machine.doubleCabinet', 'machine.common'],
    ids: [freshI, freshII],
    choices: allMachineDev.freshMachineNullAndNegative,
    joined: true,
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
    joined: true,
  },
  {
    name: 'machine.milkTeaMachine',
    models: generationsOf('milkTea').map(generation => `machine.milkTeaMachine${generation}` as const),
    ids: allMachineDev.milkTeaMachine,
    choices: allMachineDev.milkTeaMachineNull,
  },
  { name: 'machine.weighingCabinet', ...screens },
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

/** The keys of the texts that name a machine, one behind the other; none for an unknown family. */
export function machineTypeKeys(family?: unknown, model?: unknown, screen?: unknown): readonly TextKey[] {
  const kind = kinds[Number(family)]
  if (!kind || (kind.name === 'machine.phoneCaseMachine' && !phoneCaseType)) return []
  const { name, models = [], ids = [], joined, byScreen } = kind
  const at = ids.findIndex(id => sameId(id, byScreen ? screen : model))
  const own = models[at < 0 ? ids.length : at]
  return !own ? [name] : joined ? [own, name] : [own]
}

/** The name of a machine's kind, in the language that shows. */
export const machineTypes = (family?: unknown, model?: unknown, screen?: unknown): string =>
  phrase(...machineTypeKeys(family, model, screen))

/** The model id or the screen kind that the two positions of the family and model filter stand for. */
export function machineDev(family: unknown, position: unknown): { dev: number | ''; screen: number | '' } {
  const { choices = [], byScreen } = kinds[Number(family)] ?? {}
  const chosen = choices[Number(position)] ?? ''
  return byScreen ? { dev: '', screen: chosen } : { dev: chosen, screen: '' }
}

/** The families and models by which machines are filtered; a model's value is its position, which `machineDev` reads. */
export const familyOptions = (): FilterOption[] =>
  kinds.flatMap((kind, code) => (kind ? { value: code, text: t(kind.name) } : []))
export const modelOptions = (family: FilterValue | undefined): FilterOption[] =>
  (kinds[Number(family)]?.models ?? []).map((model, i) => ({ value: i + 1, text: t(model) }))
