import { getMachineInfo, type MachineInfoRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'

/**
 * The machine that an address names by its id and by its code, for a page that reads by the one and changes by the other. When
 * these are two machines, it is none.
 */
export async function namedMachine(
  machine_id: string | number | undefined,
  machine_code: string | undefined,
): Promise<Answer<MachineInfoRecord>> {
  const machine = await getMachineInfo({ machine_id })
  return machine.ok && machine.value.machine_code !== machine_code ? { ...machine, ok: false, msg: '' } : machine
}
