import { stored } from '@/platform/storage'

/** The unit that the user chose for temperatures; `value` 2 is Fahrenheit, else Celsius. */
export const temperatureUnit = stored<{ name: string; value: number }>('temperature')

/** A temperature in degrees Celsius as the user reads it, with at most one decimal, and the unit's label. */
export function shownTemperature(celsius: number): { degrees: number; unit: string } {
  const { name = '℃', value } = temperatureUnit.read() ?? {}
  return { degrees: Number((value === 2 ? 1.8 * celsius + 32 : celsius).toFixed(1)), unit: name }
}
