import { getMachineNew, type ListedMachine } from '@/api/machines'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { useMachineFilter } from '@/shared/machineFilter/useMachineFilter'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { confirm_material } from '@/shared/handOvers'
import { laneAction, machineActions } from './machineActions'

/** As the server numbers the states that the drawer offers: all, online, offline. */
const stateCodes = [0, 2, 1]

/**
 * The rows come from the server page by page, narrowed by the drawer and the search; the counts and what the drawer offers
 * come from the machine filter, which holds every machine.
 */
export function useMachineList() {
  const inStock = usePageQuery().text('type') === 'stock'

  const list = usePagedList<ListedMachine>({
    load(page) {
      const { machine_state, machine_code, group_id, machine_has_type } = filter.choice.value
      const chosen = machine_code && filter.equip_list_copy.value.find(machine => machine.machine_code === machine_code)
      return getMachineNew({
        keyword: filter.search_val.value,
        machine_id: chosen ? chosen.machine_id : '',
        machine_type: machine_has_type || '',
        machine_group: group_id,
        machine_state: stateCodes[machine_state],
        agent_id: agent.agent_info.agent_id,
        page,
      })
    },
    endsOn: 'empty',
  })
  onPageShow(() => {
    confirm_material.remove()
    void list.reload() // before the filter asks for every machine: a reload aborts what is on its way
  })
  const filter = useMachineFilter({ handleRefresh: list.pull })

  const { sheet, open } = useRowActions<ListedMachine>(machine => machineActions(machine))
  return {
    ...list,
    filter,
    sheet,
    open: inStock ? (machine: ListedMachine) => laneAction(machine, inStock)?.run() : open,
  }
}
