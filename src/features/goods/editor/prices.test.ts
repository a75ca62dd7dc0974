/*
 * Checks how typed prices are settled, how a discount price and its rate are worked out from each
 * other, and which fault of a set of prices is reported first. The cases are plain text in and
 * out, as the form's fields hold them.
 */
import { expect, it } from 'vitest'
import { discountAt, discountRate, priceFault, settledPrice } from './prices'

// A comma works as a decimal sign. 0.125 is exact in binary, so its tie goes up to 0.13.
it.each([
  ['5', '5.00'],
  ['0,5', '0.50'],
  ['0', '0.00'],
  ['0.125', '0.13'],
  ['1.005', '1.00'], // held as slightly less
  ['0.019', '0.02'],
  ['', '7.00'],
  ['abc', 'abc'],
])('a price left with "%s" is %s', (typed, price) => expect(settledPrice(typed, '7.00')).toBe(price))

// 1.00 of 3.00 is 33.333… %, cut to 33.33. Dividing by a retail price of 0 or "abc" gives no
// finite number, so the rate falls back to 0.00.
it.each([
  { retail: '', discount: '', rate: '100' },
  { retail: '10.00', discount: '', rate: '0.00' },
  { retail: '10.00', discount: '8.00', rate: '80.00' },
  { retail: '3.00', discount: '1.00', rate: '33.33' },
  { retail: '0.00', discount: '1.00', rate: '0.00' },
  { retail: 'abc', discount: '1.00', rate: '0.00' },
])('$discount of $retail are $rate %', ({ rate, ...prices }) => expect(discountRate(prices)).toBe(rate))

it.each([
  ['75', '12.00', '9.00'],
  ['33.33', '3.00', '1.00'],
  ['', '12.00', '12.00'],
  ['75', '', '0.00'],
  ['abc', '12.00', '5.00'], // nothing to work with: the price stays
  ['75', 'abc', '5.00'],
])('a rate of "%s" on %s makes the discount price %s', (rate, retail, price) =>
  expect(discountAt(rate, { retail, discount: '5.00' })).toBe(price),
)

// The order matters where several faults apply: with cost "abc" and no retail price, the cost is
// reported.
it.each([
  [{}, undefined],
  [{ cost: 'abc', retail: '' }, 'costPrice isNotNumber'],
  [{ retail: 'abc' }, 'retailPrice isNotNumber'],
  [{ retail: '' }, 'retailPriceTip1'],
  [{ retail: '0.00' }, 'retailPriceTip2'],
  [{ retail: '0.01' }, 'retailPriceTip2'],
  [{ retail: '0.02' }, undefined],
  [{ discount: 'abc' }, 'discountPrice isNotNumber'],
  [{ discount: '10.00' }, 'discountPriceTip1'],
  [{ discount: '-1.00' }, 'discountPriceTip2'],
  [{ member: 'abc' }, 'membershipPrice isNotNumber'],
  [{ discount: '8.00', member: '8.00' }, 'membershipPriceTip1'],
  [{ discount: '0.00', member: '8.00' }, undefined],
  [{ discount: '8.00', member: '0.00' }, undefined],
  [{ member: '10.00' }, 'membershipPriceTip2'],
  [{ member: '-1.00' }, 'membershipPriceTip3'],
])('of prices with %o is said: %s', (given, fault) => {
  const found = priceFault({ cost: '', retail: '10.00', discount: '', member: '', ...given })
  // Joins the texts without their prefix; without a fault this is undefined, not "".
  expect(found?.texts.map(key => key.replace('pages.goods.', '')).join(' ')).toBe(fault)
})
