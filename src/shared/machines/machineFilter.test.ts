import { describe, expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openApp, touch, type Setup } from '@kit'
import { store } from '@/session/store'
import { accountOf } from '../../../stand-in/world'
import { aClerk, aContact, aGroup, aMachine, aPlace } from '../../../stand-in/records/machines'
import { machineMatches, type MachineChoice } from './machineMatches'
import { withNames } from './machineLookups'

// The page of a clerk's machines offers most rows of the filter.
const page = 'managementItem_2/staffMachine/staffMachine'
/**
 * The order matters: the tests compare the requests with the keys of this object, so it has to be
 * the order in which the app loads the lists.
 */
const paths = {
  machines: '/nomall/wx/get_machine',
  places: '/nomall/machine/machine_place_list',
  groups: '/nomall/machine/machine_group_list',
  clerks: '/nomall/replenishment/index',
  contacts: '/nomall/machine/machine_customer_list',
}

/**
 * In place 5 and outside the group "First", so it disappears when that group is selected and comes
 * back when the choice is dropped.
 */
const hall = aMachine({ machine_id: 12, machine_code: 'A12', machine_title: 'Hall', machine_place_id: 5 })
/**
 * The one offline machine and the one in group 1. Selecting "First" therefore leaves just this
 * row, and the count of online machines is 2 of 3.
 */
const gate = aMachine({
  machine_id: 15,
  machine_code: 'A15',
  machine_title: 'Gate',
  machine_off_state: 1,
  machine_group_id: 1,
})
/**
 * The drawer test reaches this machine by selecting `milkTeaMachine` and then `milkTeaMachineIII`,
 * which has to lead to family 5 and model 475.
 */
const lobby = aMachine({
  machine_id: 125,
  machine_code: 'B125',
  machine_title: 'Lobby',
  machine_has_type: 5,
  machine_has_dev: 475,
})
/**
 * "Second" has no machine. It is there so that a group remains after "First" is deleted.
 */
const fleet = {
  machines: [hall, gate, lobby],
  places: [aPlace({ place_id: 5, place_title: 'North' })],
  groups: [aGroup({ group_id: 1, group_title: 'First' }), aGroup({ group_id: 2, group_title: 'Second' })],
}
/**
 * A test's own setup comes last, so its `machines` or `groups` replace those of the fleet.
 */
const open = (setup: Setup = {}) => openApp(page, { ...fleet, ...setup })

/** Picks options in a row of the open drawer. */
async function pick(app: Awaited<ReturnType<typeof open>>, row: string, ...texts: string[]) {
  // Without `texts` the picker is opened and confirmed as it stands, which has to keep the current
  // choice.
  await app.tap(row)
  for (const text of texts) await app.tap(text)
  // Confirms the picker only. The drawer stays open with a changed draft, and needs its own
  // confirmation before the list is filtered.
  await app.tap('common.confirm')
}

/** Opens a machine's page and goes back. */
async function lookElsewhere(app: Awaited<ReturnType<typeof open>>, machine: string) {
  // Coming back makes the list load again, so a test changes `app.world` first and then calls
  // this. The wait for the other page keeps `back` from running before it has opened.
  await app.tap(machine)
  await app.at('managementItem_2/staffMachine/machineRepOrder')
  await app.back()
}

