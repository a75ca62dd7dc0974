import type { MachineRecord } from '@/api/machines'
import { replenishMachine } from '@/api/restocking'
import { t } from '@/language'
import type { Machine } from '@/shared/machines/machineLookups'
import { lookups } from '@/shared/machines/machineSource'
import { machinesInWords } from '@/shared/machines/machinesInWords'
import { openLanes } from '@/shared/machines/openLanes'
import { useMachineFilter } from '@/shared/machines/useMachineFilter'
import { useSave } from '@/shared/page/useSave'
import { ask } from '@/ui/overlay/dialog'
import { mayRestock, restockOptions } from './restocking'

const mostNamed = 5

/**
 * Names the machines without a clerk, one a line, in case the server refuses to restock them. If no clerks are known, every machine
 * seems to have none. Then a machine is named only if it is the only one selected, since the refusal must be about it.
 */
function namesWithoutClerk(machines: readonly Machine[]): string {
  const unserved = machines.filter(({ staff_id }) => !staff_id.length)
  if (machines.length > 1 && !lookups.value.clerks?.length) return ''
  const names = unserved.slice(0, mostNamed).map(machine => `${machine.machine_title} ${machine.machine_code}`)
  const more = unserved.length - names.length
  return [...names, ...(more ? [t('own.moreMachines', [more])] : [])].join('\n')
}

export function useMachinesToRestock() {
  const filter = useMachineFilter({ rows: ['state', 'machine', 'group', 'family'] })

  const open = (machine: MachineRecord) => openLanes(machine, 'fill')

  const { save, maySave } = useSave({ may: mayRestock })
  async function fill() {
    const machines = filter.marked.value // even those that the filter hides
    const unserved = namesWithoutClerk(machines)
    const { done, unknown } = await save({
      ...restockOptions(
        undefined,
        unserved ? title => ask({ title, content: unserved, showCancel: false }) : undefined,
      ),
      question: t('own.several.restockMachines', [machines.length]),
      checks: () => [!machines.length && t('pages.machine.selectMachineTip')],
      called: machinesInWords(machines),
      rows: machines.map(({ machine_id }) => machine_id),
      send: () => replenishMachine({ machine_id: machines.map(machine => machine.machine_id).join(',') }),
    })
    if (done) filter.marks.toggleAll(machines, false)
    if (done || unknown) void filter.read()
  }
  return { filter, open, fill, maySave }
}
