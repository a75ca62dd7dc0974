// Sets the amounts of a drink. A level (an add-on, a temperature or a sweetness) adds something. In return, the recipe's lanes may
// give less: by typed amounts or, with `useRates`, by a percentage of what was added.
import type { LevelPreset } from '@/api/recipes'
import { mathTime } from '@/domain/numbers'
import { reducedAmount } from '@/shared/lanes/drinkAmounts'
import { decChannel, makeSort, syrupChannel } from '@/shared/lanes/laneRules'
import { mostAddOns } from './addOns'
import { makePlainCoffee, temperaturePlace } from './choices'
import { mlOf } from './doses'
import { coffeeStand, type AddOn, type Drink, type DrinkLane, type Level, type Levels, type RecipeRow } from './drink'
import type { Editor } from './editors'
import { sweetLevels, takeSyrup } from './stored/formula'

/** The limits of a `NumberBox`, in portions. */
export interface Bounds {
  step: number
  max: number
}
const tenths: Bounds = { step: 0.1, max: 25.5 }
const counted: Bounds = { step: 1, max: 6 }

export const laneBounds = ({ model }: Editor, { name }: DrinkLane): Bounds =>
  decChannel(model).includes(name) ? tenths : counted
/** The limits for a lane in a recipe. */
export const recipeBounds = (editor: Editor, lane: DrinkLane): Bounds => ({
  ...laneBounds(editor, lane),
  ...(editor.context === 'machine' && { max: 50 }),
})
export const temperatureBounds = tenths
export function sweetnessBounds({ editor, sweetness }: Drink): Bounds {
  if (editor.context === 'cloud') return decChannel(editor.model).includes(sweetness.syrup) ? tenths : counted
  return !editor.countedSyrups || sweetness.syrup === syrupChannel(editor.model)[0] ? tenths : counted
}

/** The amount of a lane in the recipe of the large cold cup. Drinks with reductions have no other cup. */
export const baseOf = ({ recipe }: Drink, { name }: DrinkLane): number =>
  recipe.cold_big.find(({ lane }) => lane.name === name)?.amount ?? 0

/** Whether the recipe has anything to reduce. */
export const canReduce = (drink: Drink): boolean =>
  Boolean(drink.editor.reduces) &&
  !drink.plainCoffee &&
  drink.temperature.rates.some(({ lane }) => baseOf(drink, lane) > 0)

/** Plans for coffee store the rates, but no typed reductions. */
export const storesOnlyRates = ({ context, milkTea }: Editor): boolean => context === 'plan' && !milkTea

/** Calculates the `n`th reduction of a level from its rate. */
function reduce(drink: Drink, levels: Levels, level: Level, n: number): void {
  const reduction = level.reductions[n]!
  reduction.amount = reducedAmount({
    added: mlOf(level),
    rate: levels.rates[n]!.rate,
    volume: reduction.volume,
    base: baseOf(drink, reduction.lane),
    whole: laneBounds(drink.editor, reduction.lane) === counted,
  })
}
function applyRates(drink: Drink, levels: Levels, changed: readonly Level[] = levels.levels): void {
  if (levels.useRates && canReduce(drink))
    for (const level of changed) for (const n of level.reductions.keys()) reduce(drink, levels, level, n)
}

/** Adds a lane with an amount to the steps of the making. Stored drinks may name only the lanes that they used so far. */
export function addStep({ editor, making }: Drink, lane: DrinkLane | undefined, amount: number): void {
  const steps = makeSort(editor.model)
  if (!lane || !amount || !steps.includes(lane.name) || making.order.some(({ name }) => name === lane.name)) return
  const last = editor.coffeeStand ? coffeeStand : steps.at(-1) // on coffee machines, the stand or the beans
  const at = making.order.findIndex(({ name }) => name === last)
  making.order.splice(at < 0 ? making.order.length : at, 0, lane)
}

/** Sets the amount of a lane in a recipe. */
export function setBase(drink: Drink, row: RecipeRow, amount: number): void {
  row.amount = amount
  addStep(drink, row.lane, amount)
  const base = baseOf(drink, row.lane)
  for (const levels of [drink.addOns, drink.temperature, drink.sweetness])
    for (const level of levels.levels)
      for (const [n, reduction] of level.reductions.entries())
        if (reduction.lane.name === row.lane.name) {
          if (levels.useRates) reduce(drink, levels, level, n)
          else reduction.amount = Math.min(reduction.amount, base)
        }
}

/** Sets the amount that a level adds. */
export function setLevel(drink: Drink, levels: Levels, level: Level, amount: number): void {
  level.amount = amount
  addStep(drink, level.lane, amount)
  applyRates(drink, levels, [level])
}
export function setAddOn(drink: Drink, addOn: AddOn, amount: number): void {
  setLevel(drink, drink.addOns, addOn, amount)
  drink.addOns.most = Math.min(drink.addOns.most, mostAddOns(drink))
}

export function setUseRates(drink: Drink, levels: Levels, use: boolean): void {
  levels.useRates = use
  if (storesOnlyRates(drink.editor))
    for (const { reductions } of levels.levels) for (const reduction of reductions) reduction.amount = 0
  applyRates(drink, levels)
}
export function setRate(drink: Drink, levels: Levels, n: number, rate: number): void {
  levels.rates[n]!.rate = Math.min(Math.max(0, rate), 100).toFixed(2)
  if (levels.useRates && canReduce(drink)) for (const level of levels.levels) reduce(drink, levels, level, n)
}

/** Selects a syrup, and adapts the amounts to it. */
export function chooseSyrup(drink: Drink, lane: string): void {
  const { editor, sweetness } = drink
  takeSyrup(drink, lane)
  if (editor.wholeSecondSyrup && sweetness.syrup === syrupChannel(editor.model)[1])
    for (const level of sweetness.levels) level.amount = Math.min(Math.ceil(level.amount), counted.max)
  for (const level of sweetness.levels) addStep(drink, level.lane, level.amount)
  applyRates(drink, sweetness)
}

/** Repairs amounts that contradict each other after a merge. */
export function fitTogether(drink: Drink): void {
  if (temperaturePlace(drink) < 0) makePlainCoffee(drink, drink.plainCoffee)
  chooseSyrup(drink, drink.sweetness.syrup)
  for (const row of drink.recipe.cold_big) setBase(drink, row, row.amount)
  drink.addOns.most = Math.min(drink.addOns.most, mostAddOns(drink))
}

/** The fields of a preset, in ml, in the order of the levels. */
const sizes = ['size', 'size1', 'size2', 'size3', 'size4'] as const
const hot = 4 // the index of "Hot drink"
/** Sets the amounts of the temperatures from a preset. A hot drink keeps its amount if the preset or the lane gives no ml. */
export function presetTemperature(drink: Drink, preset: LevelPreset): void {
  const { editor, temperature } = drink
  for (const [n, level] of temperature.levels.entries()) {
    const amount = mathTime(Number(preset[sizes[n]!] ?? 0), level.volume)
    if (editor.presets.includes(String(n)) && (amount || n !== hot))
      setLevel(drink, temperature, level, Math.min(amount, tenths.max))
  }
}
export function presetSweetness(drink: Drink, preset: LevelPreset): void {
  const bounds = sweetnessBounds(drink)
  for (const [n, level] of sweetLevels(drink).entries()) {
    const amount = mathTime(Number(preset[sizes[n]!] ?? 0), level.volume, bounds === counted)
    setLevel(drink, drink.sweetness, level, Math.min(amount, bounds.max))
  }
}