describe('the filter drawer', () => {
  it('filters the machines, and shows the current choice when it reopens', async () => {
    const app = await open()
    await app.see('Hall')
    await app.tap('own.filter')
    await pick(app, 'components.select.deviceGroup', 'First')
    // The second confirmation, this time of the drawer, applies the draft to the list.
    await app.tap('common.confirm')
    await app.miss('Hall')
    await app.see('Gate')

    await app.tap('own.filter')
    await pick(app, 'components.select.deviceGroup') // the picker opens at the current choice
    await app.see('设备分组 First')
    // A reset changes the draft alone. Closing the drawer with "back" has to discard it, so Hall
    // stays hidden and the reopened drawer shows "First" again.
    await app.tap('common.reset')
    await app.see('设备分组 全部')
    await app.tap('own.back') // closed without confirming, so nothing changes
    await app.see('Gate')
    expect(app.shows('Hall')).toBe(false)
    await app.tap('own.filter')
    await app.see('设备分组 First')
  })

  it('offers the models of the selected family', async () => {
    const app = await open()
    await app.tap('own.filter')
    await pick(app, 'components.select.deviceType', 'machine.milkTeaMachine', 'machine.milkTeaMachineIII')
    await app.see('奶茶机 奶茶机三代')
    await app.tap('components.select.deviceType')
    // Switches the family inside the picker just to see its models change. The cancel below drops
    // this switch, so the drawer still confirms the milk tea model and Lobby is the row that
    // remains.
    await app.tap('machine.weighingCabinet')
    await app.see('machine.noScreen')
    await app.tap('common.cancel')
    await app.tap('common.confirm')
    await app.miss('Hall')
    await app.see('Lobby')
  })

  // Deleting one group leaves "Second" in the list, and deleting two leaves an empty list. An
  // empty list must count as loaded too, or the lost group would go on hiding machines.
  it.each([
    ['it was', 1],
    ['all groups were', 2],
  ])('forgets the selected group after %s deleted', async (_, deleted) => {
    const app = await open()
    await app.tap('own.filter')
    await pick(app, 'components.select.deviceGroup', 'First')
    await app.tap('common.confirm')
    await app.miss('Hall')
    // Removes from the front, where "First" is.
    app.world.groups.splice(0, deleted)
    await lookElsewhere(app, 'Gate')
    await app.see('Hall')
  })
})

describe('the lists of machines, places, groups, clerks and contacts', () => {
  // Turns the requests into the names used in `paths`, in the order sent, and drops requests for
  // anything else.
  const asked = (app: Awaited<ReturnType<typeof open>>) =>
    app.requests().flatMap(({ path }) => Object.entries(paths).find(([, one]) => one === path)?.[0] ?? [])
  const all = Object.keys(paths)

  it('load one after the other, even if one of them is refused', async () => {
    const app = await open({ replies: { [paths.places]: () => ({ state: 0 }) } })
    await expect.poll(() => asked(app)).toEqual(all)
    // Hall has a place, but its list was refused. `withNames` gives this word only when it has a
    // list of places, so the refusal has to end as a loaded list without entries, not as one still
    // awaited.
    await app.see('A12 · 无')
    await app.miss('own.loading')
  })

  it.each(Object.entries(paths))('stop loading until the drawer opens, if %s get no reply', async (name, path) => {
    const replies: NonNullable<Setup['replies']> = { [path]: () => Promise.reject(new TypeError('lost')) }
    const app = await open({ replies })
    // The chain stops at the list without a reply. If it is `groups`, for example, the requests
    // are machines, places and groups, and neither clerks nor contacts.
    await expect.poll(() => asked(app)).toEqual(all.slice(0, all.indexOf(name) + 1))
    await app.miss('own.loading')
    await app.see(name === 'machines' ? 'tips.loadFail' : 'Hall')
    if (['clerks', 'contacts'].includes(name)) return // the page has no filter for them
    // The app looks up its replies in this same object, so removing the entry lets the next
    // request for the list succeed.
    Reflect.deleteProperty(replies, path)
    await app.tap('own.filter')
    // Contacts come last, so seeing them requested shows that the chain has run to its end.
    await expect.poll(() => asked(app).at(-1)).toBe('contacts')
    await pick(app, 'components.select.deviceGroup', 'First')
    await app.tap('common.confirm')
    await app.see('Gate')
  })

  it('keep loading after `store.cancelRequest`, and keep the old groups if their reload is refused', async () => {
    const app = await open()
    await expect.poll(() => asked(app)).toEqual(all)
    // Has to come after the first round is complete, so that the groups request held back is the
    // one of the reload.
    const late = app.hold(paths.groups)
    void app.relaunch(page)
    await expect.poll(() => app.requests(paths.groups)).toHaveLength(2)
    store.cancelRequest()
    late.reply({ state: 2 })
    await app.settled()
    // Leaves out the first round. The second has to be complete as well, although requests were
    // cancelled while its groups were pending.
    await expect.poll(() => asked(app).slice(all.length)).toEqual(all)
    await app.tap('own.filter')
    await app.tap('components.select.deviceGroup')
    // The refused reload brought no groups, so this option comes from the first round.
    await app.see('Second')
  })

  it('are all requested, even if the machines are refused', async () => {
    const app = await open({ replies: { [paths.machines]: () => ({ state: 2 }) } })
    await expect.poll(() => asked(app)).toEqual(all)
    await app.see('own.list.retry')
    // A count of 0 would look like an account without machines, while here the number is unknown.
    expect(app.shows('0')).toBe(false)
  })

  it('show no machines after the last one was deleted', async () => {
    const app = await open()
    await app.see('Hall')
    app.world.machines.length = 0
    await lookElsewhere(app, 'Hall')
    await app.see('own.staffMachine.noMachine')
  })

  // The demo account has the id 622.
  it.each([
    ['all machines as online for the demo account', { agent_id: 622 }, '在线 3/共3'],
    ['the true state to a clerk with the same number', { identity: 2, staff_id: 622 }, '在线 2/共3'],
  ])('show %s', async (_, record, count) => {
    // Gate is offline, so 3 of 3 shows the exception for the demo account and 2 of 3 the true
    // state. The second account has the number 622 as its `staff_id`, which must not trigger the
    // exception.
    const app = await open({ accounts: [accountOf('demo', '', record)] } as Setup)
    await app.see(count)
  })
})

