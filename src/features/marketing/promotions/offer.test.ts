import { describe, expect, it } from 'vitest'
import {
  blankOffer,
  discounts,
  discountsFor,
  readOffer,
  spokenRate,
  storedOffer,
  storedRate,
  thresholds,
  unknown,
  withDiscount,
  withThreshold,
} from './offer'

const { none, nthPiece, pieces, money } = thresholds
const { rate, moneyOff, piecesFree, nthHalfPrice } = discounts

describe('a rate is typed as the language says it', () => {
  it.each([
    ['15', '8.5'],
    ['12.5', '8.75'],
    ['33.33', '6.667'],
    ['100', '0'],
    ['0', '10'],
    ['', ''],
  ])('%s %% off is stored as %s, and comes back', (percent, stored) => {
    expect([storedRate(percent, false), spokenRate(stored, false)]).toEqual([stored, percent])
    expect([storedRate(stored, true), spokenRate(stored, true)]).toEqual([stored, stored])
  })
})

describe('another threshold', () => {
  it.each([
    ['keeps a discount that it offers', { threshold: pieces, discount: moneyOff }, money, moneyOff, '2'],
    ['puts its first in the place of another', { threshold: pieces, discount: piecesFree }, none, rate, ''],
    ['offers the n-th piece alone', { threshold: none, discount: rate }, nthPiece, nthHalfPrice, ''],
  ] as const)('%s, and asks for its own amount', (_, before, threshold, discount, value) => {
    const offer = withThreshold({ ...before, least: '9', value: '2' }, threshold)
    expect(offer).toEqual({ threshold, least: '', discount, value })
    expect(discountsFor(threshold)).toContain(discount)
  })
})

it('another discount asks for its own amount', () =>
  expect(withDiscount({ ...blankOffer, value: '8.5' }, moneyOff)).toEqual({
    ...blankOffer,
    discount: moneyOff,
    value: '',
  }))

it.each([
  ['a threshold that nobody knows', { active_door_type: 9, active_type: 1 }, unknown],
  ['a pair that no machine knows', { active_door_type: 2, active_type: 1 }, nthPiece],
])('%s has to be chosen anew', (_, stored, threshold) =>
  expect(readOffer({ ...stored, active_door: 3, active_discount: 2 })).toEqual({
    threshold,
    least: '',
    discount: unknown,
    value: '',
  }),
)

it('only a threshold with an amount sends one', () =>
  expect([none, money].map(threshold => storedOffer({ ...blankOffer, threshold, least: '12.5' }).active_door)).toEqual([
    0, 12.5,
  ]))
