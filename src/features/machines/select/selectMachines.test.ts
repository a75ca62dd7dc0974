import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { pickMachines } from '@/shared/machines/pickMachines'
import { aClerk, aContact, aGroup, aMachine, aPlace } from '../../../../stand-in/records/machines'
import { accountOf, type World } from '../../../../stand-in/world'

const page = 'managementItem_12/salesPromotionAdd/salesSelectEquip'
const machines = [
  aMachine({
    machine_id: 11,
    machine_code: 'A11',
    machine_title: 'North',
    machine_group_id: 7,
    machine_customer_id: 4,
  }),
  aMachine({ machine_id: 12, machine_code: 'A12', machine_title: 'South', machine_place_id: 9, machine_has_type: 8 }),
  aMachine({ machine_id: 13, machine_code: 'A13', machine_title: 'West', machine_group_id: 7 }),
]
const groups = [aGroup({ group_id: 7, group_title: 'First' })]
const places = [aPlace({ place_id: 9, place_title: 'Harbour' })]
const contacts = [aContact({ customer_id: 4, customer_title: 'Elena' })]
const open = (query: string, setup: Setup & Partial<World> = {}) =>
  openApp(`/${page}?${query}`, { machines, groups, places, contacts, ...setup })
const titles = /North|South|West/
const all = '/nomall/wx/get_machine'
const join = '/nomall/machine/machine_group_join'

describe('saves which machines belong to', () => {
  it.each([
    [
      'a group',
      'disabled=0&&group_id=7',
      '分组：First',
      ['North', 'West'],
      join,
      { group_id: '7', machine_id: '11,12,13' },
    ],
    [
      'a contact',
      'service_id=4',
      '客服：Elena',
      ['North'],
      '/nomall/machine/machine_customer_join',
      { customer_id: '4', machine_id: '11,12' },
    ],
    [
      'a place that has none left',
      'place_id=9',
      '场地：Harbour',
      ['South'],
      '/nomall/machine/machine_place_join',
      { place_id: '9', machine_id: '-1' },
    ],
    [
      'a clerk who has none left',
      'staff_id=31&staff_machine_ids=12,130',
      '设备ID：A12',
      ['South'],
      '/nomall/replenishment/replenishment_machine',
      { staff_id: '31', machine_id: '-1' },
    ],
  ])('%s', async (_, query, shown, before, path, fields) => {
    const app = await open(query)
    await app.see(shown)
    expect(app.marked(titles)).toEqual(before)
    await app.tap('South')
    await app.tap('common.confirm')
    await app.see('pages.system.assignSuccess')
    expect(app.sent(path)).toMatchObject(fields)
    await app.at('pages/index/index')
  })

  it('a community', async () => {
    const app = await open('community_id=3', {
      replies: {
        '/nomall/channel/self_list': () => ({
          state: 1,
          data: { list: machines.map((machine, i) => ({ ...machine, network_id: i ? 0 : 3 })) },
        }),
      },
    })
    expect(app.sent('/nomall/channel/self_list')).toMatchObject({ nid: '3', type: '1' })
    await app.tap('West')
    await app.tap('common.confirm')
    expect(app.sent('/nomall/network/networkMachineSave')).toMatchObject({
      network_id: '3',
      detail: '[{"machine_id":11},{"machine_id":13}]',
    })
  })
})

it.each([
  ['is refused', () => ({ state: 2 })],
  ['fails to load', () => Promise.reject(new TypeError('lost'))],
])('offers no save if the list of machines %s', async (_, reply) => {
  const app = await open('group_id=7', { replies: { [all]: reply } })
  await app.see('own.list.retry')
  expect(app.canTap('common.confirm')).toBe(false)
})

it('saves nothing if the server returns no machines', async () => {
  const app = await open('group_id=7', { replies: { [all]: () => ({ state: 0 }) } })
  await app.see('tips.noData')
  await app.tap('common.confirm')
  expect(app.requests(join)).toEqual([])
})

