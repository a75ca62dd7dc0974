import { computed } from 'vue'
import { courierOrderDetail, getCommunityDetail } from '@/api/community'
import { machineFamilies } from '@/domain/machineFamilies'
import type { QueryReader } from '@/navigation/query'
import { readRide, readSale } from '@/shared/orders/readOrder'
import { useReading } from '@/shared/page/useReading'
import { useRecord } from '@/shared/page/useRecord'
import { ofCommunity, ofMachine } from './shareOrder'

/** Loads the order in the address: a machine's if there is a `machine_type`, else a community shop's. */
export function useShareOrder(query: QueryReader, kind: number) {
  const family = query.number('machine_type')
  const orders_id = query.number('orders_id') ?? 0
  if (family) {
    const { value, read, scroll } = useRecord(() =>
      family === machineFamilies.shareCarType ? readRide(query.text('orders_out') ?? '') : readSale(family, orders_id),
    )
    void read()
    return { scroll, order: computed(() => value.value && ofMachine(value.value)) }
  }
  const { value, read, scroll } = useRecord(
    () => courierOrderDetail({ orders_id }),
    () => void community.read(),
  )
  const community = useReading(() => getCommunityDetail({ network_id: value.value?.orders_network_id }))
  void read()
  return {
    scroll,
    order: computed(() => value.value && ofCommunity(value.value, kind, community.value.value?.network_out ?? '')),
  }
}
