import Big from 'big.js'

/** After how many plays this amount has been paid; "∞" when a play costs nothing. */
export const playsFor = (amount: number, price: number): number | '∞' =>
  price ? new Big(amount).div(price).round(0, Big.roundUp).toNumber() : '∞'
