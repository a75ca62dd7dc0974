/*
 * Drives the machine list through the whole app and checks the rows, the counts and the requests
 * behind them. The first tests cover paging, search, filters and recovery after a failed read. The
 * later ones call `machineActions` and `batchActions` directly for the titles they offer, or tap
 * rows and look at the page and query that result. `station` and `coffee` are the two machines
 * that most cases start from, changed by spreading other fields over them.
 */
import { describe, expect, it } from 'vitest'
import { openApp, withRights } from '@kit'
import type { ListedMachine } from '@/api/machines'
import { aGroup, aMachine } from '../../../../stand-in/records/machines'
import { batchActions, machineActions } from './machineActions'

const page = 'managementItem_2/machineList/machineList'
const rows = '/new_admin/machine/device_list'
const station = aMachine({ machine_id: 5, machine_code: '860000005', machine_title: 'Station' })
/**
 * `machineActions` takes a row of the paged list, so this adds the fields that `ListedMachine`
 * needs beyond the plain record.
 */
const stationRow: ListedMachine = {
  ...station,
  machine_type: 1,
  machine_dev: 0,
  off_state: 2,
  machine_screen: 1,
  group_name: '',
}
const coffee = aMachine({
  machine_id: 6,
  machine_code: '860000006',
  machine_title: 'Coffee',
  machine_has_type: 8,
  machine_has_dev: 445,
})

it('lists machines page by page and counts all of them', async () => {
  // Only the first machine, at index 0, has state 1 and is offline. That leaves 44 online of 45.
  const machines = Array.from({ length: 45 }, (_, i) =>
    aMachine({
      machine_id: i + 1,
      machine_code: `86000${100 + i}`,
      machine_title: `Machine ${i + 1}`,
      machine_off_state: i ? 2 : 1,
    }),
  )
  const app = await openApp(page, { machines })
  await app.see('在线 44/共 45')
  // The end mark appears once the last page is in, so the last machine can be expected only after
  // this scroll.
  await app.scrollTo('tips.noMore')
  await app.see('Machine 45')
  // Filters that aren't set are still sent: the state as 0, the others as empty text.
  expect(app.sent(rows)).toMatchObject({
    keyword: '',
    machine_id: '',
    machine_type: '',
    machine_group: '',
    machine_state: '0',
  })
})

it('searches on the server once the user presses Enter, and again when the field is cleared', async () => {
  const app = await openApp(page, { machines: [station, coffee] })
  await app.fill('pages.market.pleaseFillMachineKeyword', 'Stat')
  // Typing alone must not search, so the other machine is still listed here.
  await app.see('Coffee')
  await app.press('Enter')
  await app.miss('Coffee')
  // Joins keyword and page, so "Stat1" is the search for "Stat" on page 1. The first load, with an
  // empty keyword, is among the requests too, hence `toContain`.
  expect(app.requests(rows).map(({ fields }) => fields.keyword + fields.page!)).toContain('Stat1')
  // The counts follow the search as well, although they are computed in the app and not by the
  // server.
  await app.see('在线 1/共 1')
  await app.fill('pages.market.pleaseFillMachineKeyword', '')
  await app.see('Coffee')
})

it('filters the rows by the state chosen in the drawer', async () => {
  const app = await openApp(page, { machines: [station, { ...coffee, machine_off_state: 1 }] })
  await app.see('在线 1/共 2')
  await app.tap('own.filter')
  await app.tap('pages.machine.machineState')
  await app.tap('machine.offline')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.miss('Station')
  expect(app.sent(rows)).toMatchObject({ machine_state: '1' })
})

