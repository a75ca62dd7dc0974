import { machineFamilies } from '@/domain/machineFamilies'
import { isVolumeChannel } from '@/shared/lanes/laneRules'
import { offersAddOns } from './addOns'
import { canReduce } from './amounts'
import { needsSweetness, needsTemperatures, temperatureLevels } from './choices'
import { mlOf, mlOfAll, storedMl } from './doses'
import { hasGoods, type AddOn, type Drink, type DrinkLane, type Level } from './drink'
import { countsSyrup, inMl, sweetLevels } from './stored/formula'

/** Levels that add more than they take off the recipe, so that the cup overflows. */
export interface Overflow {
  addOns: AddOn[]
  /** Indexes of `temperatureNames` and `sweetnessNames`. */
  temperatures: number[]
  sweetnesses: number[]
}
/** By how many ml a level overflows the cup. */
const excess = (level?: Level) =>
  level ? Number(mlOf(level).toFixed(2)) - Number(mlOfAll(level.reductions).toFixed(2)) : 0

/** Checks only the levels that the editor shows, since the user can't correct others. `stored` may already overflow as much. */
export function overflow(drink: Drink, stored?: Drink): Overflow {
  const { editor, plainCoffee, addOns } = drink
  if (!editor.mustReduce || plainCoffee) return { addOns: [], temperatures: [], sweetnesses: [] }
  const runsOver = (part: 'addOns' | 'temperature' | 'sweetness') => (number: number) =>
    excess(drink[part].levels[number]) > Math.max(0, excess(stored?.[part].levels[number]))
  return {
    addOns: offersAddOns(drink) ? addOns.levels.filter((one, n) => hasGoods(one) && runsOver('addOns')(n)) : [],
    temperatures: needsTemperatures(drink) ? temperatureLevels(drink).filter(runsOver('temperature')) : [],
    sweetnesses:
      needsSweetness(drink) && (!editor.milkTea || canReduce(drink)) ? [0, 1, 2].filter(runsOver('sweetness')) : [],
  }
}

/** The lanes whose typed amounts would be stored as 0 ml, since their portions have no volume yet. */
export function lanesWithoutVolume(drink: Drink): DrinkLane[] {
  const { editor, recipe, addOns, temperature } = drink
  const levelsInMl = editor.volumes && (editor.context === 'machine' || editor.milkTea)
  return [
    ...[...recipe.cold_big, ...addOns.levels].filter(row => inMl(editor, row)),
    ...(levelsInMl && needsTemperatures(drink) ? temperature.levels : []),
    ...(levelsInMl && needsSweetness(drink) && !countsSyrup(drink) ? sweetLevels(drink) : []),
  ].flatMap(({ lane, amount, volume }) =>
    lane && amount && !volume && isVolumeChannel(editor.family, editor.model, lane.name) ? lane : [],
  )
}

/** Whether customers pay for an empty cup. Coffee needs no amounts, since brewing makes it. */
const sellsNothing = ({ editor, goods, recipe, temperature, sweetness }: Drink): boolean =>
  editor.family === machineFamilies.milkTeaType &&
  !goods.disabled &&
  [...recipe.cold_big, ...temperature.levels, ...sweetness.levels].every(
    dose => !dose.amount && !Number(storedMl(dose)),
  )
/** Whether a save would put an empty cup on sale. `stored` may already be one: perhaps the server has no recipe for it. */
export const emptiesCup = (drink: Drink, stored?: Drink): boolean =>
  sellsNothing(drink) && !(stored && sellsNothing(stored))

/** Whether a save would remove the price of a small cup that has a recipe. */
export const losesSmallPrice = ({ editor, goods, recipe }: Drink, stored?: Drink): boolean =>
  Boolean(editor.smallPrice) &&
  !Number(goods.smallPrice) &&
  (!stored || Number(stored.goods.smallPrice) > 0) &&
  [...recipe.cold_small, ...recipe.hot_small].some(({ amount, water }) => amount || water)
