import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import type { World } from '../../../../stand-in/world'
import { aContact, aGroup, aMachine } from '../../../../stand-in/records/machines'
import type { Point } from '@/domain/map'
import { temperatureUnit } from '@/shared/temperatureUnit'

const edit = '/nomall/machine/machine_edit'
const select = '/nomall/machine/machine_select'
const groupList = '/nomall/machine/machine_group_list'
const contactList = '/nomall/machine/machine_customer_list'

/**
 * `as const` keeps the path in the type of the result, where a plain `string` would lose it.
 */
const page = (query: string) => `/managementItem_2/setMachineMessage/setMachineMessage?${query}` as const
/**
 * The reported and the typed address differ, so a test can tell which one is shown or sent.
 * `machine_has_address` chooses between them: 1 for the reported one, 2 for the typed one.
 */
const hall = aMachine({
  machine_id: 5,
  machine_code: '860921005',
  machine_title: 'North hall',
  machine_off_state: 1,
  machine_group_id: 2,
  machine_place_id: 9,
  machine_customer_id: 4,
  machine_has_address: 2,
  machine_address: 'Reported road 1',
  machine_street: 'Given road 2',
  machine_lng: '120.2',
  machine_lat: '30.2',
  machine_tax: 6,
})
const open = (machine: Partial<typeof hall> = {}, setup: Setup & Partial<World> = {}) => {
  // Overrides are merged first, so that the family in the address below agrees with the machine's
  // record.
  const one = { ...hall, ...machine }
  return openApp(page(`machine_id=5&&machine_type=${one.machine_has_type}&&machine_dev=2&&machine_state=1`), {
    machines: [one],
    groups: [aGroup({ group_id: 1, group_title: 'East' }), aGroup({ group_id: 2, group_title: 'West' })],
    contacts: [aContact({ customer_id: 4, customer_title: 'Elena' })],
    ...setup,
  })
}

it('keeps what a colleague has changed since the page was opened', async () => {
  const app = await open()
  // Waits for the load, because the colleague's change must come after the page has read the
  // machine.
  await app.see('860921005')
  await app.fill('pages.machine.machineName', 'South hall')
  const moved = { machine_street: 'River road 3', machine_lng: '121.5', machine_lat: '31.2' }
  // Changes the stored machine directly; the open page isn't told and has to find out when it
  // saves.
  Object.assign(app.world.machines[0]!, { ...moved, machine_group_id: 1 })
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  // The name comes from the user, the address, position and group from the colleague. Sending the
  // whole form as it was loaded would undo the colleague's work.
  expect(app.sent(edit)).toMatchObject({ ...moved, machine_title: 'South hall', machine_group_id: '1' })
})

it("saves the user's address without the position that a colleague has entered", async () => {
  const app = await open()
  await app.fill('pages.market.machineAddress', 'Station road 1')
  Object.assign(app.world.machines[0]!, { machine_street: 'River road 3', machine_lng: '121.5', machine_lat: '31.2' })
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  // Street and position belong together. The user changed only the street, yet the colleague's
  // 121.5 and 31.2 must not be joined to it, as they describe River road 3. The position that the
  // user saw is sent instead.
  expect(app.sent(edit)).toMatchObject({
    machine_street: 'Station road 1',
    machine_lng: '120.2',
    machine_lat: '30.2',
  })
})

it('renames a machine, and moves it to another group', async () => {
  const app = await open()
  await app.see('860921005 离线')
  await app.see('有屏售货机')
  await app.see('固件版本 V3.2.1')
  await app.see('软件版本 2.8.0')
  await app.see('Elena')
  await app.fill('pages.machine.machineName', 'South hall')
  // A decimal comma is accepted and goes out as `7.5`.
  await app.fill('pages.goods.taxRate', '7,5')
  // The current group's name opens the choice of groups. The first of the two taps on confirm
  // below accepts East there, and the second saves the page.
  await app.tap('West')
  await app.tap('East')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  // Unchanged fields are sent as well, so each must keep its stored value.
  expect(app.sent(edit)).toMatchObject({
    machine_id: '5',
    machine_title: 'South hall',
    machine_has_address: '2',
    machine_address: 'Reported road 1',
    machine_street: 'Given road 2',
    machine_group_id: '1',
    machine_place_id: '9',
    machine_customer_id: '4',
    machine_scan_pic: '0',
    machine_lng: '120.2',
    machine_lat: '30.2',
    machine_tax: '7.5',
  })
  await app.at('pages/index/index')
})

