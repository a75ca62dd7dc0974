import Big from 'big.js'

/** Converts an amount to an exact decimal. Undefined if it isn't a number. */
function decimal(amount: unknown): Big | undefined {
  try {
    return new Big(amount as string)
  } catch {
    return undefined
  }
}
/** The same, but returns 0 if the amount isn't a number. */
const exact = (amount: unknown): Big => decimal(amount) ?? new Big(0)

/** Formats an amount. A text that isn't a plain number, such as "1,234.50", stays unchanged. */
function formatted(amount: unknown, decimals: number): string {
  if (typeof amount === 'string' && amount.trim() && !decimal(amount)) return amount
  const text = exact(amount).toFixed(decimals)
  return Number(text) ? text : text.replace('-', '')
}
/** An amount with two decimals. "0.00" if missing. */
export const money2 = (amount: unknown): string => formatted(amount, 2)
/** A price for something small, such as a minute: keeps all its decimals, and shows at least two. */
export const smallPrice = (amount: unknown): string =>
  formatted(amount, Math.max(2, exact(amount).toFixed().split('.')[1]?.length ?? 0))
/** An amount rounded to a whole number. */
export const rounded = (amount: unknown): string => formatted(amount, 0)

// Exact calculations: as floats, 120.3 - 100.1 is 20.200000000000003. An amount that isn't a number counts as 0.
export const plus = (...amounts: readonly unknown[]): number =>
  amounts.reduce<Big>((sum, amount) => sum.plus(exact(amount)), new Big(0)).toNumber()
export const minus = (amount: unknown, less: unknown): number => exact(amount).minus(exact(less)).toNumber()
export const times = (amount: unknown, factor: unknown): number => exact(amount).times(exact(factor)).toNumber()
/** Calls `work`, one of these functions. Undefined if an amount isn't a number, or if there are no amounts. */
export const calculateIfKnown = <Amounts extends unknown[]>(
  work: (...amounts: Amounts) => number,
  ...amounts: Amounts
): number | undefined => (amounts.length && amounts.every(decimal) ? work(...amounts) : undefined)
