import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { aClerk, aMachine } from '../../../../stand-in/records/machines'
import type { World } from '../../../../stand-in/world'

const fill = '/new_admin/channel/stock_machine'
const hall = aMachine({ machine_id: 1, machine_title: 'Hall', machine_is_warn: 0, machine_has_dev: 4 })
const gate = aMachine({ machine_id: 2, machine_title: 'Gate', machine_off_state: 1 })
const lobby = aMachine({ machine_id: 3, machine_title: 'Lobby' })
const open = (setup: Setup & Partial<World> = {}) =>
  openApp('managementItem_2/replenish/machine', {
    machines: [hall, gate, lobby],
    clerks: [aClerk({ staff_id: 1, machine_id: '1,2,3' })],
    ...setup,
  })

it('fills the selected machines, even those that a search hides', async () => {
  const app = await open()
  await app.see('pages.replenish.outOfStock')
  await app.tap('全部-选定 0/共3')
  await app.tap('Lobby') // deselected
  await app.fill('pages.market.pleaseFillMachineKeyword', 'gate')
  await app.press('Enter')
  await app.see('全部-选定 2/共1')
  await app.see('在线 0/共1')
  await app.tap('pages.replenish.oneClickReplenishment')
  await app.see('是否给选中的2台设备补货')
  await app.tap('common.confirm')
  await app.see('pages.replenish.replenishSuccess')
  expect(app.sent(fill)).toMatchObject({ machine_id: '1,2' })
  await app.see('选定 0/共1')
  await app.fill('pages.market.pleaseFillMachineKeyword', '')
  await app.see('Hall')
  expect(app.shows('pages.replenish.outOfStock')).toBe(false)
})

it('asks no question without a selection', async () => {
  const app = await open()
  await app.tap('pages.replenish.oneClickReplenishment')
  await app.see('pages.machine.selectMachineTip')
  expect(app.shows('是否')).toBe(false)
})

it.each([
  { reply: () => ({ state: 0, msg: '未分配补货员' }), says: '未分配补货员' },
  { reply: () => Promise.reject(new TypeError('lost')), says: 'own.request.unknown' },
])('keeps the selection after a failure, and shows "$says"', async ({ reply, says }) => {
  const app = await open({ replies: { [fill]: reply } })
  await app.tap('全部-选定 0/共3')
  await app.tap('pages.replenish.oneClickReplenishment')
  await app.tap('common.confirm')
  await app.see(says)
  await app.see('选定 3/共3')
})

describe('the message that machines have no clerk', () => {
  const many = Array.from({ length: 8 }, (_, at) => aMachine({ machine_id: 11 + at, machine_title: `Stop ${at + 1}` }))
  const named = many.slice(0, 5).map(machine => `${machine.machine_title} ${machine.machine_code}`)
  it.each<[what: string, machines: typeof many, served: string | undefined, says: string[]]>([
    ['the only such machine', [hall, gate, lobby], '1,3', [`Gate ${gate.machine_code}`]],
    ['the first five of eight', [hall, ...many], '1', [...named, 'And 3 more']],
    ['no machine if no clerk is known', [hall, gate, lobby], undefined, []],
  ])('names %s', async (_, machines, served, says) => {
    const clerks = served ? [aClerk({ staff_id: 1, machine_id: served })] : []
    const app = await open({ language: 'en', machines, clerks })
    await app.tap(`All - selected 0/total ${machines.length}`)
    await app.tap('pages.replenish.oneClickReplenishment')
    await app.tap('common.confirm')
    await app.see('No restocker is assigned')
    expect(document.querySelector('[role=alertdialog] p')?.textContent?.split('\n') ?? []).toEqual(says)
  })
})

it("opens a machine's lanes, and names the machine on all further pages", async () => {
  const app = await open()
  await app.tap('860921001 · 无')
  await app.at('managementItem_2/replenish/machineCargoWay')
  expect(app.query()).toMatchObject({ machine_code: '860921001', machine_id: '1', machine_type: '1', machine_dev: '4' })
  await app.see('Hall 860921001')
  await app.tap('货道号：01')
  await app.at('managementItem_2/replenish/replenishOperate')
  await app.see('Hall 860921001')
})
