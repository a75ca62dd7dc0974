// Machine models have other ids in other deployments. To add a model, begin with a row here: the compiler then reports every
// table that lacks it.
import type { Deployment } from './settings'

/** The ids of each model in deployments 1, 2, 4 and 5. Generations are in order. */
const ids = {
  milkTeaI: [203, 112, 203, 203],
  milkTeaII: [306, 113, 306, 306],
  milkTeaIII: [475, 130, 475, 475],
  milkTeaIV: [170, 170, 170, 170],
  milkTeaV: [958, 180, 958, 958],
  milkTeaVI: [1032, 187, 1089, 1089],
  milkTeaVII: [1050, 190, 1139, 1139],
  milkTeaVIII: [1119, 192, 1309, 1309],
  milkTeaIX: [1116, 193, 1302, 1302],
  milkTeaX: [1171, 208, 2044, 2044],

  coffeeI: [445, 126, 445, 445],
  coffeeII: [512, 139, 512, 512],
  coffeeIII: [946, 175, 946, 946],
  coffeeIV: [1152, 194, 1712, 1712],
  coffeeV: [1178, 205, 2144, 2169],
  coffeeVI: [1161, 206, 2148, 2170],
  coffeeVII: [1179, 209, 2145, 2171],
  coffeeVIII: [1189, 217, 2194, 2172],
  coffeeIX: [1191, 220, 2210, 2175],
  coffeeX: [221, 221, 221, 221],

  iceCreamI: [15, 15, 15, 15],
  iceCreamII: [20, 19, 20, 20],
  iceCreamIII: [1139, 204, 1634, 1634],

  freshI: [6, 6, 6, 6],
  freshII: [7, 7, 7, 7],

  juiceI: [10, 10, 10, 10],
  juiceII: [11, 11, 11, 11],

  riceI: [415, 123, 415, 415],
  riceII: [1169, 207, 1983, 2168],

  shareCarI: [511, 138, 511, 511],
} as const satisfies Record<string, readonly [number, number, number, number]>

const columns: Record<Deployment['developmentMode'], 0 | 1 | 2 | 3> = {
  1: 0,
  2: 1,
  3: 0, // has the same ids as deployment 1
  4: 2,
  5: 3,
}

export type Model = keyof typeof ids
/** The generations of a family: "I", "II" ... */
export type GenerationOf<Family extends string, Of = Model> = Of extends `${Family}${infer Generation}`
  ? Generation
  : never
/** A model that mixes drinks. Its features are in `shared/drinks/editors.ts` and `shared/lanes/laneLayouts.ts`. */
export type DrinksModel = Extract<Model, `${'milkTea' | 'coffee'}${string}`>
export type CoffeeModel = Extract<Model, `coffee${string}`>

const models = Object.keys(ids) as Model[]
export const isCoffee = (model: DrinksModel): model is CoffeeModel => model.startsWith('coffee')
export const drinksModels = models.filter(
  (model): model is DrinksModel => model.startsWith('milkTea') || model.startsWith('coffee'),
)

/** The generations of a family, in order. */
export const generationsOf = <Family extends string>(family: Family): GenerationOf<Family>[] =>
  models.filter(model => model.startsWith(family)).map(model => model.slice(family.length) as GenerationOf<Family>)

export const modelIds = (mode: Deployment['developmentMode']): Readonly<Record<Model, number>> =>
  Object.fromEntries(models.map(model => [model, ids[model][columns[mode]]])) as Record<Model, number>
