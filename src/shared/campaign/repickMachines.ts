import type { Id } from '@/api/records'
import { isOwner } from '@/session/permission'
import { allMachines } from '@/shared/machines/machineSource'
import { pickMachines } from '@/shared/machines/pickMachines'

/**
 * Lets the user pick a campaign's machines again. Undefined if he goes back. Keeps machines that a sub-account or a clerk can't
 * see. Those that the main account can't see were deleted, so they are dropped.
 */
export async function repickMachines(chosen: readonly Id[]): Promise<readonly Id[] | undefined> {
  function unseen(): readonly Id[] {
    const seen = new Set(allMachines.machines.value.map(({ machine_id }) => String(machine_id)))
    return isOwner() ? [] : chosen.filter(id => !seen.has(String(id)))
  }
  const picked = await pickMachines({ chosen, mayBeNone: () => unseen().length > 0 })
  return picked && [...picked.map(({ machine_id }) => machine_id), ...unseen()]
}
