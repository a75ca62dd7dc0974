import { allocateServiceMachine, getServiceList } from '@/api/administration'
import { allocateMachineGroup, allocateMachinePlace, bindLatticeMachine, type MachineRecord } from '@/api/machines'
import { mapped, type Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { allocateMachineStaff } from '@/api/restocking'
import { sameId } from '@/domain/records'
import type { Right } from '@/session/menuTable'
import { getGroups } from '@/shared/machines/machineLookups'

type AssignedMachine = MachineRecord & { network_id?: Id }
const having =
  (field: 'network_id' | 'machine_customer_id' | 'machine_group_id' | 'machine_place_id'): Assignment['held'] =>
  (machines, id) =>
    machines.filter(machine => sameId(machine[field], id)).map(({ machine_id }) => machine_id)

/** A target to which machines are assigned, such as a group. `field` names its id in the page's query. */
export interface Assignment {
  /** If omitted, everybody may assign machines. */
  right?: Right
  field: 'community_id' | 'service_id' | 'group_id' | 'place_id' | 'staff_id'
  /** The ids of its machines. Missing for a clerk: the page's query has his. */
  held?: (machines: readonly AssignedMachine[], id: number) => readonly Id[]
  /** Loads the number of its machines, including those that the user can't see. Missing if the server has no such number. */
  count?: (id: number) => Promise<Answer<number | undefined>>
  assign: (id: number, machine_id: string, machines: readonly MachineRecord[]) => Promise<Answer<void>>
}

/** The targets, in order of precedence if the query names several. */
export const assignments: readonly Assignment[] = [
  {
    field: 'community_id',
    held: having('network_id'),
    assign: (network_id, _, machines) =>
      bindLatticeMachine({
        network_id,
        detail: JSON.stringify(machines.map(({ machine_id }) => ({ machine_id }))),
      }),
  },
  {
    field: 'service_id',
    right: 'customerServiceDistributionEquipment',
    held: having('machine_customer_id'),
    count: async id =>
      mapped(await getServiceList(), contacts => contacts.find(contact => sameId(contact.customer_id, id))?.count),
    assign: (customer_id, machine_id) => allocateServiceMachine({ customer_id, machine_id }),
  },
  {
    field: 'group_id',
    right: 'groupEquipment',
    held: having('machine_group_id'),
    count: async id => mapped(await getGroups(), groups => groups.find(group => sameId(group.group_id, id))?.count),
    assign: (group_id, machine_id) => allocateMachineGroup({ group_id, machine_id }),
  },
  {
    field: 'place_id',
    held: having('machine_place_id'),
    assign: (place_id, machine_id) => allocateMachinePlace({ place_id, machine_id }),
  },
  {
    field: 'staff_id',
    assign: (staff_id, machine_id) => allocateMachineStaff({ staff_id, machine_id }),
  },
]
