// Chooses an option in each row of a list's filter, and expects the server to be asked for it.
import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { allMachineDev } from '@/deployment/devices'
import { dayOf } from '@/domain/dates'
import type { PagePath } from '@/navigation/pages'
import { aGroup, aMachine, aPlace } from '../stand-in/records/machines'

const world = {
  places: [aPlace({ place_id: 5, place_title: 'Station' })],
  groups: [aGroup({ group_id: 6, group_title: 'Campus' })],
  machines: [aMachine({ machine_id: 7, machine_code: 'A7', machine_title: 'Hall' })],
}
const ofMachines = {
  choices: [
    ['pages.machine.place', 'Station'],
    ['components.select.deviceGroup', 'Campus'],
    ['components.select.deviceType', 'machine.milkTeaMachine', 'machine.milkTeaMachineIII'],
  ],
  sent: {
    machine_place_id: '5',
    machine_group_id: '6',
    machine_has_type: '5',
    machine_has_dev: String(allMachineDev.milkTeaIII),
  },
}
const ofDays = { choices: [['components.select.startTime']], sent: { begin_time: dayOf(), end_time: dayOf() } }

it.each<[list: string, PagePath, path: string, { choices: string[][]; sent: object }]>([
  [
    'machines',
    'managementItem_2/machineList/machineList',
    '/new_admin/machine/device_list',
    {
      choices: [
        ['components.select.deviceID', 'A7 (Hall)'],
        ['components.select.deviceGroup', 'Campus'],
        ['components.select.deviceType', 'machine.juiceMachine'],
      ],
      sent: { machine_id: '7', machine_group: '6', machine_type: '4' },
    },
  ],
  ['pick-up codes', 'managementItem_8/offlineCard/offlineCard', '/nomall/cardc/lists', ofMachines],
  ['refunds', 'managementItem_15/refundMessage/refundMessage', '/nomall/refund/get_order_list_test', ofMachines],
  ['coupons', 'managementItem_12/coupon/coupon', '/new_admin/coupon/list', ofDays],
  ['referrals', 'managementItem_7/promotion/record', '/new_admin/spread/list', ofDays],
])('the list of %s', async (_, page, path, { choices, sent }) => {
  const app = await openApp(page, world)
  await app.tap('own.filter')
  for (const choice of choices) {
    for (const text of choice) await app.tap(text)
    await app.see('common.cancel') // the picker has loaded
    await app.tap('common.confirm')
  }
  await app.tap('common.confirm')
  await expect.poll(() => app.sent(path)).toMatchObject(sent)
})
