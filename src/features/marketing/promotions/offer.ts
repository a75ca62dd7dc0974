import type { ActivityDetail } from '@/api/marketing'
import { minus, times } from '@/domain/money'
import { percentOff } from '@/domain/orders'

/** What an order must reach before it gets cheaper, by the number under which it is stored. */
export const thresholds = { none: 1, nthPiece: 2, pieces: 3, money: 4 } as const
export type Threshold = (typeof thresholds)[keyof typeof thresholds]

/** How it gets cheaper, by the number under which it is stored. */
export const discounts = { rate: 1, moneyOff: 2, piecesFree: 3, nthHalfPrice: 4 } as const
export type Discount = (typeof discounts)[keyof typeof discounts]

const { rate, moneyOff, piecesFree, nthHalfPrice } = discounts
/** What each threshold can be joined with; machines know no other pairs. */
const offered: Record<Threshold, readonly [Discount, ...Discount[]]> = {
  [thresholds.none]: [rate, moneyOff],
  [thresholds.nthPiece]: [nthHalfPrice],
  [thresholds.pieces]: [rate, moneyOff, piecesFree],
  [thresholds.money]: [rate, moneyOff],
}
export const discountsFor = (threshold: Offer['threshold']): readonly Discount[] =>
  threshold === unknown ? [] : offered[threshold]
export const hasLeast = (threshold: Offer['threshold']): boolean =>
  threshold === thresholds.pieces || threshold === thresholds.money

/** Nothing is chosen: the stored one is none that this editor offers. */
export const unknown = 0

/** What a buyer gets, and for what. Amounts are texts, '' for none. */
export interface Offer {
  threshold: Threshold | typeof unknown
  /** From so many pieces, or so much money, on. */
  least: string
  discount: Discount | typeof unknown
  /** What is left to pay in tenths of the price (8.5 is 15 % off), money, free pieces, or which piece is half price. */
  value: string
}

/** After another threshold was chosen: a discount that it doesn't offer gives way to the first that it does. */
export function withThreshold({ discount, value }: Offer, threshold: Threshold): Offer {
  const stays = discount !== unknown && offered[threshold].includes(discount)
  return { threshold, least: '', discount: stays ? discount : offered[threshold][0], value: stays ? value : '' }
}
export const withDiscount = (offer: Offer, discount: Discount): Offer => ({ ...offer, discount, value: '' })

export const blankOffer: Offer = { threshold: thresholds.none, least: '', discount: rate, value: '' }

type Stored = Pick<ActivityDetail, 'active_door_type' | 'active_door' | 'active_type' | 'active_discount'>
const amount = (stored: unknown) => String((stored as string | null) ?? '')

export function readOffer(stored: Stored): Offer {
  const threshold = Number(stored.active_door_type) as Threshold
  const discount = Number(stored.active_type) as Discount
  if (!(threshold in offered)) return { threshold: unknown, least: '', discount: unknown, value: '' }
  const least = hasLeast(threshold) ? amount(stored.active_door) : ''
  // Without a value it can't be saved.
  if (!offered[threshold].includes(discount)) return { threshold, least, discount: unknown, value: '' }
  return { threshold, least, discount, value: amount(stored.active_discount) }
}
export const storedOffer = ({ threshold, least, discount, value }: Offer): Stored => ({
  active_door_type: threshold,
  active_door: hasLeast(threshold) ? Number(least) : 0,
  active_type: discount,
  active_discount: Number(value),
})

/** A rate as people say it: Chinese counts the tenths that are left to pay, other languages the percents that are not. */
export const spokenRate = (stored: string, inTenths: boolean): string =>
  inTenths || stored === '' ? stored : String(percentOff(stored))
/** The other way round. With two decimals at most, the percents give a rate of at most three. */
export const storedRate = (spoken: string, inTenths: boolean): string =>
  inTenths || spoken === '' ? spoken : String(times(minus(100, spoken), 0.1))
