import type { ChannelRecord } from '@/api/lanes'
import { allMachineDev } from '@/deployment/devices'
import { getSauceChannel } from '@/shared/lanes/laneRules'
import type { LaneBatchSelection } from '../editor/editedLanes'

const { saleType, freshType, iceCreamType, weightType, riceType, shareCarType, pizzaType, noodleType } = allMachineDev
const { cottonCandyType, frenchFriesType, hamburgerType, frenchFriesSodaWaterType, iceCreamIII } = allMachineDev
/** The families whose lanes can be set together. */
const setTogether: readonly number[] = [
  ...[saleType, freshType, weightType, riceType, shareCarType, pizzaType, noodleType],
  ...[frenchFriesType, hamburgerType, frenchFriesSodaWaterType],
]

/** The action for all lanes of a machine: set several together, or mix drinks from them. */
export function actionOnAll(family: number, model: number): 'batch' | 'drinks' | undefined {
  if (family === cottonCandyType || (family === iceCreamType && model !== iceCreamIII)) return 'drinks'
  return setTogether.includes(family) ? 'batch' : undefined
}

const numberOf = (lane: ChannelRecord) => Number(lane.new_channel_name)
const byNumber = (one: ChannelRecord, other: ChannelRecord) => numberOf(one) - numberOf(other)

/** Separates the sauces, and sorts the other lanes by displayed number. */
export function laneGroups(lanes: readonly ChannelRecord[], family: number) {
  const sauces = getSauceChannel(family)
  const isSauce = (lane: ChannelRecord) => sauces.includes(numberOf(lane))
  return { selling: lanes.filter(lane => !isSauce(lane)).sort(byNumber), sauces: lanes.filter(isSauce) }
}

/** Combines lanes whose goods have the same title: keeps the first one, with the stock of all. */
export function stockByGoods(lanes: readonly ChannelRecord[]): ChannelRecord[] {
  const goods = new Map<string, ChannelRecord>()
  for (const lane of lanes) {
    const title = lane.channel_goods_title || ''
    const first = goods.get(title)
    const stock = (Number(first?.channel_stock) || 0) + (Number(lane.channel_stock) || 0)
    goods.set(title, { ...(first ?? lane), channel_stock: stock })
  }
  return [...goods.values()].sort(byNumber)
}

export const laneBatch = (
  machine: { machine_id: number; machine_type: number; machine_dev: number },
  lanes: readonly ChannelRecord[],
): LaneBatchSelection => ({
  machineId: machine.machine_id,
  machineType: machine.machine_type,
  machineDev: machine.machine_dev,
  channelNum: lanes.map(lane => lane.new_channel_name),
  hChannelNum: lanes.map(lane => lane.channel_name),
  goodsIds: lanes.map(lane => lane.goods_master_id || -1),
  channelGoodsIds: lanes.map(lane => lane.channel_goods_id),
  channelStyles: lanes.map(lane => Number(lane.channel_style)),
  moreCapacity: lanes.map(lane => lane.channel_capacity),
  channelIds: lanes.map(lane => lane.channel_id),
})
