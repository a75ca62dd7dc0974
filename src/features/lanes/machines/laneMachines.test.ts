import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { aMachine } from '../../../../stand-in/records/machines'

const machines = [
  aMachine({ machine_id: 1, machine_code: 'A1', machine_title: 'Station', machine_has_type: 4, machine_is_state: 0 }),
  aMachine({ machine_id: 2, machine_code: 'A2', machine_title: 'Museum', machine_has_type: 5, machine_has_dev: 203 }),
  aMachine({
    machine_id: 3,
    machine_code: 'A3',
    machine_title: 'Airport',
    machine_has_type: 8,
    machine_has_dev: 445,
    stamp_price: 1.5,
  }),
]

it("opens the lane page of a machine's family, and counts the machines that are out of order", async () => {
  const app = await openApp('/managementItem_5/machineChannel/machine', { machines })
  await app.see('设备（异常1/共3）')
  expect(app.rows(/.*异常/)).toEqual([expect.stringContaining('Station')])
  for (const [title, page, more] of [
    ['Station', 'machineChannel', {}],
    ['Museum', 'mikeTeaChannel', {}],
    ['Airport', 'coffeeChannel', { latte: '1.50' }],
  ] as const) {
    await app.tap(title)
    await app.at(`managementItem_5/machineChannel/${page}`)
    expect(app.query()).toMatchObject({ machine_code: expect.stringMatching(/^A/) as string, ...more })
    await app.back()
  }
})

it('finds a machine by name, and opens its installation pictures', async () => {
  const app = await openApp('/managementItem_5/machineFollow/machine', { machines })
  await app.fill('pages.market.pleaseFillMachineKeyword', 'Mus')
  await app.press('Enter')
  await app.miss('Station')
  await app.tap('Museum')
  await app.at('managementItem_5/machineFollow/follow')
  expect(app.query()).toMatchObject({ machine_code: 'A2', machine_id: '2', machine_type: '5', machine_dev: '203' })
})
