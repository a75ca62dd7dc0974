// What a machine is told to give out without a sale: at once, or for a code.
import type { ChannelRecord } from '@/api/lanes'
import { machineFamilies } from '@/domain/machineFamilies'

const { iceCreamType, juiceType } = machineFamilies

/** Whether a lane takes part in everything that the machine gives out: ice and cups, or the fruit of a juice. */
export const isFixed = (family: number, lane: ChannelRecord): boolean =>
  family === juiceType || (family === iceCreamType && [1, 8].includes(Number(lane.new_channel_name)))

/** The lanes by the numbers that people see. */
export const laneNumbers = (lanes: readonly ChannelRecord[]): string =>
  lanes.map(lane => lane.new_channel_name).join(',')
/** A lane with its goods. */
export const laneGoods = ({ channel_id, channel_goods_id: goods_id }: ChannelRecord) => ({ channel_id, goods_id })
/** What a machine is told that presses juice; its lanes work together. */
export const juiceLane = '01'
