import { allocateServiceMachine } from '@/api/administration'
import { allocateMachineGroup, allocateMachinePlace, bindLatticeMachine, type MachineRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'
import { allocateMachineStaff } from '@/api/restocking'
import { sameId } from '@/domain/records'
import type { Right } from '@/session/menuTable'

/** A target to which machines are assigned, such as a group. `field` names its id in the page's query. */
export interface Assignment {
  /** If omitted, everybody may assign machines. */
  right?: Right
  field: 'community_id' | 'service_id' | 'group_id' | 'place_id' | 'staff_id'
  holds: (machine: MachineRecord & { network_id?: unknown }, id: number) => boolean
  assign: (id: number, machine_id: string, machines: readonly MachineRecord[]) => Promise<Answer<void>>
}

/** The targets, in order of precedence if the query names several. */
export function assignments(clerksMachines: ReadonlySet<string>): Assignment[] {
  return [
    {
      field: 'community_id',
      holds: (machine, id) => sameId(machine.network_id, id),
      assign: (network_id, _, machines) =>
        bindLatticeMachine({
          network_id,
          detail: JSON.stringify(machines.map(({ machine_id }) => ({ machine_id }))),
        }),
    },
    {
      field: 'service_id',
      right: 'customerServiceDistributionEquipment',
      holds: (machine, id) => sameId(machine.machine_customer_id, id),
      assign: (customer_id, machine_id) => allocateServiceMachine({ customer_id, machine_id }),
    },
    {
      field: 'group_id',
      right: 'groupEquipment',
      holds: (machine, id) => sameId(machine.machine_group_id, id),
      assign: (group_id, machine_id) => allocateMachineGroup({ group_id, machine_id }),
    },
    {
      field: 'place_id',
      holds: (machine, id) => sameId(machine.machine_place_id, id),
      assign: (place_id, machine_id) => allocateMachinePlace({ place_id, machine_id }),
    },
    {
      field: 'staff_id',
      holds: machine => clerksMachines.has(String(machine.machine_id)),
      assign: (staff_id, machine_id) => allocateMachineStaff({ staff_id, machine_id }),
    },
  ]
}
