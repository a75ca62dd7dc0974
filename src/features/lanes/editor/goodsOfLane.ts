import type { GoodsRecord } from '@/api/goods'
import type { Amount, Id } from '@/api/records'
import { amountOf, percentOf, priceAt, rateOf } from '@/domain/prices'
import { byKind, byMeaning, inParts, same, type Merge } from '@/shared/page/merges'

/** What a lane sells, and for how much. A price that is '' or 0 is none; as text it was typed, as number it came so. */
export interface LaneGoods {
  /** In the library; 0: none, -1: those that it has. */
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
  /** The rate was typed: the discount price follows from it, whoever changes the retail price. */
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

/** One that was taken away is none, as if it had never been there. */
const byPrice = byMeaning<Amount>(price => price || '')
const mergedParts = inParts<LaneGoods>({
  cost: byPrice,
  price: byPrice,
  discountPrice: byPrice,
  memberPrice: byPrice,
  coldPrice: byPrice,
  cupLidPrice: byPrice,
})
/** Each price is changed by itself. The rate follows from two of them, unless the user has typed it. */
const mergedPrices: Merge<LaneGoods> = (mine, base, theirs, onConflict) => {
  const both = mergedParts(mine, base, theirs, onConflict)
  if (mine.keepsRate && !same(mine.rate, base.rate)) return withRate(both, mine.rate)
  const isPricedAs = (one: LaneGoods) => same([one.price, one.discountPrice], [both.price, both.discountPrice])
  const { rate } = [theirs, mine].find(isPricedAs) ?? { rate: percentOf(both.discountPrice, both.price) }
  return { ...both, rate, keepsRate: theirs.keepsRate }
}
const mergedByGoods = byKind<LaneGoods>(({ name }) => name, mergedPrices)
/** What was typed for some goods isn't meant for others, but for the prices that `withGoods` leaves alone. */
export const mergedGoods: Merge<LaneGoods> = (mine, base, theirs, onConflict) => {
  const both = mergedByGoods(mine, base, theirs, onConflict)
  if (both !== mine) return both
  const { coldPrice, cupLidPrice } = mergedParts(mine, base, theirs, onConflict)
  return { ...mine, coldPrice, cupLidPrice }
}

/** Goods of the library take the place of the lane's. What they cost cold, and what a cup lid costs, the lane keeps. */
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

/** Whether a price was set; one that is stored as "0.00" was. */
export const isSet = (price: Amount): boolean => price !== '' && price !== 0

export type PriceField = 'cost' | 'price' | 'discountPrice' | 'memberPrice' | 'coldPrice' | 'cupLidPrice'

/** 0 takes a price away. */
const orNone = (price: Amount): Amount => (price === '' || Number(price) > 0 ? price : 0)

/** The user has typed a price. */
export function withPrice(goods: LaneGoods, field: PriceField, typed: string): LaneGoods {
  const next = { ...goods, [field]: orNone(typed) }
  if (field === 'price' && goods.keepsRate) return withRate(next, goods.rate)
  const changesRate = field === 'price' || field === 'discountPrice'
  return changesRate ? { ...next, rate: percentOf(next.discountPrice, next.price), keepsRate: false } : next
}

/** The user has typed a discount rate, from which the discount price follows. */
export const withRate = (goods: LaneGoods, typed: Amount): LaneGoods => {
  const rate = rateOf(typed)
  return { ...goods, rate, keepsRate: true, discountPrice: orNone(priceAt(rate, goods.price)) }
}
