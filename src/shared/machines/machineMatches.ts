import { allMachineDev } from '@/deployment/devices'
import { machineFamilies } from '@/domain/machineFamilies'
import { sameId } from '@/domain/records'
import { matchesSearch } from '@/domain/search'
import type { FilterValue } from '@/ui/filter/filterRows'
import { machineDev } from './kinds'
import type { Machine } from './machineLookups'

/** The filter's choice. A missing field matches all machines. */
export interface MachineChoice {
  /** 2 online, 1 offline. */
  state?: FilterValue
  machine?: FilterValue
  place?: FilterValue
  group?: FilterValue
  clerk?: FilterValue
  family?: FilterValue
  /** The position in the family's list of models. */
  model?: FilterValue
  /** 1 with a screen, 2 without. */
  screen?: FilterValue
}

const { freshI, freshII } = allMachineDev

function modelTest(family: FilterValue | undefined, position: FilterValue): (machine: Machine) => boolean {
  const { dev, screen } = machineDev(family, position)
  if (screen) return machine => sameId(machine.machine_has_screen, screen)
  // -1: all models but the first two.
  if (sameId(family, machineFamilies.freshType) && dev === -1)
    return machine => ![freshI, freshII].some(model => sameId(machine.machine_has_dev, model))
  return machine => sameId(machine.machine_has_dev, dev)
}

/** A test whether a machine matches the filter and the search text. */
export function machineMatches(choice: MachineChoice, search: string): (machine: Machine) => boolean {
  const { state, machine: id, place, group, clerk, family, model, screen } = choice
  const tests: ((machine: Machine) => boolean)[] = []
  if (state !== undefined) tests.push(machine => sameId(machine.machine_off_state, state))
  if (id !== undefined) tests.push(machine => sameId(machine.machine_id, id))
  if (place !== undefined) tests.push(machine => sameId(machine.machine_place_id, place))
  if (group !== undefined) tests.push(machine => sameId(machine.machine_group_id, group))
  if (clerk !== undefined) tests.push(machine => machine.staff_id.some(one => sameId(one, clerk)))
  if (family !== undefined) tests.push(machine => sameId(machine.machine_has_type, family))
  if (model !== undefined) tests.push(modelTest(family, model))
  if (screen !== undefined) tests.push(machine => sameId(machine.machine_has_screen, screen))
  // One search for both texts: there may be ten thousand machines.
  if (search)
    tests.push(({ machine_title, machine_code }) => matchesSearch([machine_title, machine_code].join('\n'), search))
  return machine => tests.every(test => test(machine))
}
