import type { MachineRecord } from '@/api/machines'
import { usePageQuery } from '@/navigation/pageStack'

type Opened = Pick<
  MachineRecord,
  'machine_code' | 'machine_title' | 'machine_id' | 'machine_has_type' | 'machine_has_dev'
>

/** The query for the pages of one machine. */
export const machineQuery = ({
  machine_code,
  machine_title,
  machine_id,
  machine_has_type,
  machine_has_dev,
}: Opened) => ({
  machine_code,
  machine_title,
  machine_id,
  machine_type: machine_has_type,
  machine_dev: machine_has_dev,
})

/** The machine in the page's query. */
export function useMachineQuery() {
  const query = usePageQuery()
  return {
    machine_code: query.text('machine_code'),
    machine_title: query.text('machine_title'),
    machine_id: query.number('machine_id') ?? 0,
    machine_type: query.number('machine_type') ?? 0,
    machine_dev: query.number('machine_dev') ?? 0,
  }
}
export type QueriedMachine = ReturnType<typeof useMachineQuery>

/** The fields of the query that a page's title bar shows. */
export const machineName = ({
  machine_code,
  machine_title,
}: Pick<QueriedMachine, 'machine_code' | 'machine_title'>) => ({
  machine_code,
  machine_title,
})
