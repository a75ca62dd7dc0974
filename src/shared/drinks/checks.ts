import { canReduce } from './amounts'
import { mlOf, mlOfAll } from './doses'
import type { AddOn, Drink, Level } from './drink'

/** Levels that add more than they take off the recipe, so that the cup would run over. */
export interface Overflow {
  addOns: AddOn[]
  /** By their numbers. */
  temperatures: number[]
  sweetnesses: number[]
}
const runsOver = (level: Level) => Number(mlOf(level).toFixed(2)) > Number(mlOfAll(level.reductions).toFixed(2))
const numbers = (levels: readonly Level[]) => levels.flatMap((level, n) => (runsOver(level) ? n : []))

export function overflow(drink: Drink): Overflow {
  const { editor, plainCoffee, addOns, temperature, sweetness } = drink
  if (!editor.mustReduce || plainCoffee) return { addOns: [], temperatures: [], sweetnesses: [] }
  return {
    addOns: addOns.levels.filter(runsOver),
    temperatures: numbers(temperature.levels),
    // Milk teas reduce for their sweetness only where there is something to reduce.
    sweetnesses: editor.milkTea && !canReduce(drink) ? [] : numbers(sweetness.levels),
  }
}
