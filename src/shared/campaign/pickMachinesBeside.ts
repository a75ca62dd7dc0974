import type { Id } from '@/api/records'
import { isOwner } from '@/session/permission'
import { allMachines } from '@/shared/machines/machineSource'
import { pickMachines } from '@/shared/machines/pickMachines'

/**
 * Lets the user choose other machines for what runs on these; gives their ids, or undefined. A staff account may see only some
 * of the operator's machines: those that it can't see stay. For the main account, what it can't see is gone.
 */
export async function pickMachinesBeside(chosen: readonly Id[]): Promise<readonly Id[] | undefined> {
  const picked = await pickMachines({ chosen })
  if (!picked) return undefined
  const seen = new Set(allMachines.machines.value.map(({ machine_id }) => String(machine_id)))
  const unseen = isOwner() ? [] : chosen.filter(id => !seen.has(String(id)))
  return [...picked.map(({ machine_id }) => machine_id), ...unseen]
}
