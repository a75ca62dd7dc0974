import type { PlanDrink, PlanLane } from '@/api/recipes'
import { imgUrl } from '@/deployment'
import { t } from '@/language'
import { drinkTile } from '@/shared/lanes/drinkTile'
import { goodsUrlFun } from '@/shared/goods/goodsUrl'
import { laneName, type TileContent } from '@/shared/lanes/laneTile'

const pictureAt = (path = '') => path && imgUrl + goodsUrlFun(path)

export const planLaneTile = (lane: PlanLane): TileContent => ({
  picture: pictureAt(lane.goods_cover),
  title: lane.goods_title || t('pages.market.selectGoods'),
  figures: [],
  name: laneName(lane.channel_name),
})

export function planDrinkTile(drink: PlanDrink): TileContent {
  const good = Number(drink.state) === 1
  return drinkTile({
    title: drink.title || drink.goods_title,
    picture: pictureAt(drink.goods_cover || drink.cover),
    retail: drink.price,
    discount: drink.promotion_price,
    member: drink.member_price,
    state: { good, text: t(good ? 'common.normal' : 'common.abnormal') },
  })
}
