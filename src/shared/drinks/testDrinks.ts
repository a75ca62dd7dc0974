/*
 * Builds lanes and drinks for tests from short arguments. `drinkOf` puts lanes, such as those from
 * `lane` or `lanes`, into a new drink, whose editor fits the given context and machine model.
 */
import { allMachineDev, familyOf } from '@/deployment/devices'
import type { DrinksModel } from '@/deployment/models'
import { newDrink, type Drink, type DrinkLane } from './drink'
import { editorOf, type Context } from './editors'

/** Lane 6 has the id 106, for example, and portions of 5 ml. */
export const lane = (number: number, more: Partial<DrinkLane> = {}): DrinkLane => {
  // Two digits: 6 gives the name "06" and the title "goods 06". A `name` in `more` replaces the
  // name but not the title, which is built from this one.
  const name = String(number).padStart(2, '0')
  return {
    id: 100 + number,
    name,
    goods: number,
    title: `goods ${name}`,
    volume: 5,
    water: 2,
    cost: 1,
    price: 2,
    ...more,
  }
}
export const lanes = (...numbers: number[]): DrinkLane[] => numbers.map(number => lane(number))

export const drinkOf = (context: Context, model: DrinksModel, drinkLanes: readonly DrinkLane[]): Drink =>
  newDrink(editorOf(context, familyOf(model), allMachineDev[model]), drinkLanes)
