import { typedNumber } from './numbers'

/** With two decimals, from the value as a binary number holds it: 0.125 is 0.13, 1.005 is 1.00. */
export const hundredths = (amount: number): string => amount.toFixed(2)

/** An amount that is stored, as a number or as text; undefined for none, which is 0, "0.00", empty or absent. */
export const amountOf = (stored: unknown): number | undefined => Number(stored) || undefined

/** A stored amount as its field shows it: two decimals, unless that would change it; empty for none. */
export function amountText(stored: unknown): string {
  const amount = amountOf(stored)
  if (amount === undefined) return ''
  const text = hundredths(amount)
  return Number(text) === amount ? text : String(amount)
}

/** What it means when the user empties a field: no amount, 0, or the one that was there before. */
export type Emptied = 'none' | 'zero' | 'before'

/** What a field holds once it is left with this text; undefined when that is no number. */
export function settledAmount(
  text: string,
  before: string,
  { decimals = 2, emptied = 'none' }: { decimals?: number | undefined; emptied?: Emptied | undefined } = {},
): string | undefined {
  if (!text.trim() && emptied !== 'zero') return emptied === 'none' ? '' : before
  return typedNumber(text.trim() || 0)?.toFixed(decimals)
}

/** A part in percent of the whole; 0 where there is no whole. */
export function percentOf(part: unknown, whole: unknown): string {
  const rate = (Number(part) / Number(whole)) * 100
  return hundredths(Number.isFinite(rate) ? rate : 0)
}

/** The price that remains at a rate in percent. */
export const priceAt = (rate: unknown, price: unknown): string => hundredths((Number(price) * Number(rate)) / 100)

/** The prices of a goods as their fields show them; empty: not set. One of 0 counts as none. */
export interface Prices {
  cost: string
  retail: string
  discount: string
  member: string
}

/** The discount price in percent of the retail price. */
export const discountRate = ({ retail, discount }: Pick<Prices, 'retail' | 'discount'>): string =>
  retail ? percentOf(discount, retail) : '100'
