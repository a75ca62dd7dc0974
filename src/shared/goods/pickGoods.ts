import type { GoodsRecord } from '@/api/goods'
import { definePicker } from '../page/definePicker'

/** A goods with all that can be taken over from it; an amount that isn't set is 0. */
export interface PickedGoods extends GoodsRecord {
  master_discount_rate: number
  goods_tax: NonNullable<GoodsRecord['goods_tax']>
}

const picker = definePicker<{ /** For a machine that prints phone cases. */ phone?: boolean }, PickedGoods>(
  'managementItem_5/changeGoods/changeGoods',
)
/** Lets the user choose one goods of his library; undefined when he comes back without. */
export const pickGoods = (given: Parameters<typeof picker.pick>[0] = {}) => picker.pick(given)
/** For the page on which it is chosen. */
export const useGoodsPick = picker.useGiven
