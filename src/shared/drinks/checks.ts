import { offersAddOns } from './addOns'
import { canReduce } from './amounts'
import { needsSweetness, needsTemperatures, temperatureLevels } from './choices'
import { mlOf, mlOfAll } from './doses'
import { hasGoods, type AddOn, type Drink, type Level } from './drink'
import { sweetLevels } from './stored/formula'

/** Levels that add more than they take off the recipe, so that the cup overflows. */
export interface Overflow {
  addOns: AddOn[]
  /** Indexes of `temperatureNames` and `sweetnessNames`. */
  temperatures: number[]
  sweetnesses: number[]
}
const runsOver = (level: Level) => Number(mlOf(level).toFixed(2)) > Number(mlOfAll(level.reductions).toFixed(2))

/** Checks only the levels that the editor shows, since the user can't correct others. */
export function overflow(drink: Drink): Overflow {
  const { editor, plainCoffee, addOns, temperature } = drink
  if (!editor.mustReduce || plainCoffee) return { addOns: [], temperatures: [], sweetnesses: [] }
  return {
    addOns: offersAddOns(drink) ? addOns.levels.filter(addOn => hasGoods(addOn) && runsOver(addOn)) : [],
    temperatures: needsTemperatures(drink)
      ? temperatureLevels(drink).filter(number => runsOver(temperature.levels[number]!))
      : [],
    sweetnesses:
      needsSweetness(drink) && (!editor.milkTea || canReduce(drink))
        ? sweetLevels(drink).flatMap((level, number) => (runsOver(level) ? number : []))
        : [],
  }
}
