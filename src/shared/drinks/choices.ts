import { temperatureNames } from '../drinkLevels'
import type { Drink } from './drink'

const numbers = (levels: string) => [...levels].map(Number)

/** The temperatures that can be the default, as indexes of `temperatureNames`. A coffee of the platform's plans may have any. */
export const temperatureChoices = ({ editor, plainCoffee }: Drink): number[] => {
  if (editor.context === 'cloud' && !editor.milkTea) return [...temperatureNames.keys()]
  return numbers(plainCoffee ? '04' : editor.choices)
}
/** The temperatures for which the editor shows an amount. */
export const temperatureLevels = ({ editor, plainCoffee, temperature }: Drink): number[] => {
  if (editor.context === 'cloud') return [...temperature.levels.keys()].slice(0, temperatureNames.length)
  return numbers(plainCoffee ? '0' : editor.levels)
}

/** The position of the default among the choices. Milk teas store this position, coffees the temperature. */
export const temperaturePlace = (drink: Drink): number =>
  drink.editor.milkTea ? drink.temperature.chosen : temperatureChoices(drink).indexOf(drink.temperature.chosen)
export function chooseTemperature(drink: Drink, place: number): void {
  drink.temperature.chosen = drink.editor.milkTea ? place : (temperatureChoices(drink)[place] ?? 0)
}

/** Plain coffee is hot by default. */
export function makePlainCoffee(drink: Drink, plain: boolean): void {
  drink.plainCoffee = plain
  chooseTemperature(drink, plain ? 1 : 0)
}

/** Whether the amounts of the temperatures are used. On most models, a drink that is always at room temperature needs none. */
export function needsTemperatures(drink: Drink): boolean {
  const { editor, temperature } = drink
  if (temperature.customerChooses || (editor.alwaysTemperatures && editor.context !== 'cloud')) return true
  return temperatureChoices(drink)[temperaturePlace(drink)] !== 3
}
/** Sweetness 3 is without sugar. */
export const needsSweetness = ({ sweetness }: Drink): boolean => sweetness.customerChooses || sweetness.chosen !== 3
