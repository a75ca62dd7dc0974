import { expect, it } from 'vitest'
import { money2 } from './money'

it.each([
  ['12.5', '12.50'],
  [4, '4.00'],
  [1.005, '1.01'],
  [-0.5, '-0.50'],
  ['', '0.00'],
  [undefined, '0.00'],
  [null, '0.00'],
])('%o is %s', (amount, text) => expect(money2(amount)).toBe(text))
