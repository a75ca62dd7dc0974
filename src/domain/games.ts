import Big from 'big.js'

/** The number of plays until a member has paid this amount. "∞" if they are free, or if the amount isn't a number. */
export const playsFor = (amount: number, price: number): number | '∞' =>
  price && !Number.isNaN(amount) ? new Big(amount).div(price).round(0, Big.roundUp).toNumber() : '∞'
