import type { GoodsDetail } from '@/api/goods'
import type { Id } from '@/api/records'
import { amountText, percentOf, type Prices } from '@/domain/prices'

export interface GoodsForm extends Prices {
  name: string
  otherName: string
  /** The category's id; 0: none. */
  category: Id
  /** The path of the first picture. */
  picture: string
  /** As stored, usually URI-encoded. */
  description: string
  otherDescription: string
}

export const newGoods: GoodsDetail = {
  master_title: '',
  master_alias_title: '',
  master_cost_price: 0,
  master_price: 0,
  master_promotion_price: 0,
  master_discount_rate: 100,
  master_member_price: 0,
  master_cate: 0,
  master_cover: '',
  master_show: '',
  master_distribution: 3,
  master_code: '',
  master_desc: '',
  master_alias_desc: '',
  label: [],
}

function picturesOf({ master_show, master_cover }: GoodsDetail): string[] {
  try {
    const pictures: unknown = JSON.parse(master_show)
    if (Array.isArray(pictures)) return pictures.map(String)
  } catch {
    // Empty or invalid: there is only the cover.
  }
  return [master_cover]
}

export const formOf = (goods: GoodsDetail): GoodsForm => ({
  name: goods.master_title ?? '',
  otherName: goods.master_alias_title ?? '',
  cost: amountText(goods.master_cost_price),
  retail: amountText(goods.master_price),
  discount: amountText(goods.master_promotion_price),
  member: amountText(goods.master_member_price),
  category: goods.master_cate,
  picture: picturesOf(goods)[0] ?? '',
  description: goods.master_desc ?? '',
  otherDescription: goods.master_alias_desc ?? '',
})

/** Unchanged fields, and those that the form lacks, go back as they were. */
export function sentGoods(goods: GoodsDetail, form: GoodsForm) {
  const before = formOf(goods)
  const samePrices = form.retail === before.retail && form.discount === before.discount
  const storedRate = samePrices ? (goods.master_discount_rate ?? '') : ''
  const pictures =
    form.picture === before.picture
      ? { goods_cover: goods.master_cover, master_show: goods.master_show ?? '' }
      : {
          goods_cover: form.picture,
          master_show: JSON.stringify([form.picture, ...picturesOf(goods).slice(1)]),
        }
  return {
    goods_title: form.name,
    goods_cost_price: Number(form.cost),
    goods_price: Number(form.retail),
    goods_promotion_price: Number(form.discount),
    goods_discount_rate: Number(storedRate === '' ? percentOf(form.discount, form.retail) : storedRate),
    goods_member_price: Number(form.member),
    goods_code: goods.master_code ?? '',
    goods_cate: Number(form.category) ? form.category : '',
    ...pictures,
    goods_desc: form.description,
    master_distribution: Number(goods.master_distribution) || 1,
    label: (goods.label ?? []).map(({ label_id }) => label_id).join(),
    master_alias_title: form.otherName,
    master_alias_desc: form.otherDescription,
  }
}
