import { setting } from './setting'

export const temperatureUnits = [
  { name: '℃', value: 1 },
  { name: '°F', value: 2 },
] as const

/** The chosen unit; undefined means Celsius. */
export const temperatureUnit = setting<{ name: string; value: number }>('temperature')

/** Converts degrees Celsius to the chosen unit, with at most one decimal. */
export function shownTemperature(celsius: number): { degrees: number; unit: string } {
  const { name, value } = temperatureUnit.value ?? temperatureUnits[0]
  return { degrees: Number((value === 2 ? 1.8 * celsius + 32 : celsius).toFixed(1)), unit: name }
}
