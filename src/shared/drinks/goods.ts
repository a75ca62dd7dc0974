import type { CollocationDetail } from '@/api/drinks'
import type { GoodsRecord } from '@/api/goods'
import type { PlanGoods } from '@/api/recipes'
import type { Amount, Id } from '@/api/records'
import { amountOf, percentOf, priceAt, rateOf } from '@/domain/prices'
import type { TextKey } from '@/language'
import { goodsUrlFun } from '@/shared/goods/goodsUrl'
import type { Editor } from './editors'
import { partsOf } from './stored/parts'

/** A price, or '' if there is none. */
export type Price = Amount | ''

/** The goods that a drink is sold as. */
export interface DrinkGoods {
  id: Id
  title: string
  picture: string
  cost: Price
  price: Price
  smallPrice: Price
  discount: Price
  /** The discount price in percent of the retail price. */
  rate: Price
  member: Price
  tax: Price
  categoryId: Id
  category: string
  disabled: boolean
}
export type PriceName = 'cost' | 'price' | 'smallPrice' | 'discount' | 'member'
interface GoodsFault {
  text: TextKey
  at: keyof DrinkGoods
}
export const noGoods = (): DrinkGoods => ({
  id: 0,
  title: '',
  picture: '',
  categoryId: 0,
  category: '',
  disabled: false,
  cost: '',
  price: '',
  smallPrice: '',
  discount: '',
  rate: 0,
  member: '',
  tax: '',
})

/** Keeps the ids, since replies about plans lack them. */
export function readPlanGoods(goods: DrinkGoods, stored: PlanGoods): void {
  const { title = '', cover = '', cate_title = '' } = partsOf(stored)
  Object.assign(goods, {
    title,
    picture: goodsUrlFun(cover),
    cost: amountOf(stored.cost_price),
    price: amountOf(stored.price),
    discount: amountOf(stored.promotion_price),
    member: amountOf(stored.member_price),
    rate: percentOf(stored.promotion_price, stored.price),
    category: cate_title,
    disabled: Number(stored.state) !== 1,
  } satisfies Partial<DrinkGoods>)
}

export function readMachineGoods(goods: DrinkGoods, stored: CollocationDetail): void {
  Object.assign(goods, {
    id: stored.goods_master_id,
    title: stored.collocation_title,
    picture: stored.collocation_pic,
    cost: amountOf(stored.coll_cost_price),
    price: amountOf(stored.coll_price),
    smallPrice: amountOf(stored.price1),
    discount: amountOf(stored.coll_discount_price),
    rate: amountOf(stored.coll_rate, 0),
    member: amountOf(stored.coll_member_price),
    tax: amountOf(stored.goods_tax),
    categoryId: stored.coll_cate_id,
    category: Number(stored.coll_cate_id) ? stored.coll_cate_title : '',
    disabled: Number(stored.collocation_state) === 0,
  } satisfies DrinkGoods)
}

/** Sells the drink as these goods. `disabled` stays, and so does the tax of a milk tea. */
export function sellAs(
  goods: DrinkGoods,
  chosen: GoodsRecord,
  { context, milkTea }: Pick<Editor, 'context' | 'milkTea'>,
): void {
  const { master_price: price, master_promotion_price: discount, master_discount_rate: rate } = chosen
  const computed = context === 'machine' && milkTea ? '' : percentOf(discount, price)
  Object.assign(goods, {
    id: chosen.master_id,
    title: chosen.master_title,
    picture: chosen.master_cover,
    cost: amountOf(chosen.master_cost_price),
    price: amountOf(price),
    smallPrice: amountOf(price),
    discount: amountOf(discount),
    rate: Number(rate) ? Number(rate).toFixed(2) : computed,
    member: amountOf(chosen.master_member_price),
    ...(!milkTea && { tax: amountOf(chosen.goods_tax) }),
    categoryId: chosen.master_cate,
    category: Number(chosen.master_cate) ? chosen.goods_cate_name : '',
  } satisfies Partial<DrinkGoods>)
}

/** Sets a typed price. 0 removes it. */
export const setPrice = (goods: DrinkGoods, name: PriceName, typed: string): void =>
  void (goods[name] = Number(typed) > 0 ? typed : '')

/** Sets a typed discount rate, and the discount price with it. */
export function setDiscountRate(goods: DrinkGoods, typed: string): void {
  goods.rate = rateOf(typed) || '0.00'
  setPrice(goods, 'discount', priceAt(goods.rate, goods.price))
}

/** The first error in a drink's goods and prices. */
export function goodsFault({ title, price, discount, member }: DrinkGoods): GoodsFault | undefined {
  const notBelow = (one: Price, other: Price) => one !== '' && Number(one) >= Number(other)
  if (!title) return { text: 'pages.goods.goodsTip', at: 'title' }
  if (!Number(price)) return { text: 'pages.goods.retailPriceTip1', at: 'price' }
  if (notBelow(discount, price)) return { text: 'pages.goods.discountPriceTip1', at: 'discount' }
  if (discount !== '' && notBelow(member, discount)) return { text: 'pages.goods.membershipPriceTip1', at: 'member' }
  if (notBelow(member, price)) return { text: 'pages.goods.membershipPriceTip2', at: 'member' }
  return undefined
}
