import type { PlanDrink, PlanLane } from '@/api/recipes'
import { imgUrl } from '@/deployment'
import { t } from '@/language'
import { drinkFace } from '@/shared/lanes/drinkFace'
import { goodsUrlFun } from '@/shared/goods/goodsUrl'
import { laneName, type TileFace } from '@/shared/lanes/laneFace'

const pictureAt = (path = '') => path && imgUrl + goodsUrlFun(path)

export const planLaneFace = (lane: PlanLane): TileFace => ({
  picture: pictureAt(lane.goods_cover),
  title: lane.goods_title || t('pages.market.selectGoods'),
  figures: [],
  name: laneName(lane.channel_name),
})

export function planDrinkFace(drink: PlanDrink): TileFace {
  const good = Number(drink.state) === 1
  return drinkFace({
    title: drink.title || drink.goods_title,
    picture: pictureAt(drink.goods_cover || drink.cover),
    retail: drink.price,
    discount: drink.promotion_price,
    member: drink.member_price,
    state: { good, text: t(good ? 'common.normal' : 'common.abnormal') },
  })
}
