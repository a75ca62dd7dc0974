// What the editor of a drink offers depends on where the drink is and on the machine's model: one row a model.
import { drinksModel } from '@/deployment/devices'
import { drinksModels, type DrinksModel } from '@/deployment/models'
import { machineFamilies } from '@/domain/machineFamilies'

/** A plan of the operator's, a plan of the platform (only to be read), or a machine. */
export type Context = 'plan' | 'cloud' | 'machine'

/** The contexts that have something, by their first letters. */
type Where = '' | 'p' | 'c' | 'm' | 'pc' | 'pm' | 'cm' | 'pcm'

/** What a context has or has not. */
interface Features<There> {
  /** The drink opens in the milk-tea editor, with add-ons; in the coffee editor otherwise. */
  milkTea?: There
  /** A hot recipe beside the cold one, and the settings of the brewing. */
  hot?: There
  /** Small cups with recipes of their own. */
  small?: There
  /** Recipes and settings say for which cup they are. */
  cupNames?: There
  smallPrice?: There
  /** Amounts of a small cup for every temperature and sweetness. */
  smallLevels?: There
  /** Water beside the amount of some lanes. */
  water?: There
  /** Bubbles, motor and heat of the milk foam. */
  foam?: There
  /** Which milk foam, and whether the customer may choose it. */
  foamChoice?: There
  /** The drink can be made as plain coffee. */
  coffeeSwitch?: There
  weight?: There
  coldPercent?: There
  shake?: There
  latteArt?: There
  /** Customers pay for the picture on the foam, and choose it from several. */
  latteArtPrice?: There
  cupType?: There
  /** A level that adds more than it takes off the recipe can't be saved. */
  mustReduce?: There
  /** Operators make plans for it. */
  newPlans?: There
  /** Virtual lanes are listed apart from the others. */
  virtualLanes?: There
}

/** Temperatures by their numbers: 0 normal ice, 1 more ice, 2 less ice, 3 room temperature, 4 hot. */
type Levels = '' | '0' | '4' | '04' | '012' | '0124' | '01234'

interface Rules {
  /** Temperatures of which one holds until the customer chooses; milk teas store the place in this list. */
  choices: Levels
  /** Temperatures with an amount of their own: the machine has a lane for it. */
  levels: Levels
  /** Temperatures that a preset fills; it empties the others. */
  presets: Levels
  /** Which syrups are dosed in tenths, while the others are counted; "free" takes any whole number. */
  syrups: 'all in tenths' | 'first in tenths' | 'free'
  /** Lanes that are dosed in tenths, and the levels, are stored as volumes; otherwise everything is stored as portions. */
  volumes?: true
  /** The recipe can be reduced by what a level adds. */
  reduces?: boolean
  /** Has all temperatures. A counted syrup is stored as it is counted. */
  full?: true
  /** Choosing the second syrup makes its amounts whole. */
  wholeSecondSyrup?: true
  /** A customer may have as many add-ons as there are kinds of them; otherwise as there are portions. */
  addOnsByKind?: true
  /** The making ends at a station without a lane. */
  coffeeStand?: true
}
interface Model extends Rules {
  shows: Features<Where>
  /** What is otherwise in plans. */
  plan?: Partial<Rules>
}

const full: Model = {
  choices: '01234',
  levels: '01234',
  presets: '01234',
  syrups: 'first in tenths',
  volumes: true,
  reduces: true,
  full: true,
  wholeSecondSyrup: true,
  shows: { newPlans: 'p', milkTea: 'pcm', shake: 'pcm', mustReduce: 'pm' },
}
const milkTea: Model = {
  choices: '0124',
  levels: '0124',
  presets: '012',
  syrups: 'first in tenths',
  volumes: true,
  addOnsByKind: true,
  shows: { milkTea: 'm', shake: 'm' },
}
const coffee = { choices: '04', levels: '0', presets: '012', syrups: 'all in tenths' } as const satisfies Rules
const twoCups: Features<Where> = {
  newPlans: 'p',
  hot: 'pcm',
  small: 'pcm',
  cupNames: 'pcm',
  smallPrice: 'cm',
  smallLevels: 'pcm',
  foam: 'pcm',
  latteArt: 'pcm',
  latteArtPrice: 'm',
  shake: 'pcm',
}

