import type { MachineRecord } from '@/api/machines'

/** What the pages of one machine are opened with. */
export const machineQuery = ({ machine_code, machine_id, machine_has_type, machine_has_dev }: MachineRecord) => ({
  machine_code,
  machine_id,
  machine_type: machine_has_type,
  machine_dev: machine_has_dev,
})
