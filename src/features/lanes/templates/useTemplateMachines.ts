import { computed } from 'vue'
import { allocateMachineFormwork, getChannelFormworkList } from '@/api/lanes'
import type { MachineRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { allMachineDev } from '@/deployment/devices'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { operatorMachines } from '@/shared/machines/machineSource'
import { machinesInWords } from '@/shared/machines/machinesInWords'
import { useMachineFilter } from '@/shared/machines/useMachineFilter'
import { useReading } from '@/shared/page/useReading'
import { useSave } from '@/shared/page/useSave'

const { freshType, freshI, freshII } = allMachineDev
const nothingToDo: Answer<object> = { ok: true, value: {}, msg: '', body: undefined }

/** Assigns a lane template to more machines. None can be removed here. */
export function useTemplateMachines() {
  const query = usePageQuery()
  const temp_id = query.number('formwork_id')
  const family = query.number('machine_type')

  const { value: templates, read } = useReading(() => getChannelFormworkList(), { keeps: true })
  onPageShow(() => void read())
  const owners = computed((): ReadonlySet<string> => {
    const own = templates.value?.find(template => sameId(template.temp_id, temp_id))
    return new Set((own?.machine_id ?? query.list<Id>('select_machine') ?? []).map(String))
  })
  /** Whether the machine already has the template. */
  const isLocked = (machine: MachineRecord) => owners.value.has(String(machine.machine_id))

  const filter = useMachineFilter({
    rows: ['state', 'machine', 'group', 'screen'],
    source: operatorMachines(),
    belongs: ({ machine_has_type, machine_has_dev }) =>
      sameId(machine_has_type, family) &&
      !(family === freshType && [freshI, freshII].some(model => sameId(model, machine_has_dev))),
    filtered: () => clearSearch(),
    kept: () => owners.value,
  })
  const { search } = filter

  // Search and filter can't be combined: using one clears the other.
  function clearSearch() {
    search.value['onUpdate:modelValue']('')
    search.value.onSearch()
  }
  const finder = {
    ...filter,
    search: computed(() => ({
      ...search.value,
      onSearch() {
        filter.clearFilter()
        search.value.onSearch()
      },
    })),
  }

  /** The name of each machine's current template. */
  const names = computed(
    () =>
      new Map(
        templates.value?.flatMap(({ temp_name, machine_id }) => machine_id.map(id => [String(id), temp_name] as const)),
      ),
  )

  const { save, maySave } = useSave({
    may: 'distributionEquipment',
    record: ['machines of the template', temp_id ?? 0],
    changed: read,
  })
  function confirm() {
    const marked = filter.marked.value
    const added = marked.filter(machine => !isLocked(machine))
    void save({
      called: machinesInWords(added),
      checks: () => [!marked.length && t('pages.machine.selectMachineTip')],
      ...(added.length > 0 && { question: t('own.several.giveTemplate', [added.length]) }),
      send: async () =>
        added.length
          ? allocateMachineFormwork({ temp_id, machine_id: added.map(machine => machine.machine_id).join(',') })
          : nothingToDo,
      done: t('pages.system.assignSuccess'),
      refused: t('pages.system.assignFail'),
      backAfter: 700,
    })
  }

  return {
    finder,
    isLocked,
    templateOf: (machine: MachineRecord) => names.value.get(String(machine.machine_id)),
    confirm,
    maySave,
  }
}
