import { getMachineInfo, type MachineInfoRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'

/**
 * Loads the machine in a page's address by its id. Fails if the code in the address belongs to another machine: a change could then
 * affect the wrong one.
 */
export async function namedMachine(
  machine_id: string | number | undefined,
  machine_code: string | undefined,
): Promise<Answer<MachineInfoRecord>> {
  const machine = await getMachineInfo({ machine_id })
  return machine.ok && machine.value.machine_code !== machine_code ? { ...machine, ok: false, msg: '' } : machine
}
