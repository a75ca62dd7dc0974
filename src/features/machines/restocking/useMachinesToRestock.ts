import type { MachineRecord } from '@/api/machines'
import { replenishMachine } from '@/api/restocking'
import { t } from '@/language'
import { machinesInWords } from '@/shared/machines/machinesInWords'
import { openLanes } from '@/shared/machines/openLanes'
import { useMachineFilter } from '@/shared/machines/useMachineFilter'
import { useSave } from '@/shared/page/useSave'
import { mayRestock, restocking } from './restocking'

/** Every machine of the account: a tap leads to its lanes, the marked ones are filled at once. */
export function useMachinesToRestock() {
  const filter = useMachineFilter({ rows: ['state', 'machine', 'group', 'family'] })

  const open = (machine: MachineRecord) => openLanes(machine, 'fill')

  const { save, maySave } = useSave({ may: mayRestock })
  async function fill() {
    const machines = filter.marked.value // also those that the filter hides
    const unserved = machines.filter(({ staff_id }) => !staff_id.length)
    const { done, unknown } = await save({
      ...restocking(unserved.length === 1 ? unserved[0]!.machine_title : undefined),
      question: t('own.several.restockMachines', [machines.length]),
      checks: () => [!machines.length && t('pages.machine.selectMachineTip')],
      called: machinesInWords(machines),
      rows: machines.map(({ machine_id }) => machine_id),
      send: () => replenishMachine({ machine_id: machines.map(machine => machine.machine_id).join(',') }),
    })
    if (done) filter.marks.turnAll(machines, false)
    if (done || unknown) void filter.read()
  }
  return { filter, open, fill, maySave }
}