// Each row must survive a save in which the user changes nothing. Group 99 and contact 98 are in
// neither list, and a position may be empty or zero.
it.each([
  { machine_tax: '' },
  { machine_lng: '', machine_lat: '' },
  { machine_lng: '0', machine_lat: '0' },
  { machine_group_id: '99', machine_customer_id: '98' },
  { machine_scan_pic: '3' },
  { machine_show_title: ' ', machine_remark: 'a\nb' },
])('keeps unusual stored values in a save: %j', async odd => {
  const app = await open(odd as never)
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  expect(app.sent(edit)).toMatchObject(odd)
})

describe('a save is refused', () => {
  it.each([
    ['without a name', { machine_title: '' }, 'own.enter.machineName'],
    ['without an address', { machine_street: '' }, 'pages.personal.addressDetailTip'],
    ['with a long screen title', { machine_show_title: 'a'.repeat(21) }, 'pages.machine.machineTitleTip1'],
  ])('%s', async (_, machine, text) => {
    const app = await open(machine)
    await app.tap('common.confirm')
    await app.see(text)
    expect(app.requests(edit)).toEqual([])
  })
  it('but not for a screen title of 20 letters, or an empty address if the machine reports one', async () => {
    // The typed address may be empty here, since the machine's own one is in use.
    const app = await open({ machine_show_title: 'a'.repeat(20), machine_street: '', machine_has_address: 1 })
    await app.see('Reported road 1')
    await app.tap('common.confirm')
    expect(app.sent(edit)).toMatchObject({ machine_has_address: '1' })
  })
  it('by the server, and the form stays open', async () => {
    const app = await open({}, { replies: { [edit]: () => ({ state: 0 }) } })
    await app.tap('common.confirm')
    await app.see('tips.changeError')
    // The code still shows, so the page wasn't left after the refusal.
    await app.see('860921005')
  })
})

describe("the machine's group, place and contact", () => {
  // Reads the three ids from the edit request. They are undefined until it has been sent, which is
  // why the tests poll.
  const sent = ({ sent }: Awaited<ReturnType<typeof open>>) =>
    ['machine_group_id', 'machine_place_id', 'machine_customer_id'].map(field => sent(edit)?.[field])

  // In none of these cases does the page learn the names of the group and the contact. It must not
  // take that for a machine without them.
  it.each([
    { lists: 'fail to load', reply: () => Promise.reject(new TypeError('lost')) },
    { lists: 'are refused', reply: () => ({ state: 0 }) },
    { lists: 'are empty for a sub-account', reply: () => ({ state: 1, data: { list: [] } }) },
  ])('stay if the lists $lists', async ({ reply }) => {
    const app = await open({}, { replies: { [groupList]: reply, [contactList]: reply } })
    // The hint shows in place of a name, though the id is still kept in the form.
    await app.see('components.select.deviceGroupTip')
    await app.tap('common.confirm')
    await expect.poll(() => sent(app)).toEqual(['2', '9', '4'])
  })

  it('can be removed separately', async () => {
    const app = await open()
    await app.tap('West')
    // The hint is also the entry for no group. Choosing it sends 0 for the group and leaves place
    // and contact alone.
    await app.tap('components.select.deviceGroupTip')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    await expect.poll(() => sent(app)).toEqual(['0', '9', '4'])
  })

  it('show once a late list has arrived', async () => {
    const app = await open()
    // Held before the page is opened again, so that its request for the groups waits for the reply
    // below.
    const late = app.hold(groupList)
    await app.relaunch(page('machine_id=5&&machine_type=1'))
    await app.see('components.select.deviceGroupTip')
    // The id is the text `2` here but the number 2 in the machine's record; the two must still
    // match.
    late.reply({ state: 1, data: { list: [{ group_id: '2', group_title: 'Late West' }] } })
    await app.see('Late West')
  })
})

it('offers no save until the machine has loaded', async () => {
  const app = await open()
  // With the machine's own reply held back, there is nothing to edit and so nothing to save.
  const late = app.hold(select)
  await app.relaunch(page('machine_id=5'))
  expect(app.shows('common.confirm')).toBe(false)
  // Losing the reply leads to the retry, after which the page must work as usual.
  late.lose()
  await app.tap('own.list.retry')
  await app.see('860921005')
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
})

