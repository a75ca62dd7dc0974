import type { GoodsRecord } from '@/api/goods'
import type { Amount, Id } from '@/api/records'
import { amountOf, percentOf, priceAt } from '@/domain/prices'
import { byKind, inParts, type Merge } from '@/shared/page/merges'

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
  memberPrice: '',
  coldPrice: '',
  cupLidPrice: '',
}

/** Each price is changed by itself; the rate follows from two of them. */
const mergedPrices: Merge<LaneGoods> = (mine, known, came, takeBack) => {
  const both = inParts<LaneGoods>()(mine, known, came, takeBack)
  const isRateOf = (one: LaneGoods) => one.price === both.price && one.discountPrice === both.discountPrice
  return isRateOf(mine) || isRateOf(came) ? both : { ...both, rate: percentOf(both.discountPrice, both.price) }
}
const mergedByGoods = byKind<LaneGoods>(({ name }) => name, mergedPrices)
/** What was typed for some goods isn't meant for others, but for the prices that `withGoods` leaves alone. */
export const mergedGoods: Merge<LaneGoods> = (mine, known, came, takeBack) => {
  const both = mergedByGoods(mine, known, came, takeBack)
  if (both !== mine) return both
  const ofLane = (price: 'coldPrice' | 'cupLidPrice') => (mine[price] === known[price] ? came : mine)[price]
  return { ...mine, coldPrice: ofLane('coldPrice'), cupLidPrice: ofLane('cupLidPrice') }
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
  memberPrice: amountOf(goods.master_member_price),
})

/** Whether a price was set; one that is stored as "0.00" was. */
export const isSet = (price: Amount): boolean => price !== '' && price !== 0

export type PriceField = 'cost' | 'price' | 'discountPrice' | 'memberPrice' | 'coldPrice' | 'cupLidPrice'

/** 0 takes a price away. */
const orNone = (price: string): Amount => (price === '' || Number(price) > 0 ? price : 0)

/** The user has typed a price. */
export function withPrice(goods: LaneGoods, field: PriceField, typed: string): LaneGoods {
  const next = { ...goods, [field]: orNone(typed) }
  const changesRate = field === 'price' || field === 'discountPrice'
  return changesRate ? { ...next, rate: percentOf(next.discountPrice, next.price) } : next
}

/** The user has typed a discount rate, from which the discount price follows. */
export const withRate = (goods: LaneGoods, rate: string): LaneGoods => ({
  ...goods,
  rate: orNone(rate),
  discountPrice: orNone(priceAt(rate, goods.price)),
})
