import type { PlanLane } from '@/api/recipes'
import type { Id } from '@/api/records'
import { allMachineDev } from '@/deployment/devices'
import type { TextKey } from '@/language'
import type { QueryReader } from '@/navigation/query'
import { editorOf } from '@/shared/drinks/editors'
import { goodsUrlFun } from '@/shared/goods/goodsUrl'
import { hasWaterChannel, isBeansChannel, isVolumeChannel } from '@/shared/lanes/laneRules'

/** A lane as the plan's page passes it to the lane's page. */
export type HandedLane = PlanLane & { recipe_id: Id; col_dev: number; col_type: number }

/** Passed by the plan's page if the user edits several lanes together. `saved` deselects them there. */
export interface LaneAsker {
  saved: () => void
}

/** Adds the plan's id, model and family, which the pages of a lane need. */
export const withPlan = (lanes: readonly PlanLane[], plan: Omit<HandedLane, keyof PlanLane>): HandedLane[] =>
  lanes.map(lane => ({ ...lane, goods_cover: goodsUrlFun(lane.goods_cover || lane.cover || ''), ...plan }))

/** The lane or lanes in a field of the page's address. */
export const lanesIn = (query: QueryReader, field: 'channel' | 'channels'): HandedLane[] =>
  query.list<HandedLane>(field) ?? [query.json<HandedLane>(field) ?? []].flat()

export type AmountField = 'size' | 'water_size' | `water${1 | 2 | 3}_size`

/** An amount that a lane gives per second or dose, in ml. */
interface LaneAmount {
  field: AmountField
  title: TextKey
}
export const volume: LaneAmount = { field: 'size', title: 'pages.goods.volume' }

/** The kinds of water that brew the coffee beans of a lane. */
const waters: readonly LaneAmount[] = [
  { field: 'water1_size', title: 'pages.goods.waterInjection' },
  { field: 'water2_size', title: 'pages.goods.hotWater' },
  { field: 'water3_size', title: 'pages.goods.coldWater' },
]

/** The amounts that can be set for a lane. */
export function amountsOf({ channel_name, col_dev, col_type }: HandedLane): LaneAmount[] {
  const [family, model] = [Number(col_type), Number(col_dev)]
  const hasVolume = isVolumeChannel(family, model, channel_name)
  const { water } = editorOf('plan', family, model)
  const isMeasured = water && model !== allMachineDev.coffeeX // its plans have no volume for the water
  const hasWater = hasVolume && isMeasured && hasWaterChannel(model).includes(channel_name)
  return [
    ...(hasVolume ? [volume] : []),
    ...(hasWater ? [{ field: 'water_size', title: 'pages.goods.waterVolume' } as const] : []),
    ...(isBeansChannel(family, model, channel_name) ? waters : []),
  ]
}
