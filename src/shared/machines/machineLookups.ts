import type { CustomerServiceRecord } from '@/api/administration'
import { getMachineGroupList, type GroupRecord, type MachineRecord, type PlaceRecord } from '@/api/machines'
import type { StaffRecord } from '@/api/restocking'
import { t } from '@/language'
import { agent } from '@/session/agent'

/** A machine with the names of its place, group, contact and clerks. */
export interface Machine extends MachineRecord {
  place_title: string
  group_title: string
  service_title: string
  /** Ids and names of its clerks, in the same order. */
  staff_id: StaffRecord['staff_id'][]
  staff_title: string[]
}

/** The lists from which `withNames` takes the names. Each is missing until it has loaded. */
export interface Lookups {
  places?: readonly PlaceRecord[]
  groups?: readonly GroupRecord[]
  clerks?: readonly StaffRecord[]
  contacts?: readonly CustomerServiceRecord[]
}

/** Loads the groups of machines. The server expects a `place_id` of -1 from sub-accounts. */
export const getGroups = () =>
  getMachineGroupList({ place_id: (agent.agent_info.account_level ?? 1) > 1 ? -1 : undefined })

export const clerkName = ({ staff_title, staff_name }: StaffRecord): string => staff_title || staff_name || ''

/** Adds the names of places, groups, contacts and clerks to machines. */
export function withNames(
  machines: readonly MachineRecord[],
  { places, groups = [], clerks = [], contacts = [] }: Lookups,
): Machine[] {
  // Ids may be numbers or texts.
  const placeTitles = new Map(places?.map(place => [String(place.place_id), place.place_title]))
  const groupTitles = new Map(groups.map(group => [String(group.group_id), group.group_title]))
  const contactTitles = new Map(contacts.map(contact => [String(contact.customer_id), contact.customer_title]))
  const clerksOf = new Map<string, StaffRecord[]>()
  for (const clerk of clerks)
    for (const machine of String(clerk.machine_id ?? '').split(',')) {
      const others = clerksOf.get(machine)
      if (others) others.push(clerk)
      else clerksOf.set(machine, [clerk])
    }
  const none = places ? t('common.none') : '' // '' until the places have loaded
  const nobody = { staff_id: [], staff_title: [] } // one object for all, since there may be ten thousand machines

  return machines.map(machine => {
    const own = clerksOf.get(String(machine.machine_id))
    return {
      ...machine,
      place_title: placeTitles.get(String(machine.machine_place_id)) ?? none,
      group_title: groupTitles.get(String(machine.machine_group_id)) ?? '',
      service_title: contactTitles.get(String(machine.machine_customer_id)) ?? '',
      ...(own ? { staff_id: own.map(clerk => clerk.staff_id), staff_title: own.map(clerkName) } : nobody),
    }
  })
}
