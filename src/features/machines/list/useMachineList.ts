/*
 * Joins two sources for the machine list: rows that the server filters and pages, and the full
 * list held in `allMachines`. Showing the page reads both again. The filter by model decides which
 * one supplies the rows, while the counts keep to the full list. A tap opens the sheet of actions,
 * or the lanes directly in the stock list.
 */
import { computed } from 'vue'
import { getMachineNew } from '@/api/machines'
import { sameId } from '@/domain/records'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { machineMatches } from '@/shared/machines/machineMatches'
import { machineRows } from '@/shared/machines/machineRows'
import { allMachines, useMachineReading } from '@/shared/machines/machineSource'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { machineActions, toLanes, type MachineRow } from './machineActions'

/**
 * Loads the rows page by page. The counts come from `allMachines`. So do rows filtered by model, since the server has no such
 * filter.
 */
export function useMachineList() {
  const inStock = usePageQuery().text('type') === 'stock'
  const { machines, status } = allMachines
  const readMachines = useMachineReading(allMachines)

  const list = usePagedList({
    filter: () => machineRows(['state', 'machine', 'group', 'family']),
    // Every field gets a value even when its filter isn't set.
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
  // Matches against the last search, not the text still being typed, so the counts don't run ahead
  // of the rows.
  const found = computed(() => machines.value.filter(machineMatches(list.chosen.value, list.lastSearch.value)))

  const isByModel = computed(() => list.chosen.value.model !== undefined)

  const { sheet, open } = useRowActions<MachineRow>(
    machine => machine.machine_title,
    machine => machineActions(machine),
    row => row.machine_id,
  )
  // The keys below replace those of `list`, so the spread must stay first.
  return {
    ...list,
    rows: computed((): readonly MachineRow[] =>
      isByModel.value ? found.value.map(machine => ({ ...machine, group_name: machine.group_title })) : list.rows.value,
    ),
    scroll: computed(() => ({
      ...list.scroll.value,
      ...(isByModel.value && { status: status.value, loading: false, stopped: false, finished: true }),
      onRefresh() {
        list.scroll.value.onRefresh()
        void readMachines()
      },
      // Reads all machines again only if that read failed; a failed page alone doesn't need it.
      onRetry() {
        list.scroll.value.onRetry()
        if (status.value === 'failed') void readMachines()
      },
    })),
    /** False until all machines have loaded. */
    counts: computed(
      () =>
        status.value === 'ready' && {
          online: found.value.filter(machine => sameId(machine.machine_off_state, 2)).length,
          total: found.value.length,
        },
    ),
    sheet,
    // Gives the function to run, or undefined if the account may open neither lanes nor recipes,
    // which leaves the row without a tap.
    openerOf: (machine: MachineRow) => (inStock ? toLanes(machine, inStock)?.run : () => open(machine)),
  }
}
