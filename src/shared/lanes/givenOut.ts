// Goods that a machine gives out without a sale: on the operator's command, or for a pick-up code.
import type { ChannelRecord } from '@/api/lanes'
import { machineFamilies } from '@/domain/machineFamilies'

const { saleType, freshType, iceCreamType, juiceType, pizzaType } = machineFamilies
const { frenchFriesType, hamburgerType, frenchFriesSodaWaterType } = machineFamilies

const ofPieces: readonly number[] = [
  ...[saleType, freshType, pizzaType],
  ...[frenchFriesType, hamburgerType, frenchFriesSodaWaterType],
]
/** Whether the machines of a family give out single pieces. */
export const givesPieces = (family: number): boolean => ofPieces.includes(family)

/** Whether the machine uses this lane whenever it gives something out. On ice-cream machines, 1 holds the ice cream, 8 the cups. */
export const isAlwaysUsed = (family: number, lane: ChannelRecord): boolean =>
  family === juiceType || (family === iceCreamType && [1, 8].includes(Number(lane.new_channel_name)))

/** The displayed numbers of the lanes. */
export const laneNumbers = (lanes: readonly ChannelRecord[]): string =>
  lanes.map(lane => lane.new_channel_name).join(',')
/** The ids of a lane and its goods. */
export const laneGoods = ({ channel_id, channel_goods_id: goods_id }: ChannelRecord) => ({ channel_id, goods_id })
/** Stands for all lanes of a juice machine, since they work together. */
export const juiceLane = '01'
