import { ref } from 'vue'
import type { ChannelRecord } from '@/api/lanes'
import type { Id } from '@/api/records'
import { replenishChannel } from '@/api/restocking'
import { machineFamilies } from '@/domain/machineFamilies'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { hasStock, restockFault } from './restockRules'
import { useRestock } from './useRestock'

/** The lane that the address holds, filled anew. How much goes in only decides whether there is anything to do. */
export function useRestockLane() {
  const goods = usePageQuery().json<(ChannelRecord & { machine_id: Id })[]>('channel_goods')?.[0]
  const lane = {
    family: Number(goods?.channel_device_type),
    lane: Number(goods?.channel_name),
    state: Number(goods?.channel_state),
  }
  const capacity = Number(goods?.channel_capacity) || 0
  const before = Number(goods?.channel_stock) || 0
  const stock = ref(before)

  const restock = useRestock()
  async function confirm() {
    const fault = restockFault(lane, stock.value, before)
    await restock({
      question: question('pages.replenish.confirmReplenish'),
      checks: [fault && t(fault)],
      send: () =>
        replenishChannel({
          machine_id: goods?.machine_id,
          capacity: lane.family === machineFamilies.iceCreamType ? 0 : capacity,
          channel_id: goods?.channel_id,
        }),
      dialog: true,
      backAfter: 700,
    })
  }
  return { goods, state: lane.state, hasStock: hasStock(lane.family, lane.lane), capacity, stock, confirm }
}
