import { describe, expect, it } from 'vitest'
import { openApp, type Story } from '@kit'
import { aGroup } from '../../../../stand-in/records/machines'

const page = 'managementItem_2/machineGroup/machineGroup'
const north = aGroup({ group_id: 7, group_title: 'North hall' })
const south = aGroup({ group_id: 8, group_title: 'South hall' })
const list = '/nomall/machine/machine_group_list'
const save = '/nomall/machine/machine_group_create'
const open = (story: Story = {}) => openApp(page, { groups: [north, south], ...story })

it('an operator renames a machine group', async () => {
  const app = await open()
  await app.tap('North hall')
  await app.tap('common.edit')
  await app.fill('North hall', 'East hall')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.sent(save)).toMatchObject({ group_id: '7', group_title: 'East hall' })
  await app.see('East hall')
})

describe('a new group', () => {
  it('is created with its name', async () => {
    const app = await open()
    await app.tap('operate.groupAdd')
    await app.fill('pages.machine.groupNameTip', 'West hall')
    await app.tap('common.confirm')
    expect(app.sent(save)).toMatchObject({ group_id: '0', group_title: 'West hall' })
    await app.see('West hall')
  })
  it.each([
    ['', 'pages.machine.groupNameTip'],
    ['  ', 'pages.machine.groupNameTip'],
    ['South hall ', 'pages.machine.groupMachineTip'],
  ])('named "%s" is not sent', async (name, text) => {
    const app = await open()
    await app.tap('operate.groupAdd')
    if (name) await app.fill('pages.machine.groupNameTip', name)
    await app.tap('common.confirm')
    await app.see(text)
    await app.see('pages.machine.groupName')
    expect(app.requests(save)).toEqual([])
  })
})

it('a group is deleted only after the question', async () => {
  const app = await open()
  await app.tap('South hall')
  await app.tap('common.delete')
  await app.see('是否要删除设备分组？')
  await app.tap('common.confirm')
  await app.miss('South hall')
})

it("a group's machines are chosen on their own page", async () => {
  const app = await open()
  await app.tap('North hall')
  await app.tap('operate.distributionEquipment')
  await app.at('managementItem_12/salesPromotionAdd/salesSelectEquip')
  expect(app.query()).toEqual({ disabled: '0', group_id: '7' })
})

it('a search looks among the loaded groups, and clearing it shows all again', async () => {
  const app = await open()
  await app.fill('pages.machine.groupNameTip', 'south')
  await app.press('Enter')
  await app.miss('North hall')
  await app.fill('pages.machine.groupNameTip', '')
  await app.see('North hall')
})

it('what a search found shows from its top', async () => {
  const groups = Array.from({ length: 40 }, (_, i) => aGroup({ group_id: i + 1, group_title: `Hall ${i + 1}` }))
  const app = await open({ groups } as Story)
  await app.see('Hall 1')
  const rows = app.list()
  rows.scrollTo({ top: 600 })
  await app.fill('pages.machine.groupNameTip', 'Hall')
  expect(rows.scrollTop).toBeGreaterThanOrEqual(600) // more, where rows above turn out higher
  await app.press('Enter')
  await expect.poll(() => rows.scrollTop).toBe(0)
})

it('a user without rights can neither add nor change', async () => {
  const app = await open({ as: 'office' })
  await app.see('North hall')
  expect(app.canTap('North hall') || app.shows('operate.groupAdd')).toBe(false)
})

it.each([
  ['is empty', () => ({ state: 0 }), 'tips.noData'],
  ['is refused', () => ({ state: 2 }), 'tips.loadFail'],
  ['never comes', () => Promise.reject(new TypeError('lost')), 'own.list.retry'],
] as const)('in place of a list that %s stands why there is none', async (_, reply, says) => {
  const app = await open({ replies: { [list]: reply } })
  await app.see(says)
})
