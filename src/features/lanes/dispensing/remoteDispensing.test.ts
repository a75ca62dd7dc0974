import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { aLane } from '../../../../stand-in/records/lanes'
import { aMachine } from '../../../../stand-in/records/machines'
import type { World } from '../../../../stand-in/world'

const command = '/nomall/machine/machine_remote_control'

const lanes = Array.from({ length: 11 }, (_, n) =>
  aLane({
    channel_id: 71 + n,
    channel_name_show: String(n + 1).padStart(2, '0'),
    goods_id: 5 + n,
    goods_title: `Goods ${n + 1}.`,
  }),
)
const open = (family: number, setup: Setup & Partial<World> = {}) =>
  openApp(
    `/managementItem_5/machineChannel/remoteShipment?machine_code=A7&machine_id=7&machine_type=${family}&machine_dev=20`,
    {
      machines: [aMachine({ machine_id: 7, machine_code: 'A7', machine_has_type: family })],
      lanes: { 7: lanes },
      ...setup,
    },
  )

it('dispenses a piece from each selected lane of a vending machine, ten at most', async () => {
  const app = await open(1)
  expect(app.sent('/nomall/channel/index')).toMatchObject({ machine_id: '7', machine_dev: '20' })
  await app.tap('common.confirm')
  await app.see('pages.machine.pleaseSelectShipmentGoods')
  for (let n = 1; n <= 10; n++) await app.tap(`Goods ${n}.`)
  await app.see('选中货道(10/11)')
  expect(app.canTap('Goods 11.')).toBe(false)
  for (let n = 3; n <= 10; n++) await app.tap(`Goods ${n}.`)
  expect(app.canTap('Goods 11.')).toBe(true)
  await app.tap('common.confirm')
  await app.see('pages.machine.remoteTip')
  expect(app.sent(command)).toMatchObject({
    code: 'A7',
    channel_name: '01,02',
    type: 7,
    style: 1,
    goods_num: null,
    shopp_arr: [
      { channel_id: 71, goods_id: 5, goods_num: 1 },
      { channel_id: 72, goods_id: 6, goods_num: 1 },
    ],
  })
  await app.tap('common.confirm')
  await app.see('选中货道(0/11)')
})

it('dispenses nothing if id and code in the address belong to different machines', async () => {
  const app = await open(1, { machines: [aMachine({ machine_id: 7, machine_code: 'B8', machine_has_type: 1 })] })
  await app.see('tips.loadFail')
  expect(app.shows('common.confirm')).toBe(false)
})

it('selects only the tapped lane, even if all lanes share the id 0', async () => {
  const app = await open(1, { lanes: { 7: lanes.map(lane => ({ ...lane, channel_id: 0 })) } })
  await app.tap('Goods 2.')
  await app.see('选中货道(1/11)')
  await app.tap('common.confirm')
  await app.see('pages.machine.remoteTip')
  expect(app.sent(command)).toMatchObject({ channel_name: '02' })
})

it('always selects the lanes of ice cream and cups on an ice-cream machine', async () => {
  const app = await open(3)
  await app.see('选中货道(2/11)')
  await app.see('Goods 8.')
  expect(app.marked(/Goods \d+/)).toEqual(['Goods 1', 'Goods 8'])
  expect([app.canTap('Goods 1.'), app.canTap('Goods 8.')]).toEqual([false, false])
  await app.tap('Goods 2.')
  await app.tap('common.confirm')
  await app.see('pages.machine.remoteTip')
  expect(app.sent(command)).toMatchObject({ channel_name: '02', goods_num: 1 })
})

it('dispenses no ice cream while the machine lacks cups', async () => {
  const app = await open(3, { lanes: { 7: lanes.map((lane, n) => (n === 7 ? { ...lane, channel_state: 7 } : lane)) } })
  await app.tap('Goods 2.')
  await app.tap('common.confirm')
  await app.see('pages.machine.shipmentGoodsTip')
  expect(app.requests(command)).toEqual([])
})

describe('keeps the selection if the command', () => {
  it.each([
    ['is refused', () => ({ state: 0, msg: '设备不在线' }), '设备不在线'],
    ['is refused without a message', () => ({ state: 0, msg: '' }), 'pages.machine.remoteTip1'],
    ['gets no reply', () => Promise.reject(new TypeError('lost')), 'own.remoteShipment.unknown'],
  ])('%s', async (_, reply, says) => {
    const app = await open(1, { replies: { [command]: reply } })
    await app.tap('Goods 1.')
    await app.tap('common.confirm')
    await app.see(says)
    await app.see('选中货道(1/11)')
  })
})