describe('a search text that was typed, but not submitted', () => {
  // Pages below the top one stay in the document with the class `under`, so the selector has to
  // exclude them.
  const row = () => document.querySelector('.page:not(.under) .scroll-row button')!
  // Fills in the text without pressing Enter, so the search isn't submitted yet.
  const type = (app: Awaited<ReturnType<typeof open>>) => app.fill('pages.market.pleaseFillMachineKeyword', 'Lobby')

  it('limits a tap on "All" to the machines found', async () => {
    const app = await openApp('managementItem_12/salesPromotionAdd/salesSelectEquip', fleet as Setup)
    const tapAll = () => touch(() => document.querySelector('.page:not(.under) .count-bar input')!)
    await app.see('Hall')
    await app.fill('pages.market.pleaseFillMachineKeyword', 'Gate')
    await tapAll()
    await app.see('全部-选定 1/共1')
    await type(app)
    await tapAll()
    // The selection outlasts the search: Gate is still selected and Lobby joins it, while the
    // search finds one machine. The next tap on "All" takes away Lobby alone, and clearing the
    // text shows Gate as 1 of 3.
    await app.see('全部-选定 2/共1')
    await type(app)
    await tapAll()
    await app.see('全部-选定 1/共1')
    await app.fill('pages.market.pleaseFillMachineKeyword', '')
    await app.see('全部-选定 1/共3')
  })

  it.each([
    ['a finger', () => touch(row)],
    ['a mouse', () => userEvent.click(row(), { delay: 50 })],
  ])('filters the rows only after a tap with %s has opened one', async (_, tap) => {
    const app = await open()
    await app.see('Hall')
    await type(app)
    await tap()
    await app.at('managementItem_2/staffMachine/machineRepOrder')
    // Hall is the first row of the unfiltered list. Had the text been applied first, the tap would
    // have opened Lobby with the id 125.
    expect(app.query()).toMatchObject({ machine_id: '12' })
    await app.back()
    expect(app.rows(/Hall|Gate|Lobby/)).toEqual(['Lobby'])
  })
})

