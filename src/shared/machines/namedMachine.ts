import { getMachineInfo, type MachineInfoRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'

/**
 * Loads the machine of a page's address, which has an id to read by and a code to change by. Fails if these belong to two machines.
 */
export async function namedMachine(
  machine_id: string | number | undefined,
  machine_code: string | undefined,
): Promise<Answer<MachineInfoRecord>> {
  const machine = await getMachineInfo({ machine_id })
  return machine.ok && machine.value.machine_code !== machine_code ? { ...machine, ok: false, msg: '' } : machine
}
