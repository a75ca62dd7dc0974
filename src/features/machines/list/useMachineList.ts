import { getMachineNew, type ListedMachine } from '@/api/machines'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { useMachineFilter } from '@/shared/machines/useMachineFilter'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { laneAction, machineActions } from './machineActions'

/**
 * The rows come from the server page by page, narrowed by the drawer and the search; the counts and what the drawer offers
 * come from the machine filter, which holds every machine.
 */
export function useMachineList() {
  const inStock = usePageQuery().text('type') === 'stock'

  const list = usePagedList({
    ask(keyword) {
      const { state = 0, machine = '', group = '', family = '' } = filter.choice.value
      return { keyword, machine_id: machine, machine_type: family, machine_group: group, machine_state: state }
    },
    load: (page, asked) => getMachineNew({ ...asked, page }),
    endsOn: 'empty',
    isFiltered: () => filter.isFiltered.value,
    clearFilter: () => filter.clearFilter(),
  })
  const filter = useMachineFilter({
    rows: ['state', 'machine', 'group', 'family'],
    sought: list.sought,
    filtered: () => void list.reload(),
  })
  onPageShow(() => void list.reload())

  const { sheet, open } = useRowActions<ListedMachine>(
    machine => machine.machine_title,
    machine => machineActions(machine),
  )
  return {
    ...list,
    filter,
    sheet,
    open: inStock ? (machine: ListedMachine) => laneAction(machine, inStock)?.run() : open,
  }
}
