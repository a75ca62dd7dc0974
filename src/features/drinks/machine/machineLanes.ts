import type { ChannelRecord } from '@/api/lanes'
import { baseChannel } from '@/shared/lanes/laneRules'
import type { QueriedMachine } from '@/shared/machines/machineQuery'

/** Whether a milk-tea machine has a base lane. Lanes without an id don't count. */
export const hasBase = (lanes: readonly ChannelRecord[], model: number): boolean =>
  lanes.some(lane => baseChannel(model).includes(lane.new_channel_name) && Number(lane.channel_id) > 0)

/** The lanes to copy to other machines. The first four stay out: they hold supplies. */
export function laneCopy(
  { machine_type, machine_dev, machine_id }: Pick<QueriedMachine, 'machine_type' | 'machine_dev' | 'machine_id'>,
  lanes: readonly ChannelRecord[],
) {
  const copied = lanes.filter(lane => Number(lane.new_channel_name) >= 5 && Number(lane.channel_goods_id) !== 0)
  return {
    type: machine_type,
    machine_dev,
    machine_id,
    goods_ids: copied.map(lane => lane.channel_goods_id),
    channel_names: copied.map(lane => lane.new_channel_name),
    status: copied.map(lane => lane.channel_state),
  }
}