it('keeps the visible rows in place when machines above them were deleted', async () => {
  const machines = Array.from({ length: 60 }, (_, i) => aMachine({ machine_id: i + 1, machine_title: `No. ${i + 1}` }))
  const app = await open({ machines } as Setup)
  await app.see('No. 1')
  app.list().scrollTo({ top: 2000 })
  await app.see('No. 26')
  // Gives 0 while the row isn't rendered, so the poll below waits for a real position before it is
  // remembered.
  const place = () => Math.round(app.element('No. 26')?.getBoundingClientRect().top ?? 0)
  await expect.poll(place).toBeGreaterThan(0)
  const before = place()
  await app.tap('No. 26')
  await app.at('managementItem_2/staffMachine/machineRepOrder')
  // Removes No. 1 to No. 3, which are above the visible part. The count of 57 then tells that the
  // reload has arrived, and the position is compared only after that.
  app.world.machines.splice(0, 3)
  await app.back()
  await app.see('57')
  await expect.poll(place).toBe(before)
})

it('scrolls the list to its top after a search', async () => {
  const machines = Array.from({ length: 60 }, (_, i) => aMachine({ machine_id: i + 1, machine_title: `No. ${i + 1}` }))
  const app = await open({ machines } as Setup)
  await app.see('No. 1')
  const list = app.list()
  // Both texts occur in all 60 titles, so the list keeps its length and can't reach the top merely
  // by getting shorter.
  for (const text of ['No.', 'No']) {
    list.scrollTo({ top: 900 })
    await app.fill('pages.market.pleaseFillMachineKeyword', text)
    expect(list.scrollTop).toBeGreaterThan(800) // rows that are rendered above may move the list a little
    await app.press('Enter')
    await expect.poll(() => list.scrollTop).toBe(0)
  }
})

// The clerk has the id 31, his operator 7.
it.each([
  [
    "a clerk's own machines to copy to",
    '/managementItem_2/machineList/mikeTeaMachine?copy_msg={}',
    { agent_id: '31', wx_os: '2' },
  ],
  ["a clerk's own machines", page, { agent_id: '31', wx_os: '2' }],
  [
    "all machines of the clerk's operator for the statistics page",
    'managementItem_1/revenueStatistics/revenueStatistics',
    { agent_id: '7', wx_os: '1' },
  ],
  [
    "all machines of the clerk's operator for a lane template",
    '/managementItem_5/channelFormwork/formworkMachine?formwork_id=11&machine_type=1',
    { agent_id: '7', wx_os: '1' },
  ],
  [
    "all machines of the clerk's operator for the orders page",
    'managementItem_15/order/list',
    { agent_id: '7', wx_os: '1' },
  ],
] as const)('loads %s', async (_, address, asked) => {
  const app = await openApp(address, { as: 'clerk' })
  expect(app.sent(paths.machines)).toMatchObject(asked)
})

describe("the names of a machine's place, group, contact and clerks", () => {
  // The ids differ in type on purpose: the place is '5' here and 5 in the machine, the group 1
  // here and '1' in the first case. `withNames` has to compare them as texts.
  const named = (machine: object) =>
    withNames([{ ...hall, ...machine }], {
      places: [{ place_id: '5', place_title: 'North' }],
      groups: [{ group_id: 1, group_title: 'First', count: 1 }],
      clerks: [
        aClerk({ staff_id: 1, staff_title: 'Li', staff_name: 'li', machine_id: '12,15' }),
        aClerk({ staff_id: 2, staff_name: 'wu', machine_id: '12' }),
      ],
      contacts: [aContact({ customer_id: 4, customer_title: 'Desk' })],
    })[0]
  // The id 125 in the second case contains 12, yet gets no clerks: the lists '12,15' and '12' are
  // split at commas and compared as whole ids.
  it.each([
    [
      'are added to the machine',
      { machine_group_id: '1', machine_customer_id: 4 },
      ['North', 'First', 'Desk', 'Li', 'wu'],
    ],
    ['say "none" for a missing place', { machine_id: 125, machine_place_id: 0 }, ['无', '', '']],
  ])('%s', async (_, machine, names) => {
    await open()
    const { place_title, group_title, service_title, staff_title } = named(machine)!
    expect([place_title, group_title, service_title, ...staff_title]).toEqual(names)
  })
  it('are empty until the lists have loaded', () => {
    // Place 5 gives '' and not "none", since without a list of places it isn't known yet whether
    // the machine has one.
    expect(withNames([hall], {})).toMatchObject([{ place_title: '' }])
  })
})

