/*
 * Runs the shared `testEveryControl` on four addresses of three machine pages. Each row names the
 * text that confirms a save and, if needed, the controls passed as exceptions.
 */
import { describe, it } from 'vitest'
import type { PagePath } from '@/navigation/pages'
import { testEveryControl } from '../../../tests/everyControl'

describe('saves and reloads every control of', () => {
  // The parameters page takes a whole machine as JSON in its address, not just an id.
  const machine = JSON.stringify({ machine_code: '860921043', machine_state: 2, machine_type: 1 })
  // Only the first column appears in the test's name. A row without a fourth column gets an empty
  // list of exceptions.
  it.each<[string, PagePath, says: string, except?: string[]]>([
    [
      "a machine's information",
      '/managementItem_2/setMachineMessage/setMachineMessage?machine_id=102&machine_type=2',
      'tips.changeSuccess',
      ['pages.machine.location', 'pages.machine.useMachineUploadAddress'],
    ],
    [
      'the information of a machine that reports no address',
      '/managementItem_2/setMachineMessage/setMachineMessage?machine_id=385&machine_type=9',
      'tips.changeSuccess',
      ['pages.machine.location'],
    ],
    [
      "a machine's parameters",
      `/managementItem_2/paraMessage/paraMessage?machine_message=${machine}`,
      'tips.setSuccess',
    ],
    [
      "a machine's game",
      '/managementItem_2/gameSetting/gameSetting?machine_code=860921043&machine_id=43',
      'tips.setSuccess',
      ['own.gameSetting.guarantee'], // hides two controls when switched off
    ],
  ])('%s', (_, address, says, except = []) => testEveryControl(address, { says, except }))
})
