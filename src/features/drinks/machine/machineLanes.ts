import type { ChannelRecord } from '@/api/lanes'
import { allMachineDev } from '@/deployment/devices'
import type { QueriedMachine } from '@/shared/machines/machineQuery'

const { milkTeaMachineI_III, milkTeaIV, milkTeaV } = allMachineDev

const numberOf = (lane: ChannelRecord) => Number(lane.new_channel_name)
const hasGoods = (lane: ChannelRecord) => Number(lane.channel_goods_id) !== 0

/** The lanes of a milk-tea machine without which it makes no drink. */
function isBase(model: number, lane: number): boolean {
  if (milkTeaMachineI_III.includes(model)) return lane >= 7 && lane <= 11
  if (model === milkTeaIV) return lane >= 6 && lane <= 11
  if (model === milkTeaV) return lane >= 11 && lane <= 18
  return lane === 12 || (lane >= 20 && lane <= 23)
}
/** Whether a milk-tea machine has goods to begin a drink with. */
export const hasBase = (lanes: readonly ChannelRecord[], model: number): boolean =>
  lanes.some(lane => isBase(model, numberOf(lane)) && Number(lane.channel_id) !== 0 && hasGoods(lane))

/** What goes to other machines of the model: the first lanes hold what every machine has by itself. */
export function laneCopy({ machine_type, machine_dev, machine_id }: QueriedMachine, lanes: readonly ChannelRecord[]) {
  const copied = lanes.filter(lane => numberOf(lane) >= 5 && hasGoods(lane))
  return {
    type: machine_type,
    machine_dev,
    machine_id,
    goods_ids: copied.map(lane => lane.channel_goods_id),
    channel_names: copied.map(lane => lane.new_channel_name),
    status: copied.map(lane => lane.channel_state),
  }
}