it("reloads a group's machines before a save, and keeps what the user has selected", async () => {
  const app = await open('group_id=7')
  await app.tap('South')
  const [, , west] = app.world.machines
  west!.machine_group_id = 0 // a colleague has removed it, and added another one
  app.world.machines.push(aMachine({ machine_id: 14, machine_group_id: 7 }))
  const lost = app.hold(all)
  await app.tap('common.confirm')
  lost.lose()
  await app.see('own.request.notSaved')
  expect(app.requests(join)).toEqual([])
  await app.tap('common.confirm')
  await app.see('pages.system.assignSuccess')
  expect(app.sent(join)).toMatchObject({ group_id: '7', machine_id: '11,12,14' })
})

describe('a clerk who sees only some machines of a group', () => {
  const clerk: Setup & Partial<World> = {
    accounts: [accountOf('demo', '', { identity: 2, staff_id: 31, account_level: 2, rule_id: [19] })],
    clerks: [aClerk({ staff_id: 31, machine_id: '11,12' })],
  }
  const fleet = { wx_os: '1' }

  it('is asked before a save removes the others if the server lists only his own', async () => {
    const app = await open('group_id=7', clerk)
    await app.tap('South')
    app.hold(all, fleet).reply({ state: 0 })
    await app.tap('common.confirm')
    await app.see('您看不到的1台设备也会被取消分配')
    await app.tap('common.cancel')
    expect(app.requests(join)).toEqual([])
  })
  it('saves nothing if the others fail to load', async () => {
    const app = await open('group_id=7', clerk)
    await app.tap('South')
    app.hold(all, fleet).lose()
    await app.tap('common.confirm')
    await app.see('own.request.notSaved')
    expect(app.requests(join)).toEqual([])
    await app.tap('common.confirm')
    await app.see('pages.system.assignSuccess')
    expect(app.sent(join)!.machine_id!.split(',').sort()).toEqual(['11', '12', '13'])
  })
  it.each([
    ['refuses', { state: 0 }],
    ['omits', { state: 1, data: { list: [{ group_id: 7 }] } }],
  ])('saves nothing if the server refuses to list the others, and %s their number', async (_, reply) => {
    const app = await open('group_id=7', clerk)
    await app.tap('South')
    app.hold(all, fleet).reply({ state: 0 })
    app.hold('/nomall/machine/machine_group_list').reply(reply)
    await app.tap('common.confirm')
    await app.see('own.request.notSaved')
    expect(app.requests(join)).toEqual([])
  })
  it("saves nothing if the server refuses a place's others, whose number is unknown", async () => {
    const app = await open('place_id=9', clerk)
    await app.tap('North')
    app.hold(all, fleet).reply({ state: 0 })
    await app.tap('common.confirm')
    await app.see('own.request.notSaved')
    expect(app.requests('/nomall/machine/machine_place_join')).toEqual([])
  })
  it('can remove the last one that he sees, even if the server omits their number', async () => {
    const app = await open('group_id=7', clerk)
    await app.tap('North')
    app.hold('/nomall/machine/machine_group_list').reply({ state: 1, data: { list: [{ group_id: 7 }] } })
    await app.tap('common.confirm')
    await app.see('pages.system.assignSuccess')
    expect(app.sent(join)).toMatchObject({ machine_id: '13' })
  })
})

it('finishes a save with the reloaded machines after the user has gone back', async () => {
  const app = await open('group_id=7')
  await app.tap('South')
  app.world.machines.push(aMachine({ machine_id: 14, machine_group_id: 7 }))
  const late = app.hold(all)
  await app.tap('common.confirm')
  await app.back()
  late.reply()
  await app.see('pages.system.assignSuccess')
  expect(app.sent(join)).toMatchObject({ group_id: '7', machine_id: '11,12,13,14' })
})

