import { describe, it } from 'vitest'
import type { PagePath } from '@/navigation/pages'
import { testEveryControl } from '../../../tests/everyControl'

describe('all saved settings of a machine show when it is opened again', () => {
  const machine = JSON.stringify({ machine_code: '860921043', machine_state: 2, machine_type: 1 })
  it.each<[string, PagePath, says: string, except?: string[]]>([
    [
      'its information',
      '/managementItem_2/setMachineMessage/setMachineMessage?machine_id=102&machine_type=2',
      'tips.changeSuccess',
      ['pages.machine.location', 'pages.machine.useMachineUploadAddress'],
    ],
    [
      'its information, without a reported address',
      '/managementItem_2/setMachineMessage/setMachineMessage?machine_id=385&machine_type=9',
      'tips.changeSuccess',
      ['pages.machine.location'],
    ],
    ['its parameters', `/managementItem_2/paraMessage/paraMessage?machine_message=${machine}`, 'tips.setSuccess'],
    [
      'its game',
      '/managementItem_2/gameSetting/gameSetting?machine_code=860921043&machine_id=43',
      'tips.setSuccess',
      ['own.gameSetting.guarantee'], // switched off, it hides two other controls
    ],
  ])('%s', (_, address, says, except = []) => testEveryControl(address, { says, except }))
})
