import { typedNumber } from '@/domain/numbers'
import { setting } from './setting'

export const temperatureUnits = [
  { name: '℃', value: 1 },
  { name: '°F', value: 2 },
] as const

/** The chosen unit; undefined means Celsius. */
export const temperatureUnit = setting<{ name: string; value: number }>('temperature')

/** Shows degrees Celsius in the chosen unit, with at most one decimal. Without a reading, a dash. */
export function shownTemperature(reading: unknown): string {
  const { name, value } = temperatureUnit.value ?? temperatureUnits[0]
  const celsius = typedNumber(reading)
  if (celsius === undefined) return '–'
  return `${Number((value === 2 ? 1.8 * celsius + 32 : celsius).toFixed(1))} ${name}`
}
