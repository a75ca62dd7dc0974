import { computed, ref } from 'vue'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { onPageShow } from '@/navigation/pageStack'
import { keyOf } from '@/shared/page/rowIds'
import { useMarks } from '@/shared/page/useMarks'
import { useRefresh } from '@/shared/page/useRefresh'
import { useFilter } from '@/ui/filter/useFilter'
import { useSearch } from '@/ui/search/useSearch'
import { machineMatches, type MachineChoice } from './machineMatches'
import type { Machine } from './machineLookups'
import { machineRows, type MachineRowKey } from './machineRows'
import { allMachines, useMachineReading, type MachineSource } from './machineSource'

interface MachineFilterOptions {
  rows: readonly MachineRowKey[]
  /** By default the account's machines. */
  source?: MachineSource
  /** Whether the page shows a machine at all. */
  belongs?: (machine: Machine) => boolean
  /** Called after each change of the filter. */
  filtered?: () => void
  /** The most machines that can be selected; 0 means no limit. */
  limit?: number
  /** Machines that are always selected. */
  kept?: () => Iterable<Id>
  /** The filter lists machines by their codes only. */
  codesOnly?: boolean
}

/**
 * Machines with filter, search and selection, which reload each time the page shows. Use `MachineFinder` as the layout, or bind
 * `button` to `FilterButton`, `scroll` to `ScrollList` and `search` to `SearchBox`.
 */
export function useMachineFilter({
  rows,
  source = allMachines,
  belongs = () => true,
  filtered = () => undefined,
  limit = 0,
  kept = () => [],
  codesOnly,
}: MachineFilterOptions) {
  const machines = computed(() => source.machines.value.filter(belongs))
  const idOf = (machine: Machine) => machine.machine_id
  const marks = useMarks<Machine>(idOf, { limit, among: () => machines.value, kept })

  const { text, lastSearch, search } = useSearch(find)
  const top = ref(0)
  function find() {
    lastSearch.value = text.value
    top.value++
  }
  const filter = useFilter(
    computed(() => machineRows(rows, { source, belongs, codesOnly })),
    () => {
      top.value++
      filtered()
    },
  )
  const choice = computed(() => filter.filter.value as MachineChoice)
  const shown = computed(() => machines.value.filter(machineMatches(choice.value, lastSearch.value)))
  const read = useMachineReading(source)
  onPageShow(() => void read())
  const { refresh, onRefresh } = useRefresh(read, () => source.isOld.value)

  return {
    machines,
    /** The machines that match filter and search. */
    shown,
    /** How many of these are online. */
    online: computed(() => shown.value.filter(machine => sameId(machine.machine_off_state, 2)).length),
    marks,
    marked: computed(() => machines.value.filter(marks.has)),
    limit,
    button: filter.button,
    clearFilter: filter.clear,
    search,
    scroll: computed(() => ({
      status: source.status.value,
      refresh: refresh.value,
      finished: true,
      top: top.value,
      narrowed: Boolean(lastSearch.value) || filter.isActive.value,
      onRefresh,
      onRetry: () => void read(),
      onClear() {
        text.value = ''
        filter.clear()
        find()
      },
      keyOf: (machine: Machine) => keyOf(machine, idOf),
    })),
    read,
  }
}
export type MachineFilter = ReturnType<typeof useMachineFilter>
