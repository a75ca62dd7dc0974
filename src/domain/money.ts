import Big from 'big.js'

function decimal(amount: unknown): Big | undefined {
  try {
    return new Big(amount as string)
  } catch {
    return undefined
  }
}
const exact = (amount: unknown): Big => decimal(amount) ?? new Big(0)

/** Leaves a text that isn't a plain number unchanged, such as "1,234". */
function formatted(amount: unknown, decimals: number): string {
  if (typeof amount === 'string' && amount.trim() && !decimal(amount)) return amount
  const text = exact(amount).toFixed(decimals)
  return Number(text) ? text : text.replace('-', '')
}
/** An amount with two decimals. "0.00" if missing. */
export const money2 = (amount: unknown): string => formatted(amount, 2)
/** A price that may need more than two decimals, such as that of a minute. */
export const smallPrice = (amount: unknown): string =>
  formatted(amount, Math.max(2, exact(amount).toFixed().split('.')[1]?.length ?? 0))
/** An amount rounded to a whole number. */
export const rounded = (amount: unknown): string => formatted(amount, 0)

// Exact calculations: as floats, 120.3 - 100.1 is 20.200000000000003. An amount that isn't a number counts as 0.
export const plus = (...amounts: readonly unknown[]): number =>
  amounts.reduce<Big>((sum, amount) => sum.plus(exact(amount)), new Big(0)).toNumber()
export const minus = (amount: unknown, less: unknown): number => exact(amount).minus(exact(less)).toNumber()
export const times = (amount: unknown, factor: unknown): number => exact(amount).times(exact(factor)).toNumber()
/** Calls `plus`, `minus` or `times`. Undefined if an amount isn't a number, or if there are no amounts. */
export const calculateIfKnown = <Amounts extends unknown[]>(
  work: (...amounts: Amounts) => number,
  ...amounts: Amounts
): number | undefined => (amounts.length && amounts.every(decimal) ? work(...amounts) : undefined)
