import { setting } from './setting'

/** The units that can be chosen. */
export const temperatureUnits = [
  { name: '℃', value: 1 },
  { name: '°F', value: 2 },
] as const

/** The unit that the user chose for temperatures; `value` 2 is Fahrenheit, else Celsius. */
export const temperatureUnit = setting<{ name: string; value: number }>('temperature')

/** A temperature in degrees Celsius as the user reads it, with at most one decimal, and the unit's label. */
export function shownTemperature(celsius: number): { degrees: number; unit: string } {
  const { name, value } = temperatureUnit.value ?? temperatureUnits[0]
  return { degrees: Number((value === 2 ? 1.8 * celsius + 32 : celsius).toFixed(1)), unit: name }
}
