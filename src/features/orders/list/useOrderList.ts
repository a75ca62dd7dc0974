import { ref, watch } from 'vue'
import { getOrderList, getRechargeOrderList, type OrderRecord, type RechargeOrderRecord } from '@/api/orders'
import { machineRows } from '@/shared/machines/machineRows'
import { operatorMachines } from '@/shared/machines/machineSource'
import { usePagedList } from '@/shared/page/usePagedList'
import type { Filter } from '@/ui/filter/filterRows'
import { dayFields, dayRow } from '@/shared/period/days'

/** Sales or recharges, with the same filters. */
export function useOrderList() {
  /** 0 all, 1 success, 2 fail. */
  const result = ref(0)

  const source = operatorMachines()
  void source.refresh()
  const list = usePagedList<OrderRecord | RechargeOrderRecord, ReturnType<typeof question>>({
    filter: () => [dayRow(), ...machineRows(['machine'], { source })],
    ask: question,
    load: (page, { recharges, ...asked }) => (recharges ? getRechargeOrderList : getOrderList)({ ...asked, page }),
    endsOn: 'empty',
    idOf: order => order.out,
  })
  function question(keyword: string, tab: number, { machine, ...days }: Filter) {
    return {
      recharges: tab === 1,
      ...dayFields(days),
      machine_id: source.codeOf(machine) ?? '',
      keyword,
      success_state: result.value,
    }
  }

  watch(result, () => void list.reload())
  void list.reload()
  return { ...list, result }
}
