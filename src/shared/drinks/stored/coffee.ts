// The parts of a coffee that plans and machines store alike.
import type { Amount } from '@/api/records'
import type { Drink, Level, RecipeRow } from '../drink'
import { stepsNamed } from './formula'

/** Reads the milk foam settings. Missing ones keep their defaults. */
export function readFoam(
  rows: readonly RecipeRow[],
  { p10, p11, p12 }: Partial<Record<'p10' | 'p11' | 'p12', Amount>> = {},
): void {
  for (const { foam } of rows) {
    if (!foam) continue
    foam.bubbleRate = Number(p10 ?? foam.bubbleRate)
    foam.motorRate = Number(p11 ?? foam.motorRate)
    foam.hotTemperature = Number(p12 ?? foam.hotTemperature)
  }
}
export const writeFoam = ({ foam }: RecipeRow) => ({
  p10: foam!.bubbleRate,
  p11: foam!.motorRate,
  p12: foam!.hotTemperature,
})

/** Reads the amounts for big and small cups. Missing ones stay as they are. */
export function readLevels(levels: Level[], big: { time: Amount }[] = [], small: { time: Amount }[] = []): void {
  levels.forEach((level, n) => {
    level.amount = Number(big[n]?.time ?? level.amount) || 0
    level.small = Number(small[n]?.time ?? level.small) || 0
  })
}

/** Keeps only the named steps of the making, or all if none exists. */
export function keepSteps(drink: Drink, names?: readonly string[]): void {
  const named = stepsNamed(drink, names)
  if (named.length) drink.making.order = named
}
