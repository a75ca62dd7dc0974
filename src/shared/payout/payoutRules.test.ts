import { expect, it } from 'vitest'
import { payoutFee } from './payoutRules'

it.each([
  [100, 6, 0.6, 99.4],
  [1, 6, 0.6, 0.99],
  [100, 0, 0, 99.99],
  [33.33, '6.00', 0.6, 33.13],
])('takes a fee of at least 0.01 off %s at a rate of %s per mille', (amount, rate, percent, received) =>
  expect(payoutFee(amount, rate)).toEqual({ percent, received }),
)
