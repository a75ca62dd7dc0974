import { allMachineDev } from '@/deployment/devices'
import { machineFamilies } from '@/domain/machineFamilies'
import { sameId } from '@/domain/records'
import { machineDev } from '@/shared/machines/kinds'
import type { Machine } from './machines'

/** What the drawer narrows the machines to; '' and 0 stand for all. */
export interface MachineChoice {
  /** 1 online, 2 offline. */
  machine_state: number
  machine_code: string
  place_id: number | string
  group_id: number | string
  staff_id: number | string
  /** The family's code. */
  machine_has_type: number
  /** The position in the family's model column. */
  machine_type_2: number
}

export const everyMachine: MachineChoice = {
  machine_state: 0,
  machine_code: '',
  place_id: '',
  group_id: '',
  staff_id: '',
  machine_has_type: 0,
  machine_type_2: 0,
}

const { freshI, freshII } = allMachineDev

/** Whether a machine is of the chosen model, or has the chosen screen. */
function modelTest(family: number, position: number): (machine: Machine) => boolean {
  const { dev, screen } = machineDev(family, position)
  if (screen) return machine => sameId(machine.machine_has_screen, screen)
  if (family === machineFamilies.freshType && dev === -1)
    return machine => ![freshI, freshII].some(model => sameId(machine.machine_has_dev, model))
  // A name without a model, as the tenth coffee machine's: the machines whose model nobody recorded.
  return dev ? machine => sameId(machine.machine_has_dev, dev) : machine => !Number(machine.machine_has_dev)
}

/** The test that a machine has to pass to show: what the drawer chose, then the searched text in its name or code. */
export function machineMatches(choice: MachineChoice, search: string): (machine: Machine) => boolean {
  const { machine_state, machine_code, place_id, group_id, staff_id, machine_has_type, machine_type_2 } = choice
  const tests: ((machine: Machine) => boolean)[] = []
  if (machine_state) tests.push(machine => sameId(machine.machine_off_state, machine_state === 1 ? 2 : 1))
  if (machine_code) tests.push(machine => machine.machine_code === machine_code)
  if (place_id) tests.push(machine => sameId(machine.machine_place_id, place_id))
  if (group_id) tests.push(machine => sameId(machine.machine_group_id, group_id))
  if (staff_id) tests.push(machine => machine.staff_id.some(id => sameId(id, staff_id)))
  if (machine_has_type) tests.push(machine => sameId(machine.machine_has_type, machine_has_type))
  if (machine_type_2) tests.push(modelTest(machine_has_type, machine_type_2))
  if (search)
    tests.push(({ machine_title, machine_code }) =>
      [machine_title, machine_code].some(text => String(text ?? '').includes(search)),
    )
  return machine => tests.every(test => test(machine))
}
