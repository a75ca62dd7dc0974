/*
 * Tests the page that lists machine groups: renaming, creating, deleting, searching, and the way
 * to the page that assigns machines. Each test opens the page on a small world of two groups and
 * three machines, unless it brings its own. Some tests change that world behind the page's back or
 * replace the reply to the list, to see what the page makes of it.
 */
import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { aGroup, aMachine } from '../../../../stand-in/records/machines'

const page = 'managementItem_2/machineGroup/machineGroup'
const north = aGroup({ group_id: 7, group_title: 'North hall' })
const south = aGroup({ group_id: 8, group_title: 'South hall' })
const list = '/nomall/machine/machine_group_list'
const save = '/nomall/machine/machine_group_create'
/**
 * One machine belongs to North hall and two to South hall.
 */
const machines = [7, 8, 8].map((machine_group_id, n) => aMachine({ machine_id: n + 1, machine_group_id }))
const open = (setup: Setup = {}) => openApp(page, { groups: [north, south], machines, ...setup })

it('renames a group', async () => {
  const app = await open()
  await app.tap('North hall')
  await app.tap('common.edit')
  await app.fill('North hall', 'East hall')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.sent(save)).toMatchObject({ group_id: '7', group_title: 'East hall' })
  await app.see('East hall')
  // The owner's request must not name a place; a sub-account's does, as the test of the rights
  // below shows.
  expect(app.sent(list)).not.toHaveProperty('place_id')
})

describe('a new group', () => {
  it('is created with its name', async () => {
    const app = await open()
    await app.tap('operate.groupAdd')
    await app.fill('pages.machine.groupNameTip', 'West hall')
    await app.tap('common.confirm')
    // The id 0 asks for a new group; a rename sends the group's own id.
    expect(app.sent(save)).toMatchObject({ group_id: '0', group_title: 'West hall' })
    await app.see('West hall')
  })
  // Spaces around a name don't count: two spaces are as good as empty, and `South hall ` is the
  // name of an existing group.
  it.each([
    ['', 'pages.machine.groupNameTip'],
    ['  ', 'pages.machine.groupNameTip'],
    ['South hall ', 'pages.machine.groupMachineTip'],
  ])('is not created with the name "%s"', async (name, text) => {
    const app = await open()
    await app.tap('operate.groupAdd')
    if (name) await app.fill('pages.machine.groupNameTip', name)
    await app.tap('common.confirm')
    await app.see(text)
    // The dialog must still be open, so that the user can correct the name.
    await app.see('pages.machine.groupName')
    expect(app.requests(save)).toEqual([])
  })
})

it('deletes a group after a confirmation', async () => {
  const app = await open()
  await app.tap('South hall')
  await app.tap('common.delete')
  await app.see('是否要删除设备分组？')
  await app.tap('common.confirm')
  await app.miss('South hall')
})

it("opens the page that selects a group's machines", async () => {
  const app = await open()
  await app.tap('North hall')
  await app.tap('operate.distributionEquipment')
  await app.at('managementItem_12/salesPromotionAdd/salesSelectEquip')
  expect(app.query()).toEqual({ disabled: '0', group_id: '7' })
  // Stands for what the user does on the other page: the second machine moves from South hall to
  // North hall.
  app.world.machines[1]!.machine_group_id = 7
  await app.back()
  // The text runs from the count in the row of North hall to the title of the next row, so the 2
  // can't be that of another group. It was 1 before, so the list must have been reloaded on
  // return.
  await app.see('归属设备数量2 South')
})

it('searches the loaded groups, and shows all when the search is cleared', async () => {
  const app = await open()
  // Lower case, to show that the search ignores case.
  await app.fill('pages.machine.groupNameTip', 'south')
  await app.press('Enter')
  await app.miss('North hall')
  await app.tap('operate.groupAdd')
  await app.fill('pages.machine.groupNameTip', 'North hall')
  await app.tap('common.confirm')
  await app.see('pages.machine.groupMachineTip') // exists, though the search hides it
  await app.tap('common.cancel')
  await app.fill('pages.machine.groupNameTip', '')
  // Clearing the field is enough; Enter isn't pressed again.
  await app.see('North hall')
})

it('scrolls to the top of the search results', async () => {
  // Every title contains `Hall`, so the search below keeps all 40 rows. The list can't return to
  // the top merely because it became shorter.
  const groups = Array.from({ length: 40 }, (_, i) => aGroup({ group_id: i + 1, group_title: `Hall ${i + 1}` }))
  const app = await open({ groups } as Setup)
  await app.see('Hall 1')
  const rows = app.list()
  rows.scrollTo({ top: 600 })
  // Typing alone must not move the list; only the search started with Enter does.
  await app.fill('pages.machine.groupNameTip', 'Hall')
  expect(rows.scrollTop).toBeGreaterThanOrEqual(600) // more if rows above are taller than estimated
  await app.press('Enter')
  await expect.poll(() => rows.scrollTop).toBe(0)
})

it('offers no changes without the rights', async () => {
  const app = await open({ as: 'office' })
  await app.see('North hall')
  // Both must be false: neither a tap on the row nor the button to add a group is offered.
  expect(app.canTap('North hall') || app.shows('operate.groupAdd')).toBe(false)
  expect(app.sent(list)).toMatchObject({ place_id: '-1' }) // as the server expects from a sub-account
})

// State 0 is read as an empty list and state 2 as a refusal. Only a lost request offers a retry.
it.each([
  ['is empty', () => ({ state: 0 }), 'tips.noData'],
  ['is refused', () => ({ state: 2 }), 'tips.loadFail'],
  ['fails to load', () => Promise.reject(new TypeError('lost')), 'own.list.retry'],
] as const)('explains why no groups show if the list %s', async (_, reply, says) => {
  const app = await open({ replies: { [list]: reply } })
  await app.see(says)
})
