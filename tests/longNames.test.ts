// Lists show at most three lines of a name.
import { expect, it } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { makeWorld } from '../stand-in/world'

const name = 'Long name '.repeat(1000)
const { machines, places, members } = makeWorld()
const named = {
  machines: machines.map(machine => ({ ...machine, machine_title: name })),
  places: places.map(place => ({ ...place, place_title: name })),
  members: members.map(member => ({ ...member, name, login_nickname: name })),
}

it.each<[list: string, address: PagePath, as?: string]>([
  ['refunds', 'managementItem_15/refundMessage/refundMessage'],
  ['unpaid orders', 'managementItem_15/abnormalOrders/abnormalOrders'],
  ["a clerk's machines", 'managementItem_2/staffMachine/staffMachine', 'clerk'],
  ["a machine's orders", '/managementItem_2/staffMachine/machineRepOrder?machine_id=131', 'clerk'],
  ['machines to restock', 'managementItem_2/replenish/machine'],
  ['members', 'managementItem_7/userList/userList'],
  ['purchases', 'managementItem_7/consumption/list'],
  ['referrals', 'managementItem_7/promotion/record'],
])('cuts long names in the list of %s', async (_, address, as) => {
  const app = await openApp(address, { as, ...named })
  await app.see('Long name')
  const rows = [...document.querySelectorAll('.page:not(.under) :is(.list-row, .scroll-row, .label-value)')]
  expect(Math.max(...rows.map(row => row.clientHeight))).toBeLessThan(600)
})

it('keeps actions and questions on the screen if a name is long', async () => {
  const app = await openApp('managementItem_7/userList/userList', named)
  const isInView = (text: string) => app.element(text)!.getBoundingClientRect().bottom <= innerHeight
  await app.tap(name)
  expect(isInView('common.cancel')).toBe(true)
  await app.tap('own.userList.addBlacklist')
  expect(isInView('是否要加入黑名单')).toBe(true)
})
