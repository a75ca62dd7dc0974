import type { ActivityDetail } from '@/api/marketing'
import { minus, times } from '@/domain/money'
import { percentOff } from '@/domain/orders'

/** The conditions for a discount, by the server's numbers. */
export const thresholds = { none: 1, nthPiece: 2, pieces: 3, money: 4 } as const
export type Threshold = (typeof thresholds)[keyof typeof thresholds]

/** The kinds of discount, by the server's numbers. */
export const discounts = { rate: 1, moneyOff: 2, piecesFree: 3, nthHalfPrice: 4 } as const
export type Discount = (typeof discounts)[keyof typeof discounts]

const { rate, moneyOff, piecesFree, nthHalfPrice } = discounts
/** The discounts of each threshold. Machines know no other combinations. */
const offered: Record<Threshold, readonly [Discount, ...Discount[]]> = {
  [thresholds.none]: [rate, moneyOff],
  [thresholds.nthPiece]: [nthHalfPrice],
  [thresholds.pieces]: [rate, moneyOff, piecesFree],
  [thresholds.money]: [rate, moneyOff],
}
export const discountsFor = (threshold: Offer['threshold']): readonly Discount[] =>
  threshold === notOffered ? [] : offered[threshold]
export const hasLeast = (threshold: Offer['threshold']): boolean =>
  threshold === thresholds.pieces || threshold === thresholds.money

/** No option is selected, because the stored one isn't offered here. */
export const notOffered = 0

/** Amounts are texts, '' for none. */
export interface Offer {
  threshold: Threshold | typeof notOffered
  /** The minimum number of pieces or amount of money. */
  least: string
  discount: Discount | typeof notOffered
  /** The tenths left to pay (8.5 is 15 % off), the money off, the free pieces, or which piece is half price. */
  value: string
}

/** Keeps the discount if the new threshold offers it, else takes the threshold's first one. */
export function withThreshold({ discount, value }: Offer, threshold: Threshold): Offer {
  const stays = discount !== notOffered && offered[threshold].includes(discount)
  return { threshold, least: '', discount: stays ? discount : offered[threshold][0], value: stays ? value : '' }
}
export const withDiscount = (offer: Offer, discount: Discount): Offer => ({ ...offer, discount, value: '' })

export const blankOffer: Offer = { threshold: thresholds.none, least: '', discount: rate, value: '' }

type Stored = Pick<ActivityDetail, 'active_door_type' | 'active_door' | 'active_type' | 'active_discount'>
const amount = (stored: unknown) => String((stored as string | null) ?? '')

export function readOffer(stored: Stored): Offer {
  const threshold = Number(stored.active_door_type) as Threshold
  const discount = Number(stored.active_type) as Discount
  if (!(threshold in offered)) return { threshold: notOffered, least: '', discount: notOffered, value: '' }
  const least = hasLeast(threshold) ? amount(stored.active_door) : ''
  // The form can't be saved with an empty `value`, so the user has to choose a discount.
  if (!offered[threshold].includes(discount)) return { threshold, least, discount: notOffered, value: '' }
  return { threshold, least, discount, value: amount(stored.active_discount) }
}
export const storedOffer = ({ threshold, least, discount, value }: Offer): Stored => ({
  active_door_type: threshold,
  active_door: hasLeast(threshold) ? Number(least) : 0,
  active_type: discount,
  active_discount: Number(value),
})

/** A rate as people say it: in Chinese the tenths left to pay, elsewhere the percentage off. */
export const spokenRate = (stored: string, inTenths: boolean): string =>
  inTenths || stored === '' ? stored : String(percentOff(stored))
/** The reverse of `spokenRate`. */
export const storedRate = (spoken: string, inTenths: boolean): string =>
  inTenths || spoken === '' ? spoken : String(times(minus(100, spoken), 0.1))
