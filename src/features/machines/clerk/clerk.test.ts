import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { aClerk, aGroup, aMachine, aPlace, aRestockOrder } from '../../../../stand-in/records/machines'

const page = 'managementItem_2/staffMachine/staffMachine'

it("lists the clerk's machines with their state, without filters for place and group", async () => {
  const place = { machine_place_id: 5, machine_group_id: 6 }
  const app = await openApp(page, {
    as: 'clerk',
    machines: [
      aMachine({ machine_id: 1, machine_code: 'A1', machine_title: 'Hall', machine_off_state: 1, ...place }),
      aMachine({
        machine_id: 2,
        machine_code: 'A2',
        machine_title: 'Gate',
        machine_is_state: 0,
        machine_has_type: 4,
        machine_has_dev: 11,
      }),
      aMachine({ machine_id: 3, machine_title: 'Somebody else’s' }),
    ],
    clerks: [aClerk({ staff_id: 31, machine_id: '1,2' })],
    places: [aPlace({ place_id: 5, place_title: 'North' })],
    groups: [aGroup({ group_id: 6, group_title: 'First' })],
  })
  await app.see('North')
  expect(app.rows()).toEqual(['Hall A1 · North 有屏售货机 离线', 'Gate A2 · 无 橙汁机 待处理 在线'])
  expect(app.sent('/nomall/wx/get_machine')).toMatchObject({ agent_id: '31', wx_os: '2' })
  await app.tap('own.filter')
  expect(['pages.machine.place', 'components.select.deviceGroup'].some(app.shows)).toBe(false)
  await app.see('components.select.deviceType')
  await app.tap('own.back')
  await app.tap('Gate')
  await app.see('设备类型： 橙汁机')
  expect(app.query()).toMatchObject({ machine_id: '2' })
})

describe("the page of a machine's orders", () => {
  const [machine] = [aMachine({ machine_id: 5, machine_code: 'A5', machine_title: 'Station' })]
  const orders = [1, 2, 3, 4].map(rep_state =>
    aRestockOrder({
      rep_id: rep_state,
      machine_id: 5,
      staff_id: 31,
      rep_out: `R-${rep_state}`,
      rep_state,
      rep_update_time: `0${rep_state}:30`,
      count: 10 - rep_state,
    }),
  )
  const open = (reply?: () => object) =>
    openApp('/managementItem_2/staffMachine/machineRepOrder?machine_id=5&machine_type_title=', {
      as: 'clerk',
      machines: [machine],
      restockOrders: orders,
      replies: reply && { '/nomall/replenishment/replenishment_machine_detail': reply },
    })

  it('shows the machine, its orders and how many of them are untreated', async () => {
    const app = await open()
    await app.see('Station')
    await app.see('在线')
    await app.see('设备状态： 正常')
    await app.see('待处理（1/4）')
    expect(app.rows()).toEqual([
      'R-1 01:30 9件 待处理',
      'R-2 02:30 8件 已处理',
      'R-3 03:30 7件 处理中',
      'R-4 04:30 6件 已取消',
    ])
    expect(app.sent('/nomall/replenishment/replenishment_machine_detail')).toEqual(
      expect.objectContaining({ staff_id: '31', machine_id: '5' }),
    )
  })
  it('shows the address that the machine reports, followed by the one that the operator has typed', async () => {
    const list = {
      machine_code: 'A5',
      machine_title: 'Station',
      machine_address: 'River road 3',
      machine_street: 'Hall 2',
    }
    const app = await open(() => ({ state: 1, data: { list, order: [] } }))
    await app.see('设备地址： River road 3 Hall 2')
  })
  it('shows missing values as "none"', async () => {
    const list = {
      machine_code: 'A5',
      machine_title: 'Station',
      machine_off_state: 1,
      machine_state: 0,
      place_title: '',
      machine_address: '',
      machine_street: '',
    }
    const app = await open(() => ({ state: 1, data: { list, order: [] } }))
    await app.see('离线')
    await app.see('设备状态： 异常')
    await app.see('场地： 无')
    await app.see('设备地址： 无')
  })
  it('shows an error if the server refuses', async () => {
    const app = await open(() => ({ state: 0 }))
    await app.see('tips.loadFail')
    await app.miss('own.loading')
  })
})
