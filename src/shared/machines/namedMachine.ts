import { getMachineInfo, type MachineInfoRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'

/**
 * Loads the machine of a page's address by its id. Fails if the address has the code of another machine, which a change would
 * affect.
 */
export async function namedMachine(
  machine_id: string | number | undefined,
  machine_code: string | undefined,
): Promise<Answer<MachineInfoRecord>> {
  const machine = await getMachineInfo({ machine_id })
  return machine.ok && machine.value.machine_code !== machine_code ? { ...machine, ok: false, msg: '' } : machine
}
