import type { GoodsRecord } from '@/api/goods'
import type { Amount } from '@/api/records'
import { money2 } from '@/domain/money'
import { t, type TextKey } from '@/language'

/** A price for `GoodsRow`. 0 means that it isn't set. */
export const goodsFigure = (label: TextKey, amount: Amount) => ({
  label: t(label),
  value: Number(amount) ? money2(amount) : t('common.none'),
})

/** The four prices of goods in the operator's library. */
export const goodsFigures = (goods: GoodsRecord) => [
  goodsFigure('pages.goods.costPrice', goods.master_cost_price),
  goodsFigure('pages.goods.retailPrice', goods.master_price),
  goodsFigure('pages.goods.discountPrice', goods.master_promotion_price),
  goodsFigure('pages.goods.membershipPrice', goods.master_member_price),
]