it("filters vending machines by their screen, although the server can't", async () => {
  // State 2 of `machine_has_screen` means no screen. Corner is the machine that must remain after
  // filtering.
  const corner = aMachine({ machine_id: 7, machine_title: 'Corner', machine_has_screen: 2, machine_group_id: 1 })
  const groups = [aGroup({ group_id: 1, group_title: 'Campus' })]
  const app = await openApp(page, { machines: [station, coffee, corner], groups })
  await app.tap('own.filter')
  await app.tap('components.select.deviceType')
  await app.tap('machine.vendingMachine')
  await app.tap('machine.noScreen')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.see('在线 1/共 1')
  await app.miss('Station')
  // Rows filtered by model come from `allMachines`, which has the group's name as `group_title`.
  // Seeing it on the row proves that it was copied to `group_name`.
  await app.see('Campus')
  await app.tap('Corner')
  await app.tap('operate.channelList')
  await app.at('managementItem_5/machineChannel/machineChannel')
})

it('removes a filter whose group was deleted, and reloads the rows', async () => {
  const groups = [aGroup({ group_id: 1, group_title: 'First' })]
  const app = await openApp(page, {
    machines: [station, { ...coffee, machine_group_id: 1, machine_has_screen: 2 }],
    groups,
  })
  await app.see('860000006 · First')
  await app.tap('own.filter')
  await app.tap('components.select.deviceGroup')
  await app.tap('First')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.miss('Station')
  // Empties the array in place, so the group disappears from the simulated server while the filter
  // still points to it.
  app.world.groups.length = 0
  await app.tap('Coffee')
  await app.see('operate.editInfo')
  expect(app.shows('pages.login.changePassword')).toBe(false) // the machine has no screen
  await app.tap('operate.editInfo')
  await app.at('managementItem_2/setMachineMessage/setMachineMessage')
  // Values in a page's query are text, so the numbers 6, 8 and 445 are expected as strings.
  expect(app.query()).toMatchObject({ machine_id: '6', machine_type: '8', machine_dev: '445', machine_state: '2' })
  // Coming back shows the page again, which makes `onPageShow` reload. The rows are then asked for
  // without the group.
  await app.back()
  await app.see('Station')
  expect(app.sent(rows)).toMatchObject({ machine_group: '' })
})

it('shows no counts until all machines have loaded, and retries when the phone is online again', async () => {
  // Replaces only the answer that holds all machines. The paged list still works, so rows appear
  // while the counts are missing.
  const replies = { '/nomall/wx/get_machine': () => ({ state: 2 }) }
  const app = await openApp(page, { replies, machines: [station] })
  await app.see('Station')
  expect(app.shows('/共')).toBe(false)
  // The reply has to go before the event, or the retry would meet the same answer.
  Reflect.deleteProperty(replies, '/nomall/wx/get_machine')
  dispatchEvent(new Event('online'))
  await app.see('在线 1/共 1')
})

describe('the actions of', () => {
  // Drops the false and undefined entries and keeps the order of the rest.
  const titles = (machine: object) =>
    machineActions({ ...stationRow, ...machine }).flatMap(action => (action ? action.title : []))

  // The lists are complete and in order. '货道列表' stands for lanes alone, '配方及货道' for recipes and
  // lanes together.
  it.each([
    ['a vending machine', {}, ['设备进度', '温度报表', '货道列表', '编辑信息', '修改密码', '远程操控']],
    [
      'a machine without a screen',
      { machine_has_screen: 2 },
      ['设备进度', '温度报表', '货道列表', '编辑信息', '远程操控'],
    ],
    [
      'a coffee machine',
      { machine_has_type: 8 },
      ['设备进度', '温度报表', '配方及货道', '编辑信息', '修改密码', '远程操控'],
    ],
    [
      'a machine for fries and soda',
      { machine_has_type: 18 },
      ['设备进度', '温度报表', '货道列表', '编辑信息', '修改密码', '远程操控'],
    ],
  ])('%s', async (_, machine, offered) => {
    await openApp(page)
    expect(titles(machine)).toEqual(offered)
  })

  const [recipeList, channelList] = [11, 12] // permission ids
  it.each([
    [
      'a milk-tea machine include its recipes, even without the right to lanes',
      recipeList,
      { machine_has_type: 5 },
      '配方列表',
    ],
    ['a vending machine never include recipes', recipeList, {}, undefined],
    [
      'a coffee machine include its lanes, even without the right to recipes',
      channelList,
      { machine_has_type: 8 },
      '货道列表',
    ],
  ])('%s', async (_, right, machine, lanes) => {
    await openApp(page, withRights(right))
    // Index 2 is the place of the lanes action. Without it '编辑信息' moves up from the next place; it
    // is in the list even for this account, since `machineActions` only names that right and
    // doesn't check it.
    expect(titles(machine)[2]).toBe(lanes ?? '编辑信息')
  })
})

