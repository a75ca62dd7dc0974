import type { ChannelDetail, ChannelRecord } from '@/api/lanes'
import type { Amount, Id } from '@/api/records'
import { picked } from '@/domain/records'

/** A lane as the page that shows it hands it over. */
export type HandedLane = ChannelRecord & {
  machine_id: Id
  machine_dev: number
  cold_price?: Amount
}

/** Several lanes of one machine, as the lane grid hands them over: in each list one entry a lane. */
export interface LaneBatchSelection {
  machineId: Id
  machineType: number
  machineDev: number
  /** The numbers that people see, and those in the machine. */
  channelNum: readonly string[]
  hChannelNum: readonly string[]
  /** The goods in the library; -1: none. */
  goodsIds: readonly Id[]
  /** The goods as the machine sells them; 0: none. */
  channelGoodsIds: readonly Id[]
  channelStyles: readonly number[]
  moreCapacity: readonly number[]
  channelIds: readonly Id[]
}

/** What is being edited: one lane, or several that get the same. Lists have one entry a lane. */
export interface EditedLanes {
  machine_id: Id
  family: number
  model: number
  isBatch: boolean
  /** The machine has no such lane, only drinks that are made as if it had. */
  isVirtual: boolean
  /** The numbers that people see, joined by commas: no rule about one lane's number knows several. */
  number: string
  numbers: readonly string[]
  /** The numbers in the machine. */
  names: readonly string[]
  ids: readonly Id[]
  /** The goods as the machine sells them; 0: none. */
  bindings: readonly Id[]
  /** A lane is among them that has no goods yet. */
  lacksGoods: boolean
  /** The goods in the library. */
  libraryIds: readonly (Id | undefined)[]
  /** What the server knows to lie in the lane; of several the most that lies in one. */
  stock: number
  capacities: readonly number[]
  /** 1 spring, 2 compartment. */
  styles: readonly number[]
}

/** One lane, which has goods. */
export const isSetUp = ({ isBatch, bindings }: EditedLanes): boolean => !isBatch && Boolean(Number(bindings[0]))

/** No goods; a 0 does not say so. */
const isNone = (id: Id | null | undefined): boolean => id === undefined || id === null || id === '' || +id === -1

export type ReadLane = HandedLane & { goods_id: Id }
/** What else the detail holds is not about the lane as it is listed. */
const toldFields = [
  'goods_id',
  'goods_master_id',
  'goods_size',
  'goods_water_size',
  'water1_size',
  'water2_size',
  'water3_size',
] as const satisfies readonly (keyof ChannelDetail)[]

/**
 * A lane with what only the server knows about it. When that refuses to say, the lane is as it was handed over, and which
 * goods of the library it has stays as it is: -1.
 */
export const withDetail = (lane: HandedLane, detail: ChannelDetail | undefined): ReadLane =>
  detail
    ? { ...lane, ...picked(detail, toldFields), cold_price: detail.goods_cold_price }
    : { ...lane, goods_id: lane.channel_goods_id, goods_master_id: -1 }

export const oneLane = (lane: ReadLane, isVirtual: boolean): EditedLanes => ({
  machine_id: lane.machine_id,
  family: Number(lane.channel_device_type),
  model: Number(lane.machine_dev),
  isBatch: false,
  isVirtual,
  number: lane.new_channel_name,
  numbers: [lane.new_channel_name],
  names: [lane.channel_name],
  ids: [lane.channel_id],
  bindings: [lane.goods_id],
  lacksGoods: !Number(lane.goods_id) && isNone(lane.goods_master_id),
  libraryIds: [lane.goods_master_id],
  stock: Number(lane.channel_stock) || 0,
  capacities: [Number(lane.channel_capacity) || 0],
  styles: [Number(lane.channel_style) || 1],
})

/** Several lanes, by what the list says of them now; one that it lacks stays as it was handed over. */
export function severalLanes(batch: LaneBatchSelection, list: readonly ChannelRecord[]): EditedLanes {
  const lanes = batch.hChannelNum.map(name => list.find(lane => lane.channel_name === name))
  const each = <T>(handed: readonly T[], now: (lane: ChannelRecord) => T) =>
    lanes.map((lane, n) => (lane ? now(lane) : handed[n]!))
  const numbers = each(batch.channelNum, lane => lane.new_channel_name)
  const libraryIds = each(batch.goodsIds, lane => lane.goods_master_id || -1)
  return {
    machine_id: batch.machineId,
    family: Number(batch.machineType),
    model: Number(batch.machineDev),
    isBatch: true,
    isVirtual: false,
    number: numbers.join(','),
    numbers,
    names: batch.hChannelNum,
    ids: each(batch.channelIds, lane => lane.channel_id),
    bindings: each(batch.channelGoodsIds, lane => lane.channel_goods_id),
    lacksGoods: libraryIds.some(isNone),
    libraryIds,
    stock: Math.max(0, ...lanes.map(lane => Number(lane?.channel_stock) || 0)),
    capacities: each(batch.moreCapacity, lane => lane.channel_capacity).map(capacity => Number(capacity) || 0),
    styles: each(batch.channelStyles, lane => Number(lane.channel_style)).map(style => Number(style) || 1),
  }
}
