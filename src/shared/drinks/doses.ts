import type { Amount } from '@/api/records'

/** An amount, in seconds, doses or portions, of which one gives so many ml. */
export interface Dose {
  amount: number
  volume: number
  /** What the server tells of a drink that is only read; missing where the ml follow from the amount. */
  ml?: number
  /** The ml that were stored for this amount of this volume: they go back as they came until somebody changes either. */
  read?: { amount: number; volume: number; ml: number }
}

export const mlOf = ({ amount, volume, ml }: Dose): number => ml ?? (amount * volume || 0)
export const mlOfAll = (doses: readonly Dose[]): number => doses.reduce((sum, dose) => sum + mlOf(dose), 0)
/** Everything that flows into a cup, with the water of its lanes. */
export const mlOfRecipe = (rows: readonly (Dose & { water: number; lane: { water: number } })[]): number =>
  mlOfAll(rows) + rows.reduce((sum, { water, lane }) => sum + water * lane.water, 0)
/** Ml as they show: two decimals, and a plain 0 for none. */
export const shownMl = (ml: number): string => (ml ? ml.toFixed(2) : '0')

/** Takes over an amount that was stored as ml. */
export function readMl(dose: Dose, amount: number, ml: Amount): void {
  dose.amount = amount
  dose.read = { amount, volume: dose.volume, ml: Number(ml) || 0 }
}
/** The ml as a recipe stores them. */
export function storedMl(dose: Dose): string {
  const { amount, volume, read } = dose
  return (read?.amount === amount && read.volume === volume ? read.ml : mlOf(dose)).toFixed(2)
}
/** An amount as a recipe stores it: a text with one decimal, or the number 0. */
export const storedAmount = (amount: number): string | number => amount && amount.toFixed(1)
