import type { GoodsRecord } from '@/api/goods'
import { definePicker } from '../page/definePicker'

/** Picked goods. A missing discount rate or tax is 0. */
export interface PickedGoods extends GoodsRecord {
  master_discount_rate: number
  goods_tax: NonNullable<GoodsRecord['goods_tax']>
}

const picker = definePicker<{ /** Only goods for phone-case machines. */ phone?: boolean }, PickedGoods>(
  'managementItem_5/changeGoods/changeGoods',
)
/** Lets the user pick goods from the library; undefined if he goes back. */
export const pickGoods = (given: Parameters<typeof picker.pick>[0] = {}) => picker.pick(given)
/** For the page that `pickGoods` opens. */
export const useGoodsPick = picker.useGiven
