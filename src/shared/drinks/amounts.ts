// Sets the amounts of a drink. A level (an add-on, a temperature or a sweetness) adds something. In return, the recipe's lanes may
// give less: by typed amounts or, with `useRates`, by a percentage of what was added.
import type { LevelPreset } from '@/api/recipes'
import { mathTime } from '@/domain/numbers'
import { reducedAmount } from '@/shared/lanes/drinkAmounts'
import { decChannel, syrupChannel } from '@/shared/lanes/laneRules'
import { mostAddOns } from './addOns'
import { makePlainCoffee, temperaturePlace } from './choices'
import { mlOf } from './doses'
import type { AddOn, Drink, DrinkLane, Level, Levels, RecipeRow } from './drink'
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
  if (editor.syrups === 'free') return { step: 1, max: 999999 }
  return editor.syrups === 'all in tenths' || sweetness.syrup === syrupChannel(editor.model)[0] ? tenths : counted
}

/** The amount of a lane in the recipe of the large cold cup. Drinks with reductions have no other cup. */
export const baseOf = ({ recipe }: Drink, { name }: DrinkLane): number =>
  recipe.cold_big.find(({ lane }) => lane.name === name)?.amount ?? 0

/** Whether the recipe has anything to reduce. */
export const canReduce = (drink: Drink): boolean =>
  Boolean(drink.editor.reduces) &&
  !drink.plainCoffee &&
  drink.temperature.rates.some(({ lane }) => baseOf(drink, lane) > 0)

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

/** Sets the amount of a lane in a recipe. */
export function setBase(drink: Drink, row: RecipeRow, amount: number): void {
  row.amount = amount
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
  applyRates(drink, levels, [level])
}
export function setAddOn(drink: Drink, addOn: AddOn, amount: number): void {
  setLevel(drink, drink.addOns, addOn, amount)
  drink.addOns.most = Math.min(drink.addOns.most, mostAddOns(drink))
}

export function setUseRates(drink: Drink, levels: Levels, use: boolean): void {
  levels.useRates = use
  applyRates(drink, levels)
}
export function setRate(drink: Drink, levels: Levels, n: number, rate: number): void {
  levels.rates[n]!.rate = Math.max(0, rate).toFixed(2)
  if (levels.useRates && canReduce(drink)) for (const level of levels.levels) reduce(drink, levels, level, n)
}

/** Selects a syrup, and adapts the amounts to it. */
export function chooseSyrup(drink: Drink, lane: string): void {
  const { editor, sweetness } = drink
  takeSyrup(drink, lane)
  if (editor.wholeSecondSyrup && sweetness.syrup === syrupChannel(editor.model)[1])
    for (const level of sweetness.levels) level.amount = Math.min(Math.ceil(level.amount), counted.max)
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
/** Sets the amounts of the temperatures from a preset, or to 0 without one. */
export function presetTemperature(drink: Drink, preset?: LevelPreset): void {
  const { editor, temperature } = drink
  for (const [n, level] of temperature.levels.entries()) {
    const ml = editor.presets.includes(String(n)) ? Number(preset?.[sizes[n]!] ?? 0) : 0
    setLevel(drink, temperature, level, Math.min(mathTime(ml, level.volume), tenths.max))
  }
}
export function presetSweetness(drink: Drink, preset?: LevelPreset): void {
  const bounds = sweetnessBounds(drink) === counted ? counted : tenths
  for (const [n, level] of sweetLevels(drink).entries()) {
    const amount = mathTime(Number(preset?.[sizes[n]!] ?? 0), level.volume, bounds === counted)
    setLevel(drink, drink.sweetness, level, Math.min(amount, bounds.max))
  }
}
