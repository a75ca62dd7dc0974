import Big from 'big.js'

/** After how many plays this amount has been paid; "∞" when a play costs nothing. */
export const playsFor = (amount: number, price: number | undefined): number | '∞' =>
  price ? new Big(amount).div(price).round(0, Big.roundUp).toNumber() : '∞'

/** A chance in percent as the machine keeps it: with two decimals at most, 0 for what is no number. */
export const chance = (percent: number | undefined): number => new Big(percent ?? 0).round(2).toNumber()
