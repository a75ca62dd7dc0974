/*
 * Lays each case over prices where only the retail price is set, at 10.00, and expects either no
 * error or the first one with its field.
 */
import { expect, it } from 'vitest'
import { priceFault } from './priceFault'

// By default, the retail price is 10.00.
it.each([
  [{}, undefined],
  [{ retail: '' }, 'retailPriceTip1'],
  [{ retail: '0.00' }, 'retailPriceTip2'],
  [{ retail: '0.01' }, 'retailPriceTip2'],
  [{ retail: '0.02' }, undefined],
  [{ discount: '10.00' }, 'discountPriceTip1'],
  [{ discount: '11.00' }, 'discountPriceTip1'],
  [{ discount: '-1.00' }, 'discountPriceTip2'],
  [{ discount: '8.00', member: '8.00' }, 'membershipPriceTip1'],
  [{ discount: '8.00', member: '9.00' }, 'membershipPriceTip1'],
  [{ discount: '0.00', member: '8.00' }, undefined],
  [{ discount: '8.00', member: '0.00' }, undefined],
  [{ member: '10.00' }, 'membershipPriceTip2'],
  [{ member: '-1.00' }, 'membershipPriceTip3'],
])('the first error of prices with %o is %s', (given, fault) => {
  const found = priceFault({ cost: '', retail: '10.00', discount: '', member: '', ...given })
  // The key itself starts with the field's name: "membershipPriceTip1" gives "member", which is
  // also the form's field.
  const at = /^(retail|discount|member)/.exec(fault ?? '')?.[0]
  // Without a fault, both sides are undefined.
  expect(found).toEqual(fault && { at, text: `pages.goods.${fault}` })
})
