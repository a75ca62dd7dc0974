import { computed, ref, watch } from 'vue'
import { getOrderList, getRechargeOrderList, type OrderRecord, type RechargeOrderRecord } from '@/api/orders'
import { sameId } from '@/domain/records'
import { machineRows } from '@/shared/machines/machineRows'
import { allMachines, owners } from '@/shared/machines/machineSource'
import { usePagedList } from '@/shared/page/usePagedList'
import { useFilter } from '@/ui/filter/useFilter'
import { dayFields, dayRow } from '@/shared/period/days'

/** Sales or recharges; search, dates, machine and result narrow both. */
export function useOrderList() {
  /** 0 all, 1 success, 2 fail. */
  const result = ref(0)

  const { machines } = allMachines
  void allMachines.refresh()
  const filter = useFilter(
    computed(() => [dayRow(), ...machineRows(['machine'], { machines: machines.value, owners: owners.value })]),
    () => void list.reload(),
  )

  const list = usePagedList<OrderRecord | RechargeOrderRecord, ReturnType<typeof question>>({
    ask: question,
    load: (page, { recharges, ...asked }) => (recharges ? getRechargeOrderList : getOrderList)({ ...asked, page }),
    endsOn: 'empty',
    isFiltered: () => filter.isActive.value,
    clearFilter: filter.clear,
  })
  /** Tab 0: sales, 1: recharges. */
  function question(keyword: string, tab: number) {
    const { machine } = filter.filter.value
    return {
      recharges: tab === 1,
      ...dayFields(filter.filter.value),
      machine_id: machines.value.find(one => sameId(one.machine_id, machine))?.machine_code ?? '',
      keyword,
      success_state: result.value,
    }
  }

  watch(result, () => void list.reload())
  void list.reload()
  return { ...list, result, filter }
}
