import { describe, expect, it } from 'vitest'
import { carOrderType, payTypeKey } from './payTypes'

describe('the payment method for', () => {
  it.each([
    ['a weighing cabinet', 6, 1, 'wechatConfidentialPay'],
    ['a weighing cabinet with code 3, which means cash for other families', 6, 3, 'balancePay'],
    ["a children's car", 9, 21, 'alipay'],
    ["a children's car with code 3, which means cash for other families", 9, 3, 'balancePay'],
    ['any other family', 1, 3, 'cashPay'],
    ['an unknown family', undefined, 15, 'freePay'],
    ['an unknown code', 1, 13, 'balancePay'],
    ['a code that arrives as a text', 6, '2', 'balancePay'],
  ])('%s', (_, family, code, name) => expect(payTypeKey(family, code)).toBe(`payTypes.${name}`))
})

it.each([
  [undefined, 3, 30, 'pages.order.rentCompleted'],
  [1, '2', 30, 'pages.order.rent'],
  [2, 3, 30, 'pages.refund.refundSuccess'],
  [1, 7, 30, undefined],
])(
  "with `kind` %s, a children's-car order with rental state %s and payment state %s shows %s",
  (kind, rental, payment, key) => expect(carOrderType(kind, rental, payment)).toBe(key),
)
