import type { CollocationRecord } from '@/api/drinks'
import type { Amount } from '@/api/records'
import { baseUrl, imgUrl } from '@/deployment'
import { phrase, t } from '@/language'
import { salePrices, type TileContent } from './laneTile'

export interface ListedDrink {
  title: string | undefined
  /** The picture's address, or ''. */
  picture: string
  retail: Amount
  discount: Amount
  member: Amount
  /** Whether the drink can be bought, if the list shows that. */
  state?: { good: boolean; text: string }
}

/** The tile of a drink. */
export const drinkTile = ({ title, picture, retail, discount, member, state }: ListedDrink): TileContent => ({
  title: title || t('own.drink.choose'),
  picture,
  figures: salePrices(retail, discount, member),
  ...(state && { name: t('common.status'), state: { text: state.text, tone: state.good ? 'good' : 'bad' } }),
})

/** The tile of a drink on a milk-tea or coffee machine. */
export function machineDrinkTile(drink: CollocationRecord): TileContent {
  const good = Number(drink.coll_state) !== 0
  return drinkTile({
    title: drink.cate_title,
    // `goods_cover` is on the platform's server, not on the picture server.
    picture: drink.goods_cover ? baseUrl + drink.goods_cover : drink.cate_pic && imgUrl + drink.cate_pic,
    retail: drink.coll_price ?? 0,
    discount: drink.coll_discount_price ?? 0,
    member: drink.coll_member_price ?? 0,
    state: { good, text: phrase(good ? 'common.normal' : 'common.disable') },
  })
}
