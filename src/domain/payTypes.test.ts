import { describe, expect, it } from 'vitest'
import { carOrderType, payTypeKey } from './payTypes'

describe('the payment method for', () => {
  it.each([
    ['a weighing cabinet', 6, 1, 'wechatConfidentialPay'],
    ["a children's car", 9, 21, 'alipay'],
    ['a weighing cabinet', 6, 4, 'alipay'],
    ["a children's car", 9, 20, 'wechatPay1'],
    ['any other family', 1, 3, 'cashPay'],
    ['any other family', 1, 2, 'unionPay'],
    ['any other family', 5, 4, 'alipayFaceBrushingPay'],
    ['any other family', 8, 12, 'scanCodePay'],
    ['an unknown family', undefined, 15, 'freePay'],
    ['a family and a code that arrive as texts', '6', '2', 'wechatPay'],
  ])('%s', (_, family, code, name) => expect(payTypeKey(family, code)).toBe(`payTypes.${name}`))

  it.each([
    ['a weighing cabinet with code 3, which means cash for other families', 6, 3],
    ["a children's car with code 3, which means cash for other families", 9, 3],
    ['an unknown code', 1, 13],
    ['a missing code', 1, null],
  ])('%s is unknown', (_, family, code) => expect(payTypeKey(family, code)).toBeUndefined())
})

it.each([
  [undefined, 3, 30, 'pages.order.rentCompleted'],
  [1, '2', 30, 'pages.order.rent'],
  [2, 3, 30, 'pages.refund.refundSuccess'],
  [1, 1, 20, 'pages.order.authorization'],
  [1, 4, 20, 'pages.order.canceled'],
  [2, 3, 10, 'pages.personal.noPay'],
  [2, 3, 20, 'pages.personal.paid'],
  [1, 7, 30, undefined],
])(
  "with `kind` %s, a children's-car order with rental state %s and payment state %s shows %s",
  (kind, rental, payment, key) => expect(carOrderType(kind, rental, payment)).toBe(key),
)
