import { typedNumber } from './numbers'

/** Rounds to two decimals: 0.125 becomes 0.13, but 1.005 becomes 1.00, since it is slightly less as a float. */
export const hundredths = (amount: number): string => amount.toFixed(2)

/** Reads a stored amount for a field; `usual` if 0 or missing. Keeps invalid text, such as "1,234", for the user to correct. */
export function amountOf(stored: unknown, usual: number | string = ''): number | string {
  const amount = Number(stored)
  return Number.isNaN(amount) && typeof stored === 'string' ? stored : amount || usual
}

/**
 * How many decimals a field shows. "typed": as many as the user types. "money": two, and more are an error, since an amount that is
 * paid at once must not be rounded.
 */
export type Decimals = number | 'typed' | 'money'
const withDecimals = (amount: number, decimals: Decimals) =>
  decimals === 'typed' ? String(amount) : amount.toFixed(decimals === 'money' ? 2 : decimals)

/** Whether a field for "money" has more than two decimals. */
export const hasTooManyDecimals = (text: string, decimals: Decimals): boolean =>
  decimals === 'money' && /[.,]\d{3}/.test(text) && typedNumber(text) !== undefined

/** Formats an amount for its field, with these decimals unless they would change its value. */
export function decimalText(amount: string | number, decimals: Decimals = 2): string {
  const text = withDecimals(Number(amount), decimals)
  return amount !== '' && Number(text) === Number(amount) ? text : String(amount)
}
/** Formats a stored amount for its field, with at least two decimals. */
export const amountText = (stored: unknown): string => decimalText(amountOf(stored))

/** What a field holds after the user has emptied it: no amount, 0, or the previous amount. */
export type Emptied = 'none' | 'zero' | 'before'

/** The amount that a field holds once the user leaves it. `before` is the previous amount. Undefined if `text` is invalid. */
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

/** The discount price in percent: the stored rate or, if that is 0, the calculated one. */
export const shownRate = (rate: unknown, retail: unknown, discount: unknown): string =>
  Number(rate) ? amountText(rate) : percentOfRetail({ retail, discount })
/** A typed rate for storing. 100 becomes 0, which means no discount. */
export const rateOf = <Rate>(typed: Rate): Rate | 0 => (Number(typed) > 0 && Number(typed) !== 100 ? typed : 0)
