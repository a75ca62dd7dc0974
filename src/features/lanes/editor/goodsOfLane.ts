import type { GoodsRecord } from '@/api/goods'
import type { Amount, Id } from '@/api/records'
import { amountOf, percentOf, priceAt, rateOf } from '@/domain/prices'
import { byKind, byMeaning, inParts, same, type Merge } from '@/shared/page/merges'

/** The goods of a lane, and their prices: texts if typed, numbers if loaded. '' and 0 mean no price. */
export interface LaneGoods {
  /** The id in the library; 0: none, -1: unknown, so a save keeps the lane's goods. */
  id: Id
  name: string
  category: string
  picture: string
  tax: Amount
  cost: Amount
  price: Amount
  discountPrice: Amount
  /** The discount price in percent of the retail price. */
  rate: Amount
  /** The user has typed the rate: if the retail price changes, the discount price follows. */
  keepsRate: boolean
  memberPrice: Amount
  coldPrice: Amount
  cupLidPrice: Amount
}
export const noGoods: LaneGoods = {
  id: 0,
  name: '',
  category: '',
  picture: '',
  tax: 0,
  cost: '',
  price: '',
  discountPrice: '',
  rate: 0,
  keepsRate: false,
  memberPrice: '',
  coldPrice: '',
  cupLidPrice: '',
}

const byPrice = byMeaning<Amount>(price => price || '')
const mergedParts = inParts<LaneGoods>({
  cost: byPrice,
  price: byPrice,
  discountPrice: byPrice,
  memberPrice: byPrice,
  coldPrice: byPrice,
  cupLidPrice: byPrice,
})
/**
 * Merges price by price. A rate that the user has typed stays, and sets the discount price. Any other rate is recalculated only if
 * the retail price and the discount price come from different people.
 */
const mergedPrices: Merge<LaneGoods> = (mine, base, theirs, onConflict) => {
  const both = mergedParts(mine, base, theirs, onConflict)
  if (mine.keepsRate && !same(mine.rate, base.rate)) return withRate(both, mine.rate)
  const isPricedAs = (one: LaneGoods) => same([one.price, one.discountPrice], [both.price, both.discountPrice])
  const { rate } = [theirs, mine].find(isPricedAs) ?? { rate: percentOf(both.discountPrice, both.price) }
  return { ...both, rate, keepsRate: theirs.keepsRate }
}
const mergedByGoods = byKind<LaneGoods>(({ name }) => name, mergedPrices)
/** Once the user has picked other goods, merges only the prices that `withGoods` keeps. */
export const mergedGoods: Merge<LaneGoods> = (mine, base, theirs, onConflict) => {
  const both = mergedByGoods(mine, base, theirs, onConflict)
  if (both !== mine) return both // `byKind` returns `mine` itself if the user has picked other goods
  const { coldPrice, cupLidPrice } = mergedParts(mine, base, theirs, onConflict)
  return { ...mine, coldPrice, cupLidPrice }
}

/** Replaces the lane's goods with others from the library. The cold price and the cup-lid price stay. */
export const withGoods = (former: LaneGoods, goods: GoodsRecord): LaneGoods => ({
  ...former,
  id: goods.master_id || 0,
  name: goods.master_title,
  category: Number(goods.master_cate) ? goods.goods_cate_name : '',
  picture: goods.master_cover,
  tax: amountOf(goods.goods_tax),
  cost: amountOf(goods.master_cost_price),
  price: amountOf(goods.master_price),
  discountPrice: amountOf(goods.master_promotion_price),
  rate: amountOf(goods.master_discount_rate, 0),
  keepsRate: false,
  memberPrice: amountOf(goods.master_member_price),
})

export const isSet = (price: Amount): boolean => price !== '' && price !== 0

export type PriceField = 'cost' | 'price' | 'discountPrice' | 'memberPrice' | 'coldPrice' | 'cupLidPrice'

/** A typed 0 removes the price. */
const orNone = (price: Amount): Amount => (price === '' || Number(price) > 0 ? price : 0)

export function withPrice(goods: LaneGoods, field: PriceField, typed: string): LaneGoods {
  const next = { ...goods, [field]: orNone(typed) }
  if (field === 'price' && goods.keepsRate) return withRate(next, goods.rate)
  const changesRate = field === 'price' || field === 'discountPrice'
  return changesRate ? { ...next, rate: percentOf(next.discountPrice, next.price), keepsRate: false } : next
}

export const withRate = (goods: LaneGoods, typed: Amount): LaneGoods => {
  const rate = rateOf(typed)
  return { ...goods, rate, keepsRate: true, discountPrice: orNone(priceAt(rate, goods.price)) }
}
