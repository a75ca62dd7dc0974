import { machineFamilies } from '@/domain/machineFamilies'
import { minus } from '@/domain/money'
import { isVolumeChannel } from '@/shared/lanes/laneRules'
import { offersAddOns } from './addOns'
import { canReduce } from './amounts'
import { needsSweetness, needsTemperatures, temperatureLevels } from './choices'
import { mlOf, mlOfAll, storedMl } from './doses'
import { hasGoods, type Drink, type DrinkLane, type Level } from './drink'
import { countsSyrup, inMl, sweetLevels } from './stored/formula'

/** By how many ml a level overflows the cup. */
const excess = (level?: Level) => (level ? minus(mlOf(level).toFixed(2), mlOfAll(level.reductions).toFixed(2)) : 0)

/**
 * Finds the levels that overflow the cup: add-ons, and the indexes of temperatures and sweetnesses. Checks only those that the
 * editor shows, since the user can't correct others. `stored` may already overflow as much.
 */
export function overflow(drink: Drink, stored?: Drink) {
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

/** Ignores an error that the stored drink already has, perhaps because the server has no recipe for it. */
const newly = (isWrong: (drink: Drink) => boolean) => (drink: Drink, stored?: Drink) =>
  isWrong(drink) && !(stored && isWrong(stored))

/** Whether customers would pay for an empty cup. Coffee needs no amounts, since brewing makes it. */
export const emptiesCup = newly(
  ({ editor, goods, recipe, temperature, sweetness }) =>
    editor.family === machineFamilies.milkTeaType &&
    !goods.disabled &&
    [...recipe.cold_big, ...temperature.levels, ...sweetness.levels].every(
      dose => !dose.amount && !Number(storedMl(dose)),
    ),
)
/** Whether a small cup has a recipe, but no price. */
export const lacksSmallPrice = newly(
  ({ editor, goods, recipe }) =>
    Boolean(editor.smallPrice) &&
    !Number(goods.smallPrice) &&
    [...recipe.cold_small, ...recipe.hot_small].some(({ amount, water }) => amount || water),
)
