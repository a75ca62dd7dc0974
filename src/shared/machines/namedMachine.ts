import { getMachineInfo, type MachineInfoRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'

/**
 * Loads the machine that a page's address names by id and code. Fails if they belong to different machines, since a change could
 * affect the wrong one.
 */
export async function namedMachine(
  machine_id: string | number | undefined,
  machine_code: string | undefined,
): Promise<Answer<MachineInfoRecord>> {
  const machine = await getMachineInfo({ machine_id })
  return machine.ok && machine.value.machine_code !== machine_code ? { ...machine, ok: false, msg: '' } : machine
}
