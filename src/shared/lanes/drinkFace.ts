import type { CollocationRecord } from '@/api/drinks'
import type { Amount } from '@/api/records'
import { baseUrl, imgUrl } from '@/deployment'
import { phrase, t } from '@/language'
import { salePrices, type TileFace } from './laneFace'

/** A drink of a list, whoever has it. */
export interface ListedDrink {
  title: string | undefined
  /** Address of its picture; empty while there is none. */
  picture: string
  retail: Amount
  discount: Amount
  member: Amount
  /** What is said of whether it is sold; missing where nothing is. */
  state?: { good: boolean; text: string }
}

/** A drink as its tile shows it. */
export const drinkFace = ({ title, picture, retail, discount, member, state }: ListedDrink): TileFace => ({
  title: title || t('own.drink.choose'),
  picture,
  figures: salePrices(retail, discount, member),
  ...(state && { name: t('common.status'), state: { text: state.text, tone: state.good ? 'good' : 'bad' } }),
})

/** A drink of a milk-tea or coffee machine as its tile shows it. */
export function machineDrinkFace(drink: CollocationRecord): TileFace {
  const good = Number(drink.coll_state) !== 0
  return drinkFace({
    title: drink.cate_title,
    // A picture of the goods lies with the app's own.
    picture: drink.goods_cover ? baseUrl + drink.goods_cover : drink.cate_pic && imgUrl + drink.cate_pic,
    retail: drink.coll_price ?? 0,
    discount: drink.coll_discount_price ?? 0,
    member: drink.coll_member_price ?? 0,
    state: { good, text: phrase(good ? 'common.normal' : 'common.disable') },
  })
}