describe('a tap on a machine', () => {
  it('offers actions that open their pages for the machine', async () => {
    // The screen keeps the password action on offer, and state 1 is a value that can be recognised
    // in the queries below.
    const app = await openApp(page, { machines: [{ ...station, machine_has_screen: 1, machine_off_state: 1 }] })
    await app.tap('Station')
    await app.tap('pages.machine.temperatureReport')
    await app.at('managementItem_1/downloadReport/downloadReport')
    expect(app.query()).toMatchObject({ machine_code: '860000005', reportType: '5' })
    await app.back()
    await app.tap('Station')
    await app.tap('pages.login.changePassword')
    await app.at('managementItem_2/paraMessage/paraMessage')
    // The nested object must be parsed first. Inside it numbers stay numbers, so the state is 1
    // here but '1' in the plain query further down.
    expect(JSON.parse(String(app.query().machine_message))).toMatchObject({
      machine_code: '860000005',
      machine_type: station.machine_has_type,
      machine_state: 1,
    })
    await app.back()
    await app.tap('Station')
    await app.tap('operate.editInfo')
    await app.at('managementItem_2/setMachineMessage/setMachineMessage')
    expect(app.query()).toMatchObject({ machine_id: '5', machine_state: '1' })
  })

  it('in the stock list opens its stock', async () => {
    const app = await openApp(`/${page}?type=stock`, { machines: [station, coffee] })
    // In the stock list a tap runs the lanes action at once, with no sheet of actions in between.
    await app.tap('Station')
    await app.at('managementItem_5/machineChannel/machineChannelStock')
    await app.back()
    await app.tap('Coffee')
    await app.at('managementItem_5/machineChannel/coffeeChannel')
  })

  it('does nothing in the stock list without the right to lanes', async () => {
    const app = await openApp(`/${page}?type=stock`, { machines: [station], as: 'office' })
    // Waits for the row first; on a page still empty the next check would pass without proving
    // anything.
    await app.see('Station')
    expect(app.canTap('Station') || app.shows('common.set')).toBe(false)
  })
})

describe('the action that opens the parameters of several machines', () => {
  // The last column counts the actions: 2 with the parameters page, 1 if only editing the
  // information is left. An empty object keeps the station's own family.
  it.each([
    ['passes the family if all machines make ice cream', [{ machine_has_type: 3 }, { machine_has_type: 3 }], '3', 2],
    ['passes family 1 if the families differ', [{ machine_has_type: 3 }, {}], '1', 2],
    ['is missing for machines without a screen', [{ machine_has_screen: 2 }], undefined, 1],
    ["is missing for children's cars", [{ machine_has_type: 9 }], undefined, 1],
  ])('%s', async (_, machines, family, count) => {
    const app = await openApp(page)
    const actions = batchActions(machines.map(machine => ({ ...station, ...machine }))).flatMap(action => action || [])
    expect(actions).toHaveLength(count)
    // The parameters action comes last when it is offered. Otherwise this runs the information
    // action, whose query has no `machine_type`, so undefined is expected.
    actions.at(-1)!.run()
    await app.at(
      family ? 'managementItem_2/paraMessage/paraMessage' : 'managementItem_2/setMachineMessage/setMachineMessage',
    )
    expect(app.query().machine_type).toBe(family)
  })
})
