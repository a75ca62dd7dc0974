import type { CollocationRecord } from '@/api/drinks'
import { imgUrl } from '@/deployment'
import { phrase } from '@/language'
import { drinkFace } from '@/shared/drinks/drinkFace'

/** A drink of a milk-tea or coffee machine as its tile shows it. */
export function machineDrinkFace(drink: CollocationRecord) {
  const good = Number(drink.coll_state) !== 0
  return drinkFace({
    title: drink.cate_title,
    picture: drink.cate_pic && imgUrl + drink.cate_pic,
    retail: drink.coll_price ?? 0,
    discount: drink.coll_discount_price ?? 0,
    member: drink.coll_member_price ?? 0,
    state: { good, text: phrase(good ? 'common.normal' : 'common.disable') },
  })
}
