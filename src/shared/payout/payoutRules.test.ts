import { expect, it } from 'vitest'
import { payoutAmount, payoutFee } from './payoutRules'

it.each([
  ['100', 100],
  [' 1,5 ', 1.5],
  ['0.99', 0.99],
  ['.5', 0.5],
  ['', undefined],
  ['.', undefined],
  ['1.2.3', undefined],
  ['1,000', undefined],
  ['10.005', undefined],
  ['1e3', undefined],
])('"%s" is the amount %s', (text, amount) => expect(payoutAmount(text)).toBe(amount))

it.each([
  [100, 6, 0.6, 99.4],
  [1, 6, 0.6, 0.99],
  [100, 0, 0, 99.99],
  [33.33, '6.00', 0.6, 33.13],
])('of %s at %s per mille %s%% stay away: %s arrive', (amount, rate, percent, received) =>
  expect(payoutFee(amount, rate)).toEqual({ percent, received }),
)