const models: Record<DrinksModel, Model> = {
  milkTeaI: { ...full, choices: '0124' },
  milkTeaII: {
    choices: '01234',
    levels: '012',
    presets: '012',
    syrups: 'all in tenths',
    volumes: true,
    reduces: true,
    shows: { milkTea: 'm', shake: 'm', mustReduce: 'm' },
    plan: { reduces: false }, // its plans have no place for it
  },
  milkTeaIII: full,
  milkTeaIV: { ...full, levels: '0124' },
  milkTeaV: { ...milkTea, wholeSecondSyrup: true, shows: { ...milkTea.shows, weight: 'm' } },
  milkTeaVI: milkTea,
  milkTeaVII: milkTea,
  milkTeaVIII: milkTea,
  milkTeaIX: milkTea,
  milkTeaX: {
    choices: '01234',
    levels: '0124',
    presets: '012',
    syrups: 'free',
    volumes: true,
    shows: { milkTea: 'm', shake: 'm' },
  },
  coffeeI: {
    choices: '01234',
    levels: '012',
    presets: '0124',
    syrups: 'all in tenths',
    volumes: true,
    reduces: true,
    coffeeStand: true,
    shows: { newPlans: 'p', mustReduce: 'pm', shake: 'm', cupType: 'cm', coldPercent: 'm', virtualLanes: 'pcm' },
  },
  coffeeII: {
    choices: '012',
    levels: '012',
    presets: '0124',
    syrups: 'all in tenths',
    volumes: true,
    reduces: true,
    coffeeStand: true,
    shows: {
      newPlans: 'p',
      mustReduce: 'pm',
      shake: 'm',
      cupType: 'm',
      coldPercent: 'm',
      coffeeSwitch: 'm',
      virtualLanes: 'pm',
    },
  },
  coffeeIII: {
    ...coffee,
    levels: '04',
    shows: { water: 'pcm', shake: 'm', cupType: 'm', coldPercent: 'm', coffeeSwitch: 'm', virtualLanes: 'm' },
  },
  coffeeIV: {
    ...coffee,
    choices: '0',
    coffeeStand: true,
    shows: { water: 'pcm', cupType: 'm', coffeeSwitch: 'm', virtualLanes: 'm', latteArtPrice: 'm' },
  },
  coffeeV: { ...coffee, shows: { ...twoCups, smallLevels: 'cm', coldPercent: 'm' }, plan: { levels: '4' } },
  coffeeVI: { ...coffee, shows: { newPlans: 'p', hot: 'pcm', water: 'pcm' } },
  coffeeVII: { ...coffee, shows: { ...twoCups, water: 'pcm' } },
  coffeeVIII: { ...coffee, shows: { ...twoCups, water: 'pcm', foamChoice: 'm' } },
  coffeeIX: {
    ...coffee,
    shows: {
      newPlans: 'p',
      hot: 'pm',
      small: 'pm',
      cupNames: 'pm',
      smallPrice: 'm',
      smallLevels: 'm',
      foam: 'pm',
      foamChoice: 'm',
      latteArt: 'pcm',
      latteArtPrice: 'm',
      shake: 'pcm',
      coldPercent: 'm',
    },
    plan: { choices: '01234', syrups: 'free' },
  },
  coffeeX: {
    ...coffee,
    shows: {
      newPlans: 'p',
      hot: 'pm',
      water: 'm',
      foam: 'm',
      foamChoice: 'm',
      latteArtPrice: 'm',
      shake: 'm',
      coldPercent: 'm',
    },
    plan: { choices: '01234', syrups: 'free' },
  },
}
/** The models for which operators make plans. */
export const plannedModels = drinksModels.filter(model => models[model].shows.newPlans)

const unknown: Model = { choices: '01234', levels: '', presets: '012', syrups: 'free', shows: {} }

/** What the editor of a drink offers. */
export interface Editor extends Features<boolean>, Rules {
  context: Context
  family: number
  model: number
}
export function editorOf(context: Context, family: number, model: number): Editor {
  const known = drinksModel(model)
  const { shows, plan, ...rules } = known
    ? models[known]
    : { ...unknown, ...(family === machineFamilies.milkTeaType && { shows: milkTea.shows }) }
  const here: Features<boolean> = Object.fromEntries(
    Object.entries(shows).map(([feature, where]: [string, Where]) => [feature, where.includes(context[0]!)]),
  )
  return { ...rules, ...(context === 'plan' && plan), ...here, context, family, model }
}

/** The recipes of a drink, in the order in which they show; a drink without small cups has only big ones. */
export const cups = ['cold_big', 'cold_small', 'hot_big', 'hot_small'] as const
export type Cup = (typeof cups)[number]
export const cupsOf = ({ hot, small }: Editor): Cup[] =>
  cups.filter(cup => (hot || cup.startsWith('cold')) && (small || cup.endsWith('big')))

/** The parts of an editor; `cold` is the recipe where there is no hot one. */
export type Tab = 'goods' | 'brewing' | 'cold' | 'hot' | 'addOns' | 'temperature' | 'sweetness' | 'making'
export function tabsOf({ milkTea, hot }: Editor): Tab[] {
  if (milkTea) return ['goods', 'cold', 'addOns', 'temperature', 'sweetness', 'making']
  return [
    'goods',
    ...(hot ? (['brewing', 'cold', 'hot'] as const) : (['cold'] as const)),
    'temperature',
    'sweetness',
    'making',
  ]
}
/** Whether the volume of the whole drink shows under a part. */
export const showsTotal = ({ milkTea, hot }: Editor, tab: Tab): boolean =>
  milkTea ? tab === 'cold' : hot ? tab === 'cold' || tab === 'hot' : tab === 'temperature'
