import type { GoodsRecord } from '@/api/goods'
import type { Amount } from '@/api/records'
import { amountOf, percentOf, priceAt } from '@/domain/prices'
import type { LaneForm } from './laneForm'

/** Goods of the library take the place of the lane's. What they cost cold, and what a cup lid costs, the lane keeps. */
export const withGoods = (form: LaneForm, goods: GoodsRecord): LaneForm => ({
  ...form,
  goodsId: goods.master_id || 0,
  goodsName: goods.master_title,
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

/** What the goods of a lane cost in it. */
export const pricesOfGoods = [
  'cost',
  'price',
  'discountPrice',
  'rate',
  'memberPrice',
  'coldPrice',
  'cupLidPrice',
] as const
export type PriceField = Exclude<(typeof pricesOfGoods)[number], 'rate'>

/** 0 takes a price away. */
const orNone = (price: string): Amount => (price === '' || Number(price) > 0 ? price : 0)

/** The user has typed a price. */
export function withPrice(form: LaneForm, field: PriceField, typed: string): LaneForm {
  const next = { ...form, [field]: orNone(typed) }
  const changesRate = field === 'price' || field === 'discountPrice'
  return changesRate ? { ...next, rate: percentOf(next.discountPrice, next.price) } : next
}

/** The user has typed a discount rate, from which the discount price follows. */
export const withRate = (form: LaneForm, rate: string): LaneForm => ({
  ...form,
  rate: orNone(rate),
  discountPrice: orNone(priceAt(rate, form.price)),
})
