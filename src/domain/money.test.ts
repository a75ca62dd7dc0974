/*
 * Checks how amounts are formatted and calculated as exact decimals, whether they arrive as
 * numbers, texts or nothing.
 */
import { expect, it } from 'vitest'
import { minus, money2, plus, smallPrice, times, calculateIfKnown } from './money'

// A minus disappears if rounding leaves zero, as for "-0.001", and a text that isn't a plain
// number stays as it is.
it.each([
  ['12.5', '12.50'],
  [4, '4.00'],
  [1.005, '1.01'],
  [-0.5, '-0.50'],
  ['', '0.00'],
  [undefined, '0.00'],
  [null, '0.00'],
  [' ', '0.00'],
  ['-0.001', '0.00'],
  ['1,234.50', '1,234.50'],
])('formats %o as %s', (amount, text) => expect(money2(amount)).toBe(text))

it.each([
  ['0.125', '0.125'],
  [0.5, '0.50'],
  [3, '3.00'],
  [undefined, '0.00'],
])('shows the price of a minute, %o, as %s', (amount, text) => expect(smallPrice(amount)).toBe(text))

it('calculates decimals exactly, and counts missing amounts as 0', () => {
  expect(minus('120.3', 100.1)).toBe(20.2)
  expect(plus(0.1, '0.2', undefined, '')).toBe(0.3)
  expect(times(1.1, '3')).toBe(3.3)
})

// Zero is a known amount, so 0 - 0 gives 0. An empty text isn't, although `plus` alone counts it
// as 0.
it.each([
  [plus, ['5.00', 11.4], 16.4],
  [minus, [0, 0], 0],
  [minus, [10, undefined], undefined],
  [plus, ['5.00', ''], undefined],
  [times, ['1,234.50', 2], undefined],
  [plus, [], undefined],
] as const)('calculateIfKnown applies %o to %o: %s', (work, amounts, result) =>
  expect(calculateIfKnown(work as typeof plus, ...amounts)).toBe(result),
)
