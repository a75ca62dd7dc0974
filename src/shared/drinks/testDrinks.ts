// Lanes and drinks for the tests of this folder.
import { allMachineDev } from '@/deployment/devices'
import { newDrink, type Drink, type DrinkLane } from './drink'
import { editorOf, type Context } from './editors'

const generations = ['I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX', 'X'] as const
export type Model = `${'milkTea' | 'coffee'}${(typeof generations)[number]}`
export const models = (['milkTea', 'coffee'] as const).flatMap(family =>
  generations.map((generation): Model => `${family}${generation}`),
)

/** A lane with goods of which one portion gives 5 ml. */
export const lane = (number: number, more: Partial<DrinkLane> = {}): DrinkLane => {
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

export function drinkOf(context: Context, model: Model, over: readonly DrinkLane[]): Drink {
  const family = model.startsWith('coffee') ? allMachineDev.coffeeType : allMachineDev.milkTeaType
  return newDrink(editorOf(context, family, allMachineDev[model]), over)
}