it('finishes a save after the user has gone back, and updates the list below', async () => {
  const list = 'managementItem_2/machineList/machineList'
  const app = await openApp(list, { machines: [hall] })
  await app.tap('North hall')
  await app.tap('operate.editInfo')
  await app.fill('pages.machine.machineName', 'South hall')
  // Keeps the save under way while the user leaves the page.
  const late = app.hold(edit)
  await app.tap('common.confirm')
  await app.back()
  await app.at(list)
  // The list has finished loading with the old name, so the new one can only come from a reload
  // after the save.
  await app.miss('own.loading')
  // The test answers the held request itself, so it also makes the change that the save stands
  // for.
  app.world.machines[0]!.machine_title = 'South hall'
  late.reply({ state: 1 })
  await app.see('tips.changeSuccess')
  await app.see('South hall')
})

// A lost reply doesn't tell whether the server has stored the change. The page may claim neither
// success nor failure, and the count of 1 shows that it doesn't try again by itself.
it("says after a lost reply that the outcome is unknown, and doesn't resend", async () => {
  const app = await open({}, { replies: { [edit]: () => Promise.reject(new TypeError('lost')) } })
  await app.tap('common.confirm')
  await app.see('own.request.unknown')
  expect(app.requests(edit)).toHaveLength(1)
})

describe('the address', () => {
  // Neither kind offers the switch to the reported address. The stored 1 must therefore go out as
  // 2, with the typed street.
  it.each([
    ['a machine without a screen', { machine_has_screen: 2 }],
    ["a children's car", { machine_has_type: 9 }],
  ])('of %s is always the typed one', async (_, machine) => {
    const app = await open({ ...machine, machine_has_address: 1 })
    await app.see('860921005')
    expect(app.shows('pages.machine.useMachineUploadAddress')).toBe(false)
    await app.tap('common.confirm')
    expect(app.sent(edit)).toMatchObject({ machine_has_address: '2', machine_street: 'Given road 2' })
    // The reported address is left out where it can't be chosen.
    expect(app.sent(edit)).not.toHaveProperty('machine_address')
  })

  it("combines the phone's position with the user's text", async () => {
    const app = await open({ machine_has_address: 1 }, { phone: { position: async () => ({ lng: 121.5, lat: 31.2 }) } })
    // The machine uses its reported address at first, so this switches to the typed one, which the
    // rest of the test edits.
    await app.tap('pages.machine.useMachineUploadAddress')
    await app.tap('pages.machine.location')
    await app.tap('own.location.here')
    // Latitude comes first on the screen, with five decimals, while the request keeps the short
    // numbers.
    await app.see('31.20000, 121.50000')
    await app.fill('pages.market.machineAddress', 'River road 3')
    await app.tap('common.confirm')
    // The sheet has a confirm button of its own. Waiting until it is gone makes sure that the next
    // tap reaches the page's button, which saves.
    await app.miss('own.location.here')
    await app.tap('common.confirm')
    expect(app.sent(edit)).toMatchObject({
      machine_has_address: '2',
      machine_street: 'River road 3',
      machine_lng: '121.5',
      machine_lat: '31.2',
    })
  })

  // 120.2 is a position the machine already has; 0 stands for none, which makes the map ask for
  // the phone's position too.
  it.each(['120.2', '0'])(
    "stays at longitude %s if the phone's position arrives after the sheet was closed and reopened",
    async lng => {
      // Collects the callbacks of all requests for a position, so that the test decides when the
      // phone answers.
      const asked: ((here: Point) => void)[] = []
      const app = await open(
        { machine_lng: lng, machine_lat: lng },
        { phone: { position: () => new Promise(resolve => asked.push(resolve)) } },
      )
      await app.tap('pages.machine.location')
      await app.tap('own.location.here')
      // Closes the sheet while the phone's answer is still due. That answer belongs to the closed
      // sheet and must not move the one opened next.
      await app.press('Escape')
      await app.miss('own.location.here')
      await app.tap('pages.machine.location')
      await app.see('own.location.here')
      for (const tell of asked) tell({ lng: 121.5, lat: 31.2 }) // if the machine has no position, the map asks for the phone's, too
      // Gives the late answers time to take effect, as otherwise the test could pass before they
      // arrive.
      await app.settled()
      await app.tap('common.confirm')
      await app.miss('own.location.here')
      await app.tap('common.confirm')
      expect(app.sent(edit)).toMatchObject({ machine_lng: lng })
    },
  )

  // Without a position the sheet says so and stays open. Escape then drops the typed street as
  // well, so the save sends the stored address and longitude.
  it('stays if the phone has no position, and if the user cancels', async () => {
    const app = await open({}, { phone: { position: async () => undefined } })
    await app.tap('pages.machine.location')
    await app.tap('own.location.here')
    await app.see('own.location.hereFailed')
    await app.fill('pages.market.machineAddress', 'River road 3')
    await app.press('Escape')
    await app.miss('own.location.here')
    await app.tap('common.confirm')
    expect(app.sent(edit)).toMatchObject({ machine_street: 'Given road 2', machine_lng: '120.2' })
  })
})

