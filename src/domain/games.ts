import Big from 'big.js'

/** How many plays cost this amount. "∞" if a play is free. */
export const playsFor = (amount: number, price: number): number | '∞' =>
  price ? new Big(amount).div(price).round(0, Big.roundUp).toNumber() : '∞'
