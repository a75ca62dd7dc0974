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

/** What an enabled drink lacks to be sold. Coffee needs no amounts, since brewing makes it. */
function gapIn({ editor, goods, recipe, temperature, sweetness }: Drink) {
  if (goods.disabled) return undefined
  const doses = [...recipe.cold_big, ...temperature.levels, ...sweetness.levels]
  if (editor.family === machineFamilies.milkTeaType && doses.every(dose => !dose.amount && !Number(storedMl(dose))))
    return 'own.drink.isEmpty'
  const hasSmallCup = [...recipe.cold_small, ...recipe.hot_small].some(({ amount, water }) => amount || water)
  return editor.smallPrice && hasSmallCup && !Number(goods.smallPrice) ? 'own.drink.lacksSmallPrice' : undefined
}
/** The question about what a drink lacks, unless the stored drink lacks the same. */
export function gapQuestion(drink: Drink, stored?: Drink) {
  const gap = gapIn(drink)
  return gap === (stored && gapIn(stored)) ? undefined : gap
}
