import type { CollocationDetail } from '@/api/drinks'
import type { GoodsRecord } from '@/api/goods'
import type { PlanGoods } from '@/api/recipes'
import type { Amount, Id } from '@/api/records'
import { money2 } from '@/domain/money'
import { typedNumber } from '@/domain/numbers'
import type { TextKey } from '@/language'
import { goodsUrlFun } from '@/shared/goods/goodsUrl'
import type { Editor } from './editors'
import { partsOf } from './stored/parts'

/** A price that may be missing; a 0 that was typed is one. */
export type Price = Amount | ''

/** What a drink is sold as. */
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

/** A price as it is stored, where 0 stands for none. */
export const readPrice = (price: Amount | undefined): Price => Number(price) || ''

/** A price as users read it; what is being typed stays as it is. */
export const priceText = (price: Price): string => (typeof price === 'number' ? money2(price) : price)

/** A part in percent of the whole; 0 where there is no whole. */
export const percent = (part: unknown, whole: unknown): string => {
  const rate = (Number(part) / Number(whole)) * 100
  return (Number.isFinite(rate) ? rate : 0).toFixed(2)
}

/** Drinks of plans say neither which goods they are nor the category's id. */
export function readPlanGoods(goods: DrinkGoods, stored: PlanGoods): void {
  const { title = '', cover = '', cate_title = '' } = partsOf(stored)
  Object.assign(goods, {
    title,
    picture: goodsUrlFun(cover),
    cost: readPrice(stored.cost_price),
    price: readPrice(stored.price),
    discount: readPrice(stored.promotion_price),
    member: readPrice(stored.member_price),
    rate: percent(stored.promotion_price, stored.price),
    category: cate_title,
    disabled: Number(stored.state) !== 1,
  } satisfies Partial<DrinkGoods>)
}

export function readMachineGoods(goods: DrinkGoods, stored: CollocationDetail): void {
  Object.assign(goods, {
    id: stored.goods_master_id,
    title: stored.collocation_title,
    picture: stored.collocation_pic,
    cost: readPrice(stored.coll_cost_price),
    price: readPrice(stored.coll_price),
    smallPrice: readPrice(stored.price1),
    discount: readPrice(stored.coll_discount_price),
    rate: stored.coll_rate,
    member: readPrice(stored.coll_member_price),
    tax: readPrice(stored.goods_tax),
    categoryId: stored.coll_cate_id,
    category: Number(stored.coll_cate_id) ? stored.coll_cate_title : '',
    disabled: Number(stored.collocation_state) === 0,
  } satisfies DrinkGoods)
}

/** Sells the drink as these goods; whether it is on sale stays as it is. */
export function sellAs(
  goods: DrinkGoods,
  chosen: GoodsRecord,
  { context, milkTea }: Pick<Editor, 'context' | 'milkTea'>,
): void {
  const { master_price: price, master_promotion_price: discount, master_discount_rate: rate } = chosen
  const computed = context === 'machine' && milkTea ? '' : percent(discount, price)
  Object.assign(goods, {
    id: chosen.master_id,
    title: chosen.master_title,
    picture: chosen.master_cover,
    cost: readPrice(chosen.master_cost_price),
    price: readPrice(price),
    smallPrice: readPrice(price),
    discount: readPrice(discount),
    rate: Number(rate) ? Number(rate).toFixed(2) : computed,
    member: readPrice(chosen.master_member_price),
    tax: readPrice(chosen.goods_tax),
    categoryId: chosen.master_cate,
    category: Number(chosen.master_cate) ? chosen.goods_cate_name : '',
  } satisfies Partial<DrinkGoods>)
}

/** Sets the discount price by a rate that was typed, at least 0; a rate of 0 changes only a price that is there. */
export function discountBy(goods: DrinkGoods, typed: number): void {
  const rate = Math.max(0, typed)
  goods.rate = rate.toFixed(2)
  if (rate || goods.discount !== '') goods.discount = ((Number(goods.price) * rate) / 100).toFixed(2)
}

/** A price that the user has finished typing; an empty one is none. */
export function settlePrice(goods: DrinkGoods, name: PriceName): void {
  const price = typedNumber(goods[name])
  goods[name] = price === undefined || price < 0 ? '' : price.toFixed(2)
}

/** What keeps a drink from being sold like this, and where. */
export function goodsFault({ title, price, discount, member }: DrinkGoods): GoodsFault | undefined {
  const notBelow = (one: Price, other: Price) => one !== '' && Number(one) >= Number(other)
  if (!title) return { text: 'pages.goods.goodsTip', at: 'title' }
  if (!Number(price)) return { text: 'pages.goods.retailPriceTip1', at: 'price' }
  if (notBelow(discount, price)) return { text: 'pages.goods.discountPriceTip1', at: 'discount' }
  if (discount !== '' && notBelow(member, discount)) return { text: 'pages.goods.membershipPriceTip1', at: 'member' }
  if (notBelow(member, price)) return { text: 'pages.goods.membershipPriceTip2', at: 'member' }
  return undefined
}
