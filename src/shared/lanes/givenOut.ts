// Goods that a machine gives out without a sale: on the operator's command, or for a pick-up code.
import type { ChannelRecord } from '@/api/lanes'
import { machineFamilies } from '@/domain/machineFamilies'

const { saleType, freshType, iceCreamType, juiceType, pizzaType } = machineFamilies
const { frenchFriesType, hamburgerType, frenchFriesSodaWaterType } = machineFamilies

const ofPieces: readonly number[] = [
  ...[saleType, freshType, pizzaType],
  ...[frenchFriesType, hamburgerType, frenchFriesSodaWaterType],
]
/** Whether machines of a family can give out single pieces without a sale. */
export const givesPieces = (family: number): boolean => ofPieces.includes(family)

/**
 * Whether the machine needs this lane each time it gives something out: on ice-cream machines lanes 1 (ice cream) and 8 (cups), on
 * juice machines all lanes.
 */
export const isAlwaysUsed = (family: number, lane: ChannelRecord): boolean =>
  family === juiceType || (family === iceCreamType && [1, 8].includes(Number(lane.new_channel_name)))

/** The displayed numbers of the lanes, joined by commas. */
export const laneNumbers = (lanes: readonly ChannelRecord[]): string =>
  lanes.map(lane => lane.new_channel_name).join(',')
/** The ids of a lane and its goods. */
export const laneGoods = ({ channel_id, channel_goods_id: goods_id }: ChannelRecord) => ({ channel_id, goods_id })
/** Stands for all lanes of a juice machine, since they work together. */
export const juiceLane = '01'
