import Big from 'big.js'

/** After how many plays a member has paid this amount. "∞" if a play is free. */
export const playsFor = (amount: number, price: number): number | '∞' =>
  price ? new Big(amount).div(price).round(0, Big.roundUp).toNumber() : '∞'
