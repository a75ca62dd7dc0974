import { typedNumber } from './numbers'

/** With two decimals, from the value as a binary number holds it: 0.125 is 0.13, 1.005 is 1.00. */
export const hundredths = (amount: number): string => amount.toFixed(2)

/**
 * A stored amount, a number or a text. 0, "0.00", empty and absent stand for none: `usual` takes their place. What is no plain
 * number, such as "1,234.50", stays as it came: its field shows it, and wants it typed anew before the page is saved.
 */
export function amountOf(stored: unknown, usual: number | string = ''): number | string {
  const amount = Number(stored)
  return Number.isNaN(amount) && typeof stored === 'string' ? stored : amount || usual
}

/**
 * How many decimals a field has. "typed": as many as the user types. "money", for what is paid at once: two, and what is typed finer
 * is refused, since nobody has typed the rounded amount.
 */
export type Decimals = number | 'typed' | 'money'
const withDecimals = (amount: number, decimals: Decimals) =>
  decimals === 'typed' ? String(amount) : amount.toFixed(decimals === 'money' ? 2 : decimals)

/** Whether money is typed finer than it is. */
export const isTooFine = (text: string, decimals: Decimals): boolean =>
  decimals === 'money' && /[.,]\d{3}/.test(text) && typedNumber(text) !== undefined

/** An amount as its field shows it: with its decimals, unless they would change it; '' stands for none. */
export function decimalText(amount: string | number, decimals: Decimals = 2): string {
  const text = withDecimals(Number(amount), decimals)
  return amount !== '' && Number(text) === Number(amount) ? text : String(amount)
}
/** A stored amount as its field shows it. */
export const amountText = (stored: unknown): string => decimalText(amountOf(stored))

/** What it means when the user empties a field: no amount, 0, or the one that was there before. */
export type Emptied = 'none' | 'zero' | 'before'

/** What a field holds once it is left with this text; undefined when it can't hold that. */
export function settledAmount(
  text: string,
  before: string,
  { decimals = 2, emptied = 'none' }: { decimals?: Decimals; emptied?: Emptied } = {},
): string | undefined {
  if (!text.trim() && emptied !== 'zero') return emptied === 'none' ? '' : before
  const amount = isTooFine(text, decimals) ? undefined : typedNumber(text.trim() || 0)
  return amount === undefined ? undefined : withDecimals(decimals ? amount : Math.trunc(amount), decimals)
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

/** What percentage of the retail price is paid: all of it where there is no discount price. */
export const percentOfRetail = ({ retail, discount }: { retail: unknown; discount: unknown }): string =>
  Number(retail) && Number(discount) ? percentOf(discount, retail) : '100'

/** The same where it is stored beside the prices, as 0 where nobody has set it. */
export const shownRate = (rate: unknown, retail: unknown, discount: unknown): string =>
  Number(rate) ? amountText(rate) : percentOfRetail({ retail, discount })
/** A typed percentage as it is stored: all of the retail price is no discount. */
export const rateOf = <Rate>(typed: Rate): Rate | 0 => (Number(typed) > 0 && Number(typed) !== 100 ? typed : 0)
