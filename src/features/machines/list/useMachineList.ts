import { computed } from 'vue'
import { getMachineNew, type ListedMachine } from '@/api/machines'
import { sameId } from '@/domain/records'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { machineMatches } from '@/shared/machines/machineMatches'
import { machineRows } from '@/shared/machines/machineRows'
import { allMachines, useMachineReading } from '@/shared/machines/machineSource'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { machineActions, toLanes } from './machineActions'

/** The rows come from the server page by page; they are counted among the machines that the app holds. */
export function useMachineList() {
  const inStock = usePageQuery().text('type') === 'stock'
  const { machines, face } = allMachines
  const readMachines = useMachineReading(allMachines)

  const list = usePagedList({
    filter: () => machineRows(['state', 'machine', 'group', 'family']),
    ask: (keyword, _, { state = 0, machine = '', group = '', family = '' }) => ({
      keyword,
      machine_id: machine,
      machine_type: family,
      machine_group: group,
      machine_state: state,
    }),
    load: (page, asked) => getMachineNew({ ...asked, page }),
    endsOn: 'empty',
    idOf: machine => machine.machine_id,
  })
  onPageShow(() => {
    void readMachines()
    void list.reload()
  })
  const found = computed(() => machines.value.filter(machineMatches(list.chosen.value, list.sought.value)))

  const { sheet, open } = useRowActions<ListedMachine>(
    machine => machine.machine_title,
    machine => machineActions(machine),
    row => row.machine_id,
  )
  return {
    ...list,
    /** Missing until the machines were read. */
    counts: computed(
      () =>
        face.value === 'ready' && {
          online: found.value.filter(machine => sameId(machine.machine_off_state, 2)).length,
          total: found.value.length,
        },
    ),
    sheet,
    openerOf: (machine: ListedMachine) => (inStock ? toLanes(machine, inStock)?.run : () => open(machine)),
  }
}
