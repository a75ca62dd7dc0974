import type { Amount } from '@/api/records'

/** An amount in portions of `volume` ml. Some lanes are dosed by time: their portion is what flows in a second. */
export interface Dose {
  amount: number
  volume: number
  /** The total in ml, which the server sends only for read-only drinks. */
  ml?: number
  /** The stored ml, since `amount` is rounded. A save repeats them unless `amount` or `volume` has changed. */
  stored?: { amount: number; volume: number; ml: number }
}

export const mlOf = ({ amount, volume, ml }: Dose): number => ml ?? (amount * volume || 0)
export const mlOfAll = (doses: readonly Dose[]): number => doses.reduce((sum, dose) => sum + mlOf(dose), 0)
/** The total of a cup in ml, including the water of its lanes. */
export const mlOfRecipe = (rows: readonly (Dose & { water: number; lane: { water: number } })[]): number =>
  mlOfAll(rows) + rows.reduce((sum, { water, lane }) => sum + water * lane.water, 0)
/** Formats ml with two decimals, or as a plain 0. */
export const shownMl = (ml: number): string => (ml ? ml.toFixed(2) : '0')

/** Sets an amount that was calculated from stored ml, and remembers the ml. */
export function readMl(dose: Dose, amount: number, ml: Amount): void {
  dose.amount = amount
  dose.stored = { amount, volume: dose.volume, ml: Number(ml) || 0 }
}
export function storedMl(dose: Dose): string {
  const { amount, volume, stored } = dose
  return (stored?.amount === amount && stored.volume === volume ? stored.ml : mlOf(dose)).toFixed(2)
}
/** An amount as a recipe stores it: a text with one decimal, or the number 0. */
export const storedAmount = (amount: number): string | number => amount && amount.toFixed(1)
