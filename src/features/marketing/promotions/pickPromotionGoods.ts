import type { Id } from '@/api/records'
import { definePicker } from '@/shared/page/definePicker'
import type { Targets } from '../ranges'

const picker = definePicker<{ targets: Targets; /** Already chosen. */ goods: readonly Id[] }, readonly Id[]>(
  'managementItem_12/salesPromotionAdd/salesSelectGoods',
)

/** Lets the user choose goods that are sold where a promotion runs. */
export const pickPromotionGoods = picker.pick
export const usePromotionGoodsPick = picker.useGiven
