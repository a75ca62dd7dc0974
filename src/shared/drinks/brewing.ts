import type { TextKey } from '@/language'
import { coffeeDefaults, getChannelDefaultValue, type CoffeeParameters } from '@/shared/machines/laneDefaults'
import type { Cup } from './editors'

type Name = TextKey extends infer K ? (K extends `pages.machine.${infer Last}` ? Last : never) : never
/** The server's names of the brewing settings. `p10` to `p12` belong to the milk foam. */
type Key = Exclude<keyof CoffeeParameters, 'p10' | 'p11' | 'p12'>
/** The brewing settings of a cup of coffee, by the server's names. */
export type Brewing = Partial<Record<Key, number>>

/** A brewing setting. Without a unit, its value is on a scale, such as 1 to 10. */
export interface BrewingField {
  key: Key
  name: Name
  unit?: 's' | 'times' | '%' | 'Bar' | 'Pulse'
  /** The grams of coffee that the default value gives. */
  note?: string
  step: 0.1 | 1
  min: number
  max: number
}
const field = (key: Key, name: Name, unit: BrewingField['unit'], max: number): BrewingField => ({
  key,
  name,
  unit,
  step: unit === 'times' ? 1 : 0.1,
  min: 0,
  max,
})
const scale = (key: Key, name: Name, min: number, max: number): BrewingField => ({ key, name, step: 1, min, max })

const atOnce = [
  { ...field('p1', 'grindBeansTime', 's', 99), note: '12.0g' },
  scale('p2', 'powderCompactionGaer', 1, 10),
  field('p3', 'extractionHoldingWater', 's', 14),
  field('p4', 'extractionHoldingTime', 's', 99),
  field('p5', 'extractionWater', 's', 99),
  field('p6', 'hotWater', 's', 99),
  field('p7', 'coldWater', 's', 99),
  field('p8', 'extractionTime', 'times', 99),
  scale('p9', 'coffeeCompactionGaer', 0, 10),
]
const inStages = [
  field('p1', 'grindBeansTime', 's', 20),
  scale('p2', 'powderCompactionGaer', 1, 10),
  field('p3', 'openDelay', 's', 60),
  field('p4', 'extractionSpeedOfStage1', '%', 100),
  field('p5', 'extractionPressureOfStage1', 'Bar', 20),
  field('p6', 'extractionOfWaterInjectionVolumeForStage1', 'Pulse', 500),
  field('p7', 'extractionSpeedOfStage2', '%', 100),
  field('p8', 'extractionPressureOfStage2', 'Bar', 20),
  field('p9', 'extractionOfWaterInjectionVolumeForStage2', 'Pulse', 500),
  field('p13', 'hotWaterVolume', 'Pulse', 500),
  field('p14', 'coldWaterVolume', 's', 60),
]
export const brewingFields = (model: number): readonly BrewingField[] =>
  coffeeDefaults(model).inStages ? inStages : atOnce

export function defaultBrewing(family: number, model: number): Brewing {
  const defaults = getChannelDefaultValue(family, model)
  return Object.fromEntries(brewingFields(model).map(({ key }) => [key, defaults[key] ?? 0]))
}

/** The server's field for the brewing settings of each cup. */
export const brewingNames = {
  cold_small: 'ccs',
  cold_big: 'ccb',
  hot_small: 'chs',
  hot_big: 'chb',
} as const satisfies Record<Cup, string>

/** Copies stored settings into `brewing`, except those that the model lacks. */
export function readBrewing(brewing: Brewing, stored: Record<string, unknown> = {}): void {
  for (const key of Object.keys(brewing) as Key[]) if (key in stored) brewing[key] = Number(stored[key]) || 0
}
