import Big from 'big.js'

/** An amount with two decimals; "0.00" when there is none. */
export const money2 = (amount: unknown): string => {
  try {
    return new Big(amount as string).toFixed(2)
  } catch {
    return '0.00'
  }
}
