import type { MachineRecord } from '@/api/machines'
import { usePageQuery } from '@/navigation/pageStack'

/** What the pages of one machine are opened with. */
export const machineQuery = ({ machine_code, machine_id, machine_has_type, machine_has_dev }: MachineRecord) => ({
  machine_code,
  machine_id,
  machine_type: machine_has_type,
  machine_dev: machine_has_dev,
})

/** The machine that a page was opened with. */
export function useMachineQuery() {
  const query = usePageQuery()
  return {
    machine_code: query.text('machine_code'),
    machine_id: query.number('machine_id') ?? 0,
    machine_type: query.number('machine_type') ?? 0,
    machine_dev: query.number('machine_dev') ?? 0,
  }
}
export type QueriedMachine = ReturnType<typeof useMachineQuery>
