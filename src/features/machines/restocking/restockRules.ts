import type { ChannelRecord } from '@/api/lanes'
import type { MachineRecord } from '@/api/machines'
import { machineFamilies } from '@/domain/machineFamilies'
import type { TextKey } from '@/language'

const { saleType, freshType, iceCreamType, juiceType, milkTeaType } = machineFamilies

/** Whether a machine lacks goods. `machine_is_warn` 1: enough stock. Ice-cream machines only report that something is wrong. */
export const isShort = ({ machine_has_type, machine_is_state, machine_is_warn }: MachineRecord): boolean =>
  Number(machine_has_type) === iceCreamType ? Number(machine_is_state) === 0 : Number(machine_is_warn) !== 1

/** Whether a lane's stock, not its state, tells if it needs restocking. The first lane of a juice machine holds the fruit. */
const goesByStock = (family: number, lane: number) =>
  family === saleType || family === freshType || (family === juiceType && lane === 1)

/** Whether a lane's tile shows prices and stock, and whether the lane needs nothing (`good`). */
export function restockTile(
  lane: Pick<ChannelRecord, 'channel_device_type' | 'new_channel_name' | 'machine_is_warn' | 'channel_state'>,
): { prices: boolean; stock: boolean; good: boolean } {
  const family = Number(lane.channel_device_type)
  const number = Number(lane.new_channel_name)
  /** Cups, lids or ingredients, which aren't sold by themselves. */
  const holdsSupplies =
    family === milkTeaType || (family === iceCreamType && number === 8) || (family === juiceType && number !== 1)
  return {
    prices: !holdsSupplies,
    stock: !holdsSupplies && family !== iceCreamType,
    good: Number(goesByStock(family, number) ? lane.machine_is_warn : lane.channel_state) === 1,
  }
}

export const hasGoods = (lane: ChannelRecord): boolean => Number(lane.channel_goods_id) > 0

/** The user is asked again if one of these changes before he confirms. Sales don't change them. */
export const restockBasis = ({ channel_id, channel_goods_id, channel_capacity }: ChannelRecord) => [
  channel_id,
  channel_goods_id,
  channel_capacity,
]

/** Whether the family's lanes report a state, but no stock. */
export const restocksByState = (family: number): boolean => family === iceCreamType || family === milkTeaType

const isCupOrLid = (family: number, lane: number) => family === juiceType && (lane === 2 || lane === 3)

/** Whether the page for restocking a single lane shows the lane's capacity and stock. */
export const hasStock = (family: number, lane: number): boolean => !restocksByState(family) && !isCupOrLid(family, lane)

/** The error that prevents restocking. `stock`: the user's value; `before`: the stored one. */
export function restockFault(
  { family, lane, state }: { family: number; lane: number; state: number },
  stock: number,
  before: number,
): TextKey | undefined {
  if (!hasStock(family, lane)) return state === 1 ? 'pages.replenish.replenishTip' : undefined
  if (!goesByStock(family, lane)) return undefined
  if (stock === 0) return 'pages.replenish.changeStockTip1'
  return stock === before ? 'pages.replenish.changeStockTip' : undefined
}

/** The names of the lane states, from 1. */
const stateNames = [
  'common.normal',
  'common.disable',
  'pages.order.overTime',
  'machine.stockout',
  'pages.machine.materialEmpty',
  'pages.machine.cupLack',
  'pages.machine.cupEmpty',
  'pages.machine.coverLack',
  'pages.machine.noStraw',
  'pages.machine.noFilm',
] as const satisfies TextKey[]
export const stateName = (state: number): TextKey | undefined => stateNames[state - 1]