it('applies "select all" only to machines that the search and the filter show', async () => {
  const app = await open('group_id=7')
  const search = async (text: string) => {
    await app.fill('pages.market.pleaseFillMachineKeyword', text)
    await app.press('Enter')
  }
  await search('South')
  await app.tap('全部-选定 2/共1')
  await search('North')
  await app.see('全部-选定 3/共1')
  await app.tap('全部-选定 3/共1')
  await search('')
  await app.see('全部-选定 2/共3')
  expect(app.marked(titles)).toEqual(['South', 'West'])

  await app.tap('own.filter')
  for (const choice of ['components.select.deviceID', 'A12 (South)', 'common.confirm', 'common.confirm'])
    await app.tap(choice)
  await app.tap('全部-选定 2/共1')
  await app.tap('common.confirm')
  await app.see('pages.system.assignSuccess')
  expect(app.sent(join)).toMatchObject({ group_id: '7', machine_id: '13' })
})

describe('as a picker for another page', () => {
  /** Lets another page ask for machines. */
  async function ask(given: Parameters<typeof pickMachines>[0]) {
    const app = await openApp('profile/bank/bank', { machines })
    const chosen = pickMachines(given)
    await app.at(page)
    await app.see('North')
    return { app, chosen: chosen.then(them => them?.map(machine => machine.machine_id)) }
  }

  it('returns the selected machines, including hidden ones', async () => {
    const { app, chosen } = await ask({ chosen: ['12'] })
    expect(app.marked(titles)).toEqual(['South'])
    await app.fill('pages.market.pleaseFillMachineKeyword', 'West')
    await app.press('Enter')
    await app.miss('North')
    await app.tap('设备ID：A13')
    await app.tap('common.confirm')
    await app.at('profile/bank/bank')
    expect(await chosen).toEqual([12, 13])
  })
  it('stays open if the user confirms without a selection, and returns nothing if he goes back', async () => {
    const { app, chosen } = await ask({ families: [1], limit: 1 })
    expect(app.shows('South')).toBe(false) // of another family
    await app.tap('North')
    expect(app.canTap('West')).toBe(false)
    await app.tap('North')
    await app.tap('common.confirm')
    await app.see('pages.machine.selectMachineTip')
    await app.at(page)
    await app.back()
    expect(await chosen).toBeUndefined()
  })
  it('tells the user if the other page no longer waits', async () => {
    const app = await open('disabled=1&machine_ids=[12]')
    await app.see('North')
    expect(app.marked(titles)).toEqual(['South'])
    await app.tap('common.confirm')
    await app.see('own.picker.nobodyWaits')
    await app.at(page)
  })
  it('offers only the given families, and lets the user select no more than the limit', async () => {
    const app = await open('limit=1&fieldType=[1]&machine_ids=[12,99]') // 12 isn't of the family, 99 is gone
    await app.see('North')
    expect(app.shows('South')).toBe(false)
    await app.tap('North')
    expect([app.canTap('North'), app.canTap('West')]).toEqual([true, false])
    await app.tap('North')
    await app.tap('West')
    expect(app.marked(titles)).toEqual(['West'])
  })
})

it('updates goods on the selected machines', async () => {
  const goods = () => ({ state: 1, data: { list: machines } })
  const app = await open('disabled=0&update_goods=1&goods_id=5', { replies: { '/nomall/goods/goods_machine': goods } })
  expect(app.sent('/nomall/goods/goods_machine')).toMatchObject({ goods_id: '5' })
  await app.tap('South')
  await app.tap('West')
  await app.tap('common.update')
  await app.see('是否更新选中的2台设备')
  expect(app.requests('/nomall/goods/update_price')).toEqual([])
  await app.tap('common.confirm')
  await app.see('tips.updateSuccess')
  expect(app.sent('/nomall/goods/update_price')).toMatchObject({
    goods_id: '5',
    machine_id: '12,13',
    machine_type: '8,1',
  })
})
