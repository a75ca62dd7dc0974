import { expect, it } from 'vitest'
import type { ServicedMachine } from '@/api/account'
import { amountsOf, byEnd, plansOf } from './plans'

it('charges a fixed yearly fee, and ignores plans without years', () => {
  const offered = [
    { id: 3, year: 1 },
    { id: 4, year: 2, price: 99, discount: 5 },
    { id: 5, year: '3' as unknown as number },
    { id: 6, year: 0 },
  ]
  expect(plansOf(offered).map(({ id, total, discount }) => [id, total, discount])).toEqual([
    [3, 30, 0],
    [4, 60, 0],
    [5, 90, 0],
  ])
})

it.each([
  [0, 3, { money: 180, pay_money: 180, discount: 0 }],
  [48.5, 3, { money: 180, pay_money: 145.5, discount: 34.5 }],
  [48.5, 0, { money: 0, pay_money: 0, discount: 0 }],
])("with the plan's `discount` %d, calculates the amounts for %d machines", (discount, machines, amounts) =>
  expect(amountsOf({ id: 1, year: 2, total: 60, discount, rate: 8 }, machines)).toEqual(amounts),
)

it('sorts machines by the end of their service, those without an end last', () => {
  const ends = ['2026-10-02', '', '2026-9-30 18:00:00', '2026-9-30 8:00:00', '0000-00-00', '2025-12-31', 5, null]
  const machines = ends.map(machine_vali_time => ({ machine_vali_time }) as unknown as ServicedMachine)
  expect(byEnd(machines).map(one => one.machine_vali_time)).toEqual([
    '2025-12-31',
    '2026-9-30 8:00:00',
    '2026-9-30 18:00:00',
    '2026-10-02',
    '',
    '0000-00-00',
    5,
    null,
  ])
})
