import type { ChannelDetail, ChannelRecord } from '@/api/lanes'
import type { Amount, Id } from '@/api/records'
import { picked } from '@/domain/records'

/** A lane as the previous page hands it over. */
export type HandedLane = ChannelRecord & {
  machine_id: Id
  machine_dev: number
  cold_price?: Amount
}

/** Several lanes, as the lane grid hands them over. Each list has one entry per lane. */
export interface LaneBatchSelection {
  machineId: Id
  machineType: number
  machineDev: number
  /** The lanes' displayed numbers, and their internal ones. */
  channelNum: readonly string[]
  hChannelNum: readonly string[]
  /** The goods' ids in the library; -1: none. */
  goodsIds: readonly Id[]
  /** The machine's own ids for the goods; 0: none. */
  channelGoodsIds: readonly Id[]
  channelStyles: readonly number[]
  /** The capacities. */
  moreCapacity: readonly number[]
  channelIds: readonly Id[]
}

/** One lane, or several that get the same settings. Each list has one entry per lane. */
export interface EditedLanes {
  machine_id: Id
  family: number
  model: number
  isBatch: boolean
  /** A virtual lane: drinks refer to it, but the machine doesn't have it. */
  isVirtual: boolean
  /** The displayed numbers, joined by commas. Checks for one lane, such as `isVolumeChannel`, return false for "01,02". */
  number: string
  numbers: readonly string[]
  /** The internal numbers. */
  names: readonly string[]
  ids: readonly Id[]
  /** The machine's own ids for the goods; 0: none. */
  machineGoodsIds: readonly Id[]
  /** Whether this is a single lane without goods whose `goods_master_id` is missing or -1, rather than 0. */
  lacksGoods: boolean
  /** The recorded stock; of several lanes the highest. */
  stock: number
  capacities: readonly number[]
  /** 1 spring, 2 compartment. */
  styles: readonly number[]
}

/** Whether this is a single lane with goods. */
export const isSetUp = ({ isBatch, machineGoodsIds }: EditedLanes): boolean =>
  !isBatch && Boolean(Number(machineGoodsIds[0]))

const isNone = (id: Id | null | undefined): boolean => id === undefined || id === null || id === '' || +id === -1

export type ReadLane = HandedLane & { goods_id: Id }
/** The fields taken from the lane's detail as they are. */
const detailFields = [
  'goods_id',
  'goods_master_id',
  'goods_size',
  'goods_water_size',
  'water1_size',
  'water2_size',
  'water3_size',
] as const satisfies readonly (keyof ChannelDetail)[]

/** Adds the lane's detail. If a lane with goods has none, `goods_master_id` becomes -1, which tells the server to keep them. */
export const withDetail = (lane: HandedLane, detail: ChannelDetail | undefined): ReadLane =>
  detail
    ? { ...lane, ...picked(detail, detailFields), cold_price: detail.goods_cold_price }
    : { ...lane, goods_id: lane.channel_goods_id, ...(Number(lane.channel_goods_id) && { goods_master_id: -1 }) }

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
  machineGoodsIds: [lane.goods_id],
  lacksGoods: !Number(lane.goods_id) && isNone(lane.goods_master_id),
  stock: Number(lane.channel_stock) || 0,
  capacities: [Number(lane.channel_capacity) || 0],
  styles: [Number(lane.channel_style) || 1],
})

/** Updates the lanes from the list. Those missing there stay as handed over. */
export function severalLanes(batch: LaneBatchSelection, list: readonly ChannelRecord[]): EditedLanes {
  const lanes = batch.hChannelNum.map(name => list.find(lane => lane.channel_name === name))
  const each = <T>(handed: readonly T[], now: (lane: ChannelRecord) => T) =>
    lanes.map((lane, n) => (lane ? now(lane) : handed[n]!))
  const numbers = each(batch.channelNum, lane => lane.new_channel_name)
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
    machineGoodsIds: each(batch.channelGoodsIds, lane => lane.channel_goods_id),
    lacksGoods: false,
    stock: Math.max(0, ...lanes.map(lane => Number(lane?.channel_stock) || 0)),
    capacities: each(batch.moreCapacity, lane => lane.channel_capacity).map(capacity => Number(capacity) || 0),
    styles: each(batch.channelStyles, lane => Number(lane.channel_style)).map(style => Number(style) || 1),
  }
}
