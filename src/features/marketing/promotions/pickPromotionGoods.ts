import type { Id } from '@/api/records'
import { definePicker } from '@/shared/page/definePicker'
import type { Targets } from '../ranges'

const picker = definePicker<{ targets: Targets; /** What is chosen already. */ goods: readonly Id[] }, readonly Id[]>(
  'managementItem_12/salesPromotionAdd/salesSelectGoods',
)

/** Lets the user choose among what is sold where a promotion runs; gives the ids, at least one, or undefined. */
export const pickPromotionGoods = picker.pick
/** For the page on which they are chosen. */
export const usePromotionGoodsPick = picker.useGiven
