// The features of a drink's editor, by where the drink is stored and by the machine's model.
import { drinksModel } from '@/deployment/devices'
import { drinksModels, type DrinksModel } from '@/deployment/models'
import { machineFamilies } from '@/domain/machineFamilies'

/** A plan of the operator, a read-only plan of the platform, or a machine. */
export type Context = 'plan' | 'cloud' | 'machine'

/** The first letters of the contexts that have a feature. */
type Where = '' | 'p' | 'c' | 'm' | 'pc' | 'pm' | 'cm' | 'pcm'

/** The optional parts of an editor. */
interface Features<There> {
  /** The milk-tea editor, with add-ons, instead of the coffee editor. */
  milkTea?: There
  /** A hot recipe beside the cold one, and brewing settings. */
  hot?: There
  /** Small cups with their own recipes. */
  small?: There
  /** Section headings that name the cup size. */
  cupNames?: There
  smallPrice?: There
  /** Amounts for small cups at every temperature and sweetness. */
  smallLevels?: There
  /** An amount of water for some lanes. */
  water?: There
  /** Settings of the milk foam. */
  foam?: There
  /** A choice of milk foams, which can be left to the customer. */
  foamChoice?: There
  /** A switch for plain coffee. */
  coffeeSwitch?: There
  weight?: There
  /** The share of cold drink, in percent. */
  coldPercent?: There
  shake?: There
  latteArt?: There
  /** On the page of a machine's drinks: a tab with pictures for the foam, and their price. */
  latteArtPrice?: There
  cupType?: There
  /** An add-on, a temperature or a sweetness must reduce the recipe by at least what it adds, or the cup would overflow. */
  mustReduce?: There
  /** Operators can create plans for the model. */
  newPlans?: There
  /** Lists the virtual lanes: drinks refer to them, but the machine lacks them. */
  virtualLanes?: There
}

/** Temperatures by their numbers: 0 normal ice, 1 more ice, 2 less ice, 3 room temperature, 4 hot. */
type Levels = '' | '0' | '4' | '04' | '012' | '0124' | '01234'

interface Rules {
  /** Temperatures that can be the default. Milk teas store the default as an index of this list. */
  choices: Levels
  /** Temperatures with their own amount. */
  levels: Levels
  /** Temperatures whose amounts a preset sets. */
  presets: Levels
  /**
   * The amounts of lanes dosed in tenths are stored in ml. So are those of temperatures and sweetnesses, except in plans with the
   * coffee editor.
   */
  volumes?: true
  /** Add-ons, temperatures and sweetnesses can reduce the amounts in the recipe. */
  reduces?: boolean
  /** Shows the amounts of the temperatures whatever the default is, and stores all syrups but the first in portions. */
  alwaysTemperatures?: true
  /** All syrups but the first are dosed in whole portions, up to 6, instead of tenths. */
  countedSyrups?: true
  /** Selecting the second syrup rounds its amounts up to whole portions. */
  wholeSecondSyrup?: true
  /** Customers can take at most as many add-ons as there are kinds. On other models, the limit is the sum of the add-on amounts. */
  addOnsByKind?: true
  /** The last step of the making is the coffee stand, which has no lane. */
  coffeeStand?: true
}
interface Model extends Rules {
  shows: Features<Where>
  /** The rules that differ in an operator's plans. */
  plan?: Partial<Rules>
}

const alwaysTemperatures: Model = {
  choices: '01234',
  levels: '01234',
  presets: '01234',
  countedSyrups: true,
  volumes: true,
  reduces: true,
  alwaysTemperatures: true,
  wholeSecondSyrup: true,
  shows: { newPlans: 'p', milkTea: 'pcm', shake: 'pcm', mustReduce: 'pm' },
}
const milkTea: Model = {
  choices: '0124',
  levels: '0124',
  presets: '012',
  countedSyrups: true,
  volumes: true,
  addOnsByKind: true,
  shows: { milkTea: 'm', shake: 'm' },
}
const coffee = { choices: '04', levels: '0', presets: '012' } as const satisfies Rules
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
  milkTeaI: { ...alwaysTemperatures, choices: '0124' },
  milkTeaII: {
    choices: '01234',
    levels: '012',
    presets: '012',
    volumes: true,
    reduces: true,
    shows: { milkTea: 'm', shake: 'm', mustReduce: 'm' },
    plan: { reduces: false }, // its plans can't store reductions
  },
  milkTeaIII: alwaysTemperatures,
  milkTeaIV: { ...alwaysTemperatures, levels: '0124' },
  milkTeaV: { ...milkTea, wholeSecondSyrup: true, shows: { ...milkTea.shows, weight: 'm' } },
  milkTeaVI: milkTea,
  milkTeaVII: milkTea,
  milkTeaVIII: milkTea,
  milkTeaIX: milkTea,
  milkTeaX: {
    choices: '01234',
    levels: '0124',
    presets: '012',
    volumes: true,
    shows: { milkTea: 'm', shake: 'm' },
  },
  coffeeI: {
    choices: '01234',
    levels: '012',
    presets: '0124',
    volumes: true,
    reduces: true,
    coffeeStand: true,
    shows: { newPlans: 'p', mustReduce: 'pm', shake: 'm', cupType: 'cm', coldPercent: 'm', virtualLanes: 'pcm' },
  },
  coffeeII: {
    choices: '012',
    levels: '012',
    presets: '0124',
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
  coffeeV: { ...coffee, shows: { ...twoCups, coldPercent: 'm' }, plan: { levels: '4' } },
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
      smallLevels: 'pm',
      foam: 'pm',
      foamChoice: 'm',
      latteArt: 'pcm',
      latteArtPrice: 'm',
      shake: 'pcm',
      coldPercent: 'm',
    },
    plan: { choices: '01234' },
  },
  coffeeX: {
    ...coffee,
    shows: {
      newPlans: 'p',
      hot: 'pm',
      water: 'pm',
      foam: 'm',
      foamChoice: 'm',
      latteArtPrice: 'm',
      shake: 'm',
      coldPercent: 'm',
    },
    plan: { choices: '01234' },
  },
}
/** The models for which operators can create plans. */
export const plannedModels = drinksModels.filter(model => models[model].shows.newPlans)

const unknown: Model = { choices: '01234', levels: '', presets: '012', shows: {} }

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

/** The recipes of a drink in display order. Without small cups there are only big ones. */
export const cups = ['cold_big', 'cold_small', 'hot_big', 'hot_small'] as const
export type Cup = (typeof cups)[number]
export const cupsOf = ({ hot, small }: Editor): Cup[] =>
  cups.filter(cup => (hot || cup.startsWith('cold')) && (small || cup.endsWith('big')))

/** The tabs of an editor. `cold` is the only recipe if there is no hot one. */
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
/** Whether a tab shows the total volume of the drink. */
export const showsTotal = ({ milkTea, hot }: Editor, tab: Tab): boolean =>
  milkTea ? tab === 'cold' : hot ? tab === 'cold' || tab === 'hot' : tab === 'temperature'
