import type { GoodsRecord } from '@/api/goods'
import type { Amount } from '@/api/records'
import { money2, times } from '@/domain/money'
import { typedNumber } from '@/domain/numbers'
import type { LaneForm } from './laneForm'

/** The number of an amount; '' for none. */
export const amount = (value: unknown): Amount => Number(value) || ''
/** A rate with two decimals; 0 for none. */
export const percent = (value: unknown): Amount => (Number(value) ? money2(value) : 0)

/** Goods of the library take the place of the lane's. What they cost cold, and what a cup lid costs, the lane keeps. */
export const withGoods = (form: LaneForm, goods: GoodsRecord): LaneForm => ({
  ...form,
  goodsId: goods.master_id || 0,
  goodsName: goods.master_title,
  category: Number(goods.master_cate) ? goods.goods_cate_name : '',
  picture: goods.master_cover,
  tax: amount(goods.goods_tax),
  cost: amount(goods.master_cost_price),
  price: amount(goods.master_price),
  discountPrice: amount(goods.master_promotion_price),
  rate: percent(goods.master_discount_rate),
  memberPrice: amount(goods.master_member_price),
})

/** Whether a price was set; a typed "0.00" was. */
export const isSet = (price: Amount): boolean => price !== '' && price !== 0

const optional = ['coldPrice', 'cupLidPrice'] as const
export type PriceField = 'cost' | 'price' | 'discountPrice' | 'memberPrice' | (typeof optional)[number]

/** What the goods of a lane cost in it. */
export const pricesOfGoods = ['cost', 'price', 'discountPrice', 'rate', 'memberPrice', ...optional] as const

/** The user has typed a price. 0 takes it away; an emptied field keeps its price, unless the price is optional. */
export function withPrice(form: LaneForm, field: PriceField, text: string): LaneForm {
  const typed = typedNumber(text)
  if (!text.trim() && !optional.some(one => one === field)) return form
  const next = { ...form, [field]: typed === undefined ? '' : typed > 0 ? money2(typed) : 0 }
  return field === 'price' || field === 'discountPrice' ? { ...next, rate: rateOf(next) } : next
}

function rateOf({ price, discountPrice }: LaneForm): Amount {
  const rate = (Number(discountPrice) / Number(price)) * 100
  return Number.isFinite(rate) ? money2(rate) : 0
}

/** The user has typed a discount rate, from which the discount price follows. */
export function withRate(form: LaneForm, text: string): LaneForm {
  const typed = typedNumber(text) ?? 0
  if (typed === Number(form.rate)) return form
  const rate = typed > 0 ? money2(typed) : '0.00'
  const follows = typed !== 0 || isSet(form.discountPrice)
  return { ...form, rate, ...(follows && { discountPrice: money2(times(form.price, rate) / 100) }) }
}
