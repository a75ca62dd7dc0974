import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { aMachine, aRestockOrder } from '../../../../stand-in/records/machines'

const page = 'managementItem_2/staffMachine/staffMachine'

it("lists the clerk's machines with their state, without filters for place and group", async () => {
  const app = await openApp(page, { as: 'clerk' })
  await app.see('machine.online')
  expect(app.sent('/nomall/wx/get_machine')).toMatchObject({ agent_id: '31', wx_os: '2' })
  await app.see('pages.message.untreated')
  await app.tap('own.filter')
  expect(['pages.machine.place', 'components.select.deviceGroup'].some(app.shows)).toBe(false)
  await app.see('components.select.deviceType')
})

describe("the page of a machine's orders", () => {
  const [machine] = [aMachine({ machine_id: 5, machine_code: 'A5', machine_title: 'Station' })]
  const orders = [1, 2, 3].map(rep_state =>
    aRestockOrder({ rep_id: rep_state, machine_id: 5, staff_id: 31, rep_out: `R-${rep_state}`, rep_state }),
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
    await app.see('R-3')
    await app.see('待处理（1/3）')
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
      place_title: '',
      machine_address: '',
      machine_street: '',
    }
    const app = await open(() => ({ state: 1, data: { list, order: [] } }))
    await app.see('场地： 无')
    await app.see('设备地址： 无')
  })
  it('shows an error if the server refuses', async () => {
    const app = await open(() => ({ state: 0 }))
    await app.see('tips.loadFail')
    await app.miss('own.loading')
  })
})
