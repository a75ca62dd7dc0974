/*
 * Checks the cutting of quotients to tenths, the default capacities and the joining of numbers to
 * ranges.
 */
import { expect, it } from 'vitest'
import { get_machine_template_capacity, inRuns, mathTime } from './numbers'

// 29.95 / 10 is 2.995, whose 9 in the hundredths lifts it to 3. 29.89 gives 2.989 and is cut to
// 2.9.
it.each([
  { amount: 30, unit: 10, units: 3 },
  { amount: 29.95, unit: 10, units: 3 },
  { amount: 29.8, unit: 10, units: 2.9 },
  { amount: 29.89, unit: 10, units: 2.9 },
  { amount: 1.19, unit: 1, units: 1.2 },
  { amount: 5, unit: 0, units: 0 },
  { amount: 25, unit: 10, whole: true, units: 2 },
])('an amount of $amount holds $units units of $unit', ({ amount, unit, whole, units }) =>
  expect(mathTime(amount, unit, whole)).toBe(units),
)

// The lookup doesn't convert types, so the text '10' gets the default of 5.
it.each([
  [10, 1],
  [15, 1],
  [18, 1],
  [16, 3],
  [1, 5],
  ['10', 5],
])('a lane in a new template for machine family %o has the capacity %i', (family, capacity) =>
  expect(get_machine_template_capacity(family)).toBe(capacity),
)

// The next number is padded to the length of the last one, so '10' follows '09', but '099' doesn't
// follow '100'.
it.each([
  { of: ['1', '2', '3', '4', '8', '9', '12'], reads: '1–4, 8, 9, 12' },
  { of: ['08', '09', '10', '100', '099'], reads: '08–10, 100, 099' },
  { of: ['A1', 'A2', 'A3', '', '3'], reads: 'A1, A2, A3, , 3' },
  { of: Array.from({ length: 600 }, (_, n) => String(n + 1)), reads: '1–600' },
  { of: [], reads: '' },
])('joins three or more successive numbers to a range: $reads', ({ of, reads }) => expect(inRuns(of)).toBe(reads))