it("shows the temperature of a freezer in the user's unit", async () => {
  const app = await open({ machine_has_type: 10, machine_temp: '-18' })
  await app.see('-18 ℃')
  // The unit is shared by the app, and the page must follow it without a reload: -18 × 1.8 + 32 =
  // -0.4.
  temperatureUnit.value = { name: '℉', value: 2 }
  await app.see('-0.4 ℉')
})

// Families: 10 pizza, 15 french fries, 18 fries and soda.
it.each([
  ['', '–', 10],
  [null, '–', 15],
  [0, '0 ℃', 18],
])('shows the freezer reading %j as "%s" on a machine of family %i', async (machine_temp, shown, machine_has_type) => {
  // An empty or null reading shows as a dash. 0 is a real temperature, so a plain test for a falsy
  // value would hide it.
  const app = await open({ machine_has_type, machine_temp: machine_temp as string })
  await app.see(`冰柜温度 ${shown}`)
})

it("keeps the machine's payment picture", async () => {
  const app = await open({ machine_scan_pic: 3 })
  await app.tap('common.confirm')
  expect(app.sent(edit)).toMatchObject({ machine_scan_pic: '3' })
})

it('changes the address and the screen title of several machines, and keeps their names', async () => {
  const app = await open()
  // Several machines come as a JSON array of ids, and no single `machine_id` is given.
  await app.relaunch(page('has_screen=1&&machine_ids=[5,6]'))
  await app.fill('pages.market.machineAddress', 'River road 3')
  await app.fill('pages.machine.machineTitle', 'Fresh')
  await app.tap('common.confirm')
  // The question counts the ids in the address, here 5 and 6.
  await app.see('是否修改选中的2台设备的设置？')
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  // One request covers both machines, with their ids joined by a comma. Group, place and contact
  // go out as 0, since none was chosen.
  expect(app.sent(edit)).toMatchObject({
    machine_id: '5,6',
    machine_has_address: '2',
    machine_street: 'River road 3',
    machine_group_id: '0',
    machine_place_id: '0',
    machine_customer_id: '0',
    machine_scan_pic: '0',
    machine_show_title: 'Fresh',
  })
  // These fields must be absent; a value, even an empty one, would apply to both machines alike.
  for (const field of ['machine_title', 'machine_address', 'machine_remark'])
    expect(app.sent(edit)).not.toHaveProperty(field)
})

// The right has to hold on both forms of the page, for one machine and for several.
it.each(['machine_id=5', 'has_screen=1&&machine_ids=[5]'])(
  'makes the screen title read-only if the account may not change it: %s',
  async query => {
    // Opened only to get the accounts of the usual world; the page is opened again below with the
    // right taken away.
    const app = await open()
    app.world.accounts[0]!.record.show_title_set = 0
    await openApp(page(query), { machines: [hall], accounts: app.world.accounts })
    expect(app.element('请输入设备抬头')).toHaveProperty('readOnly', true)
  },
)

// The limit of 20 letters must not block an account that has no way to shorten the title.
it('saves in spite of a long screen title if the account may not change it', async () => {
  const record = { ...(await open()).world.accounts[0]!, password: '' }
  // The spread above copies only the outer object, so this also changes the account in the first
  // world. That does no harm, as the second `open` gets its accounts from here.
  record.record.show_title_set = 0
  const app = await open({ machine_show_title: 'a'.repeat(21) }, { accounts: [record] })
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
})

it('shows the example picture, and enlarges it on tap', async () => {
  const app = await openApp('managementItem_2/setMachineMessage/machineScanExample', { language: 'ru' })
  await app.tap('own.pageTitles.example')
  // Looks for the picture next to the button that closes the enlarged view, so the small one on
  // the page can't satisfy the test. It polls because the view opens after the tap.
  await expect
    .poll(() => app.element('own.back')?.closest('.pictures')?.querySelector('img')?.src)
    .toMatch(/\/pay\.png$/)
  await app.tap('own.back')
  // Closing must remove the view from the document, not just hide it.
  expect(document.querySelector('.pictures')).toBeNull()
})
