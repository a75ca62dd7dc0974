import { describe, expect, it } from 'vitest'
import { openApp, type Story } from '@kit'
import { confirm_machine } from '@/shared/handOvers'
import { aMachine } from '../../../../stand-in/records/machines'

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
const open = (query: string, story: Story = {}) => openApp(`/${page}?${query}`, { machines, ...story })
const marked = () =>
  [...document.querySelectorAll<HTMLElement>('.scroll-row')].flatMap(row =>
    row.querySelector('input')!.checked ? /(North|South|West)/.exec(row.innerText)![0] : [],
  )
const all = '/nomall/wx/get_machine'

describe('machines are given to', () => {
  it.each([
    [
      'a group',
      'disabled=0&&group_id=7',
      ['North', 'West'],
      '/nomall/machine/machine_group_join',
      { group_id: '7', machine_id: '11,12,13' },
    ],
    [
      'a contact',
      'service_id=4',
      ['North'],
      '/nomall/machine/machine_customer_join',
      { customer_id: '4', machine_id: '11,12' },
    ],
    ['a place', 'place_id=9', ['South'], '/nomall/machine/machine_place_join', { place_id: '9', machine_id: '-1' }],
    [
      'a clerk',
      'staff_id=31&staff_machine_ids=12,130',
      ['South'],
      '/nomall/replenishment/replenishment_machine',
      { staff_id: '31', machine_id: '-1' },
    ],
  ])('%s', async (_, query, before, path, fields) => {
    const app = await open(query)
    await app.see('设备名称：South')
    expect(marked()).toEqual(before)
    await app.tap('设备名称：South')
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
    await app.tap('设备名称：West')
    await app.tap('common.confirm')
    expect(app.sent('/nomall/network/networkMachineSave')).toMatchObject({
      network_id: '3',
      detail: '[{"machine_id":11},{"machine_id":13}]',
    })
  })
})

it.each([
  ['is refused', () => ({ state: 2 })],
  ['never comes', () => Promise.reject(new TypeError('lost'))],
])('a group keeps its machines when their list %s', async (_, reply) => {
  const app = await open('group_id=7', { replies: { [all]: reply } })
  await app.tap('common.confirm')
  await app.see('tips.loadFail')
  expect(app.requests('/nomall/machine/machine_group_join')).toEqual([])
})

describe('machines are handed back', () => {
  it('to the page that asked, hidden ones included', async () => {
    const app = await open('disabled=1&machine_ids=[12]')
    await app.see('North')
    expect(marked()).toEqual(['South'])
    await app.fill('pages.market.pleaseFillMachineKeyword', 'West')
    await app.press('Enter')
    await app.miss('North')
    await app.tap('设备名称：West')
    await app.tap('common.confirm')
    await app.at('pages/index/index')
    expect(confirm_machine.read()?.map(machine => machine.machine_id)).toEqual([12, 13])
  })
  it('not without a choice', async () => {
    const app = await open('disabled=0')
    await app.see('North')
    await app.tap('common.confirm')
    await app.see('pages.machine.selectMachineTip')
    await app.at(page)
  })
  it('within the limit, and only of the wanted families', async () => {
    const app = await open('limit=1&fieldType=[1]')
    await app.see('共3')
    expect(app.shows('South')).toBe(false)
    await app.tap('设备名称：North')
    expect(document.querySelectorAll('.scroll-row input:disabled')).toHaveLength(1)
    await app.tap('设备名称：North')
    await app.tap('设备名称：West')
    expect(marked()).toEqual(['West'])
  })
})

it('a goods record is brought up to date on the marked machines', async () => {
  const goods = () => ({ state: 1, data: { list: machines } })
  const app = await open('disabled=0&update_goods=1&goods_id=5', { replies: { '/nomall/goods/goods_machine': goods } })
  await app.tap('设备名称：South')
  await app.tap('设备名称：West')
  await app.tap('common.update')
  await app.see('tips.updateSuccess')
  expect(app.sent('/nomall/goods/update_price')).toMatchObject({
    goods_id: '5',
    machine_id: '12,13',
    machine_type: '8,1',
  })
})
