/*
 * Checks the conversions of an offer without a page, then once through the rows of the form. The
 * tables cover the round trip between stored and spoken rates, what a new threshold or discount
 * does to the amounts, how an unsupported stored offer is read, and what is sent. The component
 * test drives `OfferRows` by taps and typing.
 */
import { describe, expect, it } from 'vitest'
import { showPart } from '@kit'
import {
  blankOffer,
  discounts,
  discountsFor,
  readOffer,
  spokenRate,
  storedOffer,
  storedRate,
  thresholds,
  notOffered,
  withDiscount,
  withThreshold,
  type Offer,
} from './offer'
import OfferRows from './OfferRows.vue'

const { none, nthPiece, pieces, money } = thresholds
const { rate, moneyOff, piecesFree, nthHalfPrice } = discounts

describe('a rate', () => {
  it.each([
    ['15', '8.5'],
    ['12.5', '8.75'],
    ['33.33', '6.667'],
    ['100', '0'],
    ['0', '10'],
    ['', ''],
  ])('of "%s" %% off is stored as "%s", and read back', (percent, stored) => {
    // In percent, 15 becomes (100 - 15) × 0.1 = 8.5 and back again. An empty text has to stay
    // empty, since a computed 10 would be a valid rate.
    expect([storedRate(percent, false), spokenRate(stored, false)]).toEqual([stored, percent])
    expect([storedRate(stored, true), spokenRate(stored, true)]).toEqual([stored, stored])
  })
})

describe('a new threshold', () => {
  it.each([
    ['keeps a discount that it offers', { threshold: pieces, discount: moneyOff }, money, moneyOff, '2'],
    [
      "selects its first discount if it doesn't offer the old one",
      { threshold: pieces, discount: piecesFree },
      none,
      rate,
      '',
    ],
    ['for the n-th piece has only one discount', { threshold: none, discount: rate }, nthPiece, nthHalfPrice, ''],
  ] as const)('%s, and clears the minimum', (_, before, threshold, discount, value) => {
    // `least` starts filled so that its clearing shows. `value` survives only together with its
    // discount.
    const offer = withThreshold({ ...before, least: '9', value: '2' }, threshold)
    expect(offer).toEqual({ threshold, least: '', discount, value })
    expect(discountsFor(threshold)).toContain(discount)
  })
})

it('has the threshold and the discount that the user taps, and their amounts', async () => {
  // The handler writes the emitted offer back, as a parent's `v-model` would. Otherwise the later
  // steps would still see the blank offer.
  const part = await showPart(OfferRows, {
    inTenths: false,
    faults: {},
    modelValue: blankOffer as Offer,
    'onUpdate:modelValue': (now: Offer) => void (part.props.modelValue = now),
  })
  // The same 15 is typed for each discount. Only the rate is converted, to 8.5, because `inTenths`
  // is false.
  for (const [taps, threshold, discount, value] of [
    [['满 件', '送 件'], pieces, piecesFree, 15],
    [['满 元', '减 元'], money, moneyOff, 15],
    [['pages.market.halfPrice', '第 件半价'], nthPiece, nthHalfPrice, 15],
    [['pages.market.unThreshold', '打 折'], none, rate, 8.5],
  ] as const) {
    for (const text of taps) await part.tap(text)
    expect(taps.map(part.isMarked)).toEqual([true, true])
    await part.fill('pages.market.discountWay', '15')
    await part.press('Enter')
    expect(part.props.modelValue).toMatchObject({ threshold, discount })
    expect(Number(part.props.modelValue.value)).toBe(value)
  }
})

it('clears the amount when another discount is chosen', () =>
  expect(withDiscount({ ...blankOffer, value: '8.5' }, moneyOff)).toEqual({
    ...blankOffer,
    discount: moneyOff,
    value: '',
  }))

// Threshold 9 is unknown, so both choices are dropped. Threshold 2 stays, but it doesn't offer
// discount 1, so just the discount goes.
it.each([
  ['an unknown threshold', { active_door_type: 9, active_type: 1 }, notOffered],
  ['a combination that no machine knows', { active_door_type: 2, active_type: 1 }, nthPiece],
])('requires a new choice for %s', (_, stored, threshold) =>
  expect(readOffer({ ...stored, active_door: 3, active_discount: 2 })).toEqual({
    threshold,
    least: '',
    discount: notOffered,
    value: '',
  }),
)

// Both offers hold a `least` of 12.5. For `none` it is ignored, and 0 is sent.
it('sends a minimum only for a threshold that has one', () =>
  expect([none, money].map(threshold => storedOffer({ ...blankOffer, threshold, least: '12.5' }).active_door)).toEqual([
    0, 12.5,
  ]))
