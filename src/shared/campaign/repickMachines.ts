import type { Id } from '@/api/records'
import { isOwner } from '@/session/permission'
import { allMachines } from '@/shared/machines/machineSource'
import { pickMachines } from '@/shared/machines/pickMachines'

/**
 * Lets the user pick a campaign's machines again. Undefined if he goes back. Keeps machines that a sub-account or a clerk can't
 * see. Those that the main account can't see were deleted, so they are dropped.
 */
export async function repickMachines(chosen: readonly Id[]): Promise<readonly Id[] | undefined> {
  const picked = await pickMachines({ chosen })
  if (!picked) return undefined
  const seen = new Set(allMachines.machines.value.map(({ machine_id }) => String(machine_id)))
  const unseen = isOwner() ? [] : chosen.filter(id => !seen.has(String(id)))
  return [...picked.map(({ machine_id }) => machine_id), ...unseen]
}
