import { computed, shallowRef } from 'vue'
import { getCargoWayList, type ChannelRecord } from '@/api/lanes'
import type { Id } from '@/api/records'
import { replenishChannel } from '@/api/restocking'
import { machineFamilies } from '@/domain/machineFamilies'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { tell } from '@/ui/overlay/dialog'
import { hasStock, restockFault } from './restockRules'
import { mayRestock, restocking } from './restocking'

type HandedLane = ChannelRecord & { machine_id: Id; machine_dev: number }

const amountsOf = ({ channel_stock, channel_capacity }: HandedLane) => ({
  before: Number(channel_stock) || 0,
  capacity: Number(channel_capacity) || 0,
})

/** The lane that the address holds, filled anew. How much goes in only decides whether there is anything to do. */
export function useRestockLane() {
  const handed = usePageQuery().list<HandedLane>('channel_goods')?.[0]
  const lane = shallowRef(handed)
  const form = useForm({ stock: 0 })
  const { values } = form
  const { scroll, foot, save } = useEditor({
    form,
    async load() {
      const { machine_id, machine_dev } = handed!
      return handedRow(handed!, 'channel_name', await getCargoWayList({ machine_id, machine_dev }))
    },
    fill(now) {
      lane.value = now
      return { stock: amountsOf(now).before }
    },
    handed,
    isNew: !handed,
    renews: false,
    may: mayRestock,
    about: handed && ['restock', handed.machine_id, handed.channel_name],
  })

  async function confirm() {
    const { machine_id, channel_id, channel_device_type, channel_name, channel_state } = lane.value!
    const { before, capacity } = amountsOf(lane.value!)
    const family = Number(channel_device_type)
    const fault = restockFault(
      { family, lane: Number(channel_name), state: Number(channel_state) },
      values.stock,
      before,
    )
    await save({
      ...restocking(tell),
      question: question('pages.replenish.confirmReplenish'),
      checks: () => [fault && t(fault)],
      send: () =>
        replenishChannel({
          machine_id,
          capacity: family === machineFamilies.iceCreamType ? 0 : capacity,
          channel_id,
        }),
      backAfter: 700,
    })
  }
  return {
    lane,
    /** Missing where the lane has none to be set. */
    capacity: computed(() =>
      lane.value && hasStock(Number(lane.value.channel_device_type), Number(lane.value.channel_name))
        ? amountsOf(lane.value).capacity
        : undefined,
    ),
    values,
    scroll,
    foot,
    confirm,
  }
}
