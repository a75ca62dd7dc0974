import { expect, it } from 'vitest'
import { amountOf, amountText, percentOfRetail, priceAt, amountOnBlur, shownRate } from './prices'

it.each([
  ['5', '5.00'],
  ['0,5', '0.50'],
  ['0', '0.00'],
  ['1.000', '1.00'],
  ['0.125', '0.13'],
  ['1.005', '1.00'], // as a float, slightly less than 1.005
  ['0.019', '0.02'],
  ['1,000', undefined],
  ['9.9.5', undefined],
  ['7..20', undefined],
  ['abc', undefined],
])('reads "%s" as %s when the user leaves the field', (typed, amount) =>
  expect(amountOnBlur(typed, '7.00')).toBe(amount),
)

it.each([
  [' 1,5 ', '1.50'],
  ['.5', '0.50'],
  ['21.999', undefined],
  ['1.000', undefined],
  ['1,000', undefined],
  ['1e3', undefined],
])('never rounds an amount that is paid at once: "%s" gives %s', (typed, amount) =>
  expect(amountOnBlur(typed, '7.00', { decimals: 'money' })).toBe(amount),
)

it.each([
  [{}, ''],
  [{ emptied: 'before' }, '7.00'],
  [{ emptied: 'zero' }, '0.00'],
  [{ emptied: 'zero', decimals: 1 }, '0.0'],
] as const)('with the options %j, a field of 7.00 that the user empties becomes "%s"', (rules, amount) =>
  expect(amountOnBlur(' ', '7.00', rules)).toBe(amount),
)

it.each([
  [12.5, 12.5, '12.50'],
  ['3.00', 3, '3.00'],
  ['1.925', 1.925, '1.925'], // two decimals would change it
  [0, '', ''],
  ['0.00', '', ''],
  ['', '', ''],
  [null, '', ''],
  [undefined, '', ''],
])('reads the stored amount %j as "%s", and shows "%s"', (stored, amount, text) => {
  expect(amountOf(stored)).toBe(amount)
  expect(amountOf(stored, 10)).toBe(amount || 10)
  expect(amountText(stored)).toBe(text)
})

it.each([
  { retail: '', discount: '', rate: '100' },
  { retail: '10.00', discount: '', rate: '100' },
  { retail: '10.00', discount: '0.00', rate: '100' },
  { retail: '10.00', discount: '8.00', rate: '80.00' },
  { retail: '3.00', discount: '1.00', rate: '33.33' },
  { retail: '0.00', discount: '1.00', rate: '100' },
])(
  'with the retail price "$retail" and the discount price "$discount", a customer pays $rate %',
  ({ rate, ...prices }) => expect(percentOfRetail(prices)).toBe(rate),
)

it.each([
  ['85', '10.00', '9.00', '85.00'],
  [0, '10.00', '9.00', '90.00'],
  [0, '10.00', '', '100'],
])(
  'shows the stored rate %s or, if that is 0, the rate calculated from the prices "%s" and "%s"',
  (rate, retail, discount, shown) => expect(shownRate(rate, retail, discount)).toBe(shown),
)

it.each([
  ['75', '12.00', '9.00'],
  ['33.33', '3.00', '1.00'],
  ['85', 1.5, '1.27'], // as a float, slightly less than 1.275
  ['75', '', '0.00'],
])('at %s percent, a price of "%s" becomes "%s"', (rate, price, remains) => expect(priceAt(rate, price)).toBe(remains))
