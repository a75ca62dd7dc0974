import type { ChannelRecord } from '@/api/lanes'
import { machineFamilies } from '@/domain/machineFamilies'
import { givesPieces, isAlwaysUsed, juiceLane, laneGoods, laneNumbers } from '@/shared/lanes/givenOut'
import { isLocker } from '@/shared/lanes/laneTile'

const { saleType, iceCreamType, juiceType } = machineFamilies

/** The most lanes that can dispense together; 0: any number. */
export const mostLanes = (family: number): number => (family === saleType ? 10 : 0)

export const isWorking = (lane: ChannelRecord): boolean => Number(lane.channel_state) === 1

/** Whether the user can select a lane. Ignores the limit, `mostLanes`. */
export const canBeChosen = (family: number, lane: ChannelRecord): boolean =>
  isWorking(lane) && !isAlwaysUsed(family, lane) && !(family === saleType && isLocker(lane))

/** What the command dispenses; undefined if the user must select a lane first. */
export function dispenseCommand(family: number, chosen: readonly ChannelRecord[]) {
  const lanes = chosen.filter(lane => !isAlwaysUsed(family, lane))
  const channel_name = laneNumbers(lanes)
  if (family === juiceType) return { channel_name: juiceLane, shopp_arr: null, goods_num: 1 }
  if (family === iceCreamType) return { channel_name, shopp_arr: lanes.map(laneGoods), goods_num: 1 }
  if (!givesPieces(family)) return { channel_name: null, shopp_arr: [], goods_num: null }
  if (!lanes.length) return undefined
  return { channel_name, shopp_arr: lanes.map(lane => ({ ...laneGoods(lane), goods_num: 1 })), goods_num: null }
}
