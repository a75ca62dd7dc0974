// What drinks of coffee machines store alike, in plans and on machines.
import type { Amount } from '@/api/records'
import type { Drink, Level, RecipeRow } from '../drink'
import { stepsNamed } from './formula'

/** Reads how milk is foamed; what was never stored stays as it is. */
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

/** Reads the amounts of levels for big and small cups; what was never stored stays as it is. */
export function readLevels(levels: Level[], big: { time: Amount }[] = [], small: { time: Amount }[] = []): void {
  levels.forEach((level, n) => {
    level.amount = Number(big[n]?.time ?? level.amount) || 0
    level.small = Number(small[n]?.time ?? level.small) || 0
  })
}

/** Leaves the steps of making that are named; when none of them is there, all stay. */
export function keepSteps(drink: Drink, names?: readonly string[]): void {
  const named = stepsNamed(drink, names)
  if (named.length) drink.making.order = named
}