describe('a filter choice', () => {
  // The fields that `withNames` adds. `staff_id` has to be an array even without clerks, because
  // the clerk test calls `some` on it.
  const plain = { place_title: '', group_title: '', service_title: '', staff_id: [], staff_title: [] }
  /** A fresh-food cabinet. `machine_has_dev` 6 is a single one, 7 a double one, any other a common one. */
  const fresh = (machine_has_dev: number) => ({ machine_has_type: 2, machine_has_dev })
  // `model` is the position in the filter's list of models.
  const [common, single, noScreen, tenthCoffee] = [
    { family: 2, model: 3 },
    { family: 2, model: 1 },
    { family: 1, model: 2 },
    { family: 8, model: 10 },
  ]
  // Several rows are near misses. Clerk 31 is tried against the ids 3 and 1, which would match if
  // they were joined, and a wrong place comes with a group of the selected number, and the other
  // way round.
  it.each<[string, MachineChoice, object, boolean]>([
    ['finds an online machine', { state: 2 }, { machine_off_state: 2 }, true],
    ['leaves out an online machine if offline ones are selected', { state: 1 }, { machine_off_state: 2 }, false],
    ['finds the machine of two clerks by one of them', { clerk: 31 }, { staff_id: ['30', '31'] }, true],
    ['leaves out the machine of another clerk', { clerk: 31 }, { staff_id: [3, 1] }, false],
    ['finds a machine by a place whose id is a text', { place: '5' }, { machine_place_id: 5 }, true],
    ['leaves out a machine of another place', { place: 5 }, { machine_place_id: 6, machine_group_id: 5 }, false],
    ['leaves out a machine of another group', { group: 5 }, { machine_place_id: 5, machine_group_id: 6 }, false],
    ['leaves out another machine', { machine: 5 }, { machine_id: 6 }, false],
    ['leaves out a machine without a screen', { screen: 1 }, { machine_has_screen: 2 }, false],
    ['finds a common fresh-food cabinet', common, fresh(9), true],
    ['leaves out a single cabinet if common ones are selected', common, fresh(6), false],
    ['finds a single fresh-food cabinet', single, fresh(6), true],
    ['finds a machine without a screen', noScreen, { machine_has_type: 1, machine_has_screen: 2 }, true],
    ['leaves out a machine with a screen', noScreen, { machine_has_type: 1, machine_has_screen: 1 }, false],
    ['finds a coffee machine of the tenth model', tenthCoffee, { machine_has_type: 8, machine_has_dev: 221 }, true],
    ['leaves out a coffee machine without a model', tenthCoffee, { machine_has_type: 8, machine_has_dev: 0 }, false],
  ])('%s', (_, choice, machine, fits) =>
    expect(machineMatches(choice, '')({ ...hall, ...plain, ...machine })).toBe(fits),
  )
})

describe('an account of level 4', () => {
  const statistics = 'managementItem_1/revenueStatistics/revenueStatistics'
  const [own, all] = [
    { agent_id: '31', wx_os: '4' },
    { agent_id: '7', wx_os: '1' },
  ]
  // The '0' is a text, which JavaScript treats as true, so a plain truth test would take it for a
  // real clerk and ask for that clerk's machines.
  it.each([
    ['its own machines', page, 31, own],
    ["the operator's if its `staff_id` is 0", page, '0', all],
    ["the operator's for the statistics page", statistics, 31, all],
  ] as const)('loads %s', async (_, address, staff_id, asked) => {
    const record = { account_id: 2, account_level: 4, staff_id } as { staff_id: number }
    const app = await openApp(address, { accounts: [accountOf('demo', '', record)] })
    expect(app.sent(paths.machines)).toMatchObject(asked)
  })
})
