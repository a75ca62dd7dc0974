import { typedNumber } from './numbers'

/** Two decimals, rounded from the binary value: 0.125 is 0.13, 1.005 is 1.00. */
export const hundredths = (amount: number): string => amount.toFixed(2)

/**
 * Reads a stored amount. Returns `usual` if it is 0 or missing. A text that isn't a plain number, such as "1,234.50", stays: its
 * field shows it, and the user must correct it before he can save.
 */
export function amountOf(stored: unknown, usual: number | string = ''): number | string {
  const amount = Number(stored)
  return Number.isNaN(amount) && typeof stored === 'string' ? stored : amount || usual
}

/**
 * A field's decimals. "typed": as many as the user types. "money": two; more are an error, because an amount that is paid at once
 * must not be rounded.
 */
export type Decimals = number | 'typed' | 'money'
const withDecimals = (amount: number, decimals: Decimals) =>
  decimals === 'typed' ? String(amount) : amount.toFixed(decimals === 'money' ? 2 : decimals)

/** Whether money has more than two decimals. */
export const hasTooManyDecimals = (text: string, decimals: Decimals): boolean =>
  decimals === 'money' && /[.,]\d{3}/.test(text) && typedNumber(text) !== undefined

/** Formats an amount for its field, with the field's decimals unless they would change it. '' means no amount. */
export function decimalText(amount: string | number, decimals: Decimals = 2): string {
  const text = withDecimals(Number(amount), decimals)
  return amount !== '' && Number(text) === Number(amount) ? text : String(amount)
}
/** The same for a stored amount. */
export const amountText = (stored: unknown): string => decimalText(amountOf(stored))

/** The meaning of an emptied field: no amount, 0, or the previous amount. */
export type Emptied = 'none' | 'zero' | 'before'

/** The amount of a field that the user leaves with this text. Undefined if invalid. */
export function amountOnBlur(
  text: string,
  before: string,
  { decimals = 2, emptied = 'none' }: { decimals?: Decimals; emptied?: Emptied } = {},
): string | undefined {
  if (!text.trim() && emptied !== 'zero') return emptied === 'none' ? '' : before
  const amount = hasTooManyDecimals(text, decimals) ? undefined : typedNumber(text.trim() || 0)
  return amount === undefined ? undefined : withDecimals(decimals ? amount : Math.trunc(amount), decimals)
}

/** A part in percent of the whole. 0 without a whole. */
export function percentOf(part: unknown, whole: unknown): string {
  const rate = (Number(part) / Number(whole)) * 100
  return hundredths(Number.isFinite(rate) ? rate : 0)
}

/** The price at a rate in percent. */
export const priceAt = (rate: unknown, price: unknown): string => hundredths((Number(price) * Number(rate)) / 100)

/** The prices of goods, as their fields show them. Empty or 0: not set. */
export interface Prices {
  cost: string
  retail: string
  discount: string
  member: string
}

/** The discount price in percent of the retail price. 100 without a discount. */
export const percentOfRetail = ({ retail, discount }: { retail: unknown; discount: unknown }): string =>
  Number(retail) && Number(discount) ? percentOf(discount, retail) : '100'

/** The stored rate or, if that is 0, the calculated one. */
export const shownRate = (rate: unknown, retail: unknown, discount: unknown): string =>
  Number(rate) ? amountText(rate) : percentOfRetail({ retail, discount })
/** A typed rate for storing. 100 becomes 0, which means no discount. */
export const rateOf = <Rate>(typed: Rate): Rate | 0 => (Number(typed) > 0 && Number(typed) !== 100 ? typed : 0)
