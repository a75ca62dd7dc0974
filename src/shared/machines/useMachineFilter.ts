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
import type { Machine } from './machineOwners'
import { machineRows, type MachineRowKey } from './machineRows'
import { allMachines, useMachineReading, type MachineSource } from './machineSource'

interface MachineFilterOptions {
  /** The rows of the filter drawer. */
  rows: readonly MachineRowKey[]
  /** Other machines than those of the account. */
  source?: MachineSource
  /** Which of them belong on the page at all. */
  belongs?: (machine: Machine) => boolean
  /** Runs when the user has filtered. */
  filtered?: () => void
  /** The most machines that may be marked; 0 is no limit. */
  limit?: number
  /** The machines that stay marked, whatever the user does. */
  kept?: () => Iterable<Id>
  codesOnly?: boolean
}

/**
 * The account's machines with filter drawer, search and marks, read anew each time the page is shown. `MachineFinder` is the
 * screen to it; by itself, `button` belongs to `FilterButton`, `scroll` to `ScrollList` and `search` to `SearchBox`.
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

  const { text, sought, search } = useSearch(find)
  const top = ref(0)
  function find() {
    sought.value = text.value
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
  const shown = computed(() => machines.value.filter(machineMatches(choice.value, sought.value)))
  const read = useMachineReading(source)
  onPageShow(() => void read())
  const { refresh, onRefresh } = useRefresh(read, () => source.isOld.value)

  return {
    /** Every machine that belongs on the page. */
    machines,
    /** Those that filter and search leave. */
    shown,
    online: computed(() => shown.value.filter(machine => sameId(machine.machine_off_state, 2)).length),
    /** Those of machines that the filter or a search hides stay as they are, also when all are marked or none. */
    marks,
    marked: computed(() => machines.value.filter(marks.has)),
    limit,
    button: filter.button,
    clearFilter: filter.clear,
    search,
    scroll: computed(() => ({
      face: source.face.value,
      refresh: refresh.value,
      finished: true,
      top: top.value,
      narrowed: Boolean(sought.value) || filter.isActive.value,
      onRefresh,
      onRetry: () => void read(),
      onClear() {
        text.value = ''
        filter.clear()
        find()
      },
      keyOf: (machine: Machine) => keyOf(machine, idOf),
    })),
    /** Reads the machines anew. */
    read,
  }
}
export type MachineFilter = ReturnType<typeof useMachineFilter>
