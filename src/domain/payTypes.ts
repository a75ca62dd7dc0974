import { machineFamilies } from './machineFamilies'

// Payment methods by their codes in orders. Two families have codes of their own.
const ofWeighingCabinets = { 1: 'wechatConfidentialPay', 2: 'wechatPay', 4: 'alipay' } as const
const ofChildrensCars = { 20: 'wechatPay1', 21: 'alipay' } as const
const ofOthers = {
  2: 'unionPay',
  3: 'cashPay',
  4: 'alipayFaceBrushingPay',
  5: 'wechatFaceBrushingPay',
  6: 'RMPay',
  7: 'octopusPay',
  8: 'taiwanYouYouCardPay',
  9: 'studentCardPay',
  10: 'scanCodeBoxPay',
  11: 'puertoRicoPay',
  12: 'scanCodePay',
  15: 'freePay',
} as const

type In<Table> = Table[keyof Table]
type PayType = In<typeof ofWeighingCabinets> | In<typeof ofChildrensCars> | In<typeof ofOthers>

/** The text key of a payment method. Undefined if the family has no such code. */
export function payTypeKey(family: unknown, code: unknown): `payTypes.${PayType}` | undefined {
  const table: Partial<Record<number, PayType>> =
    Number(family) === machineFamilies.weightType
      ? ofWeighingCabinets
      : Number(family) === machineFamilies.shareCarType
        ? ofChildrensCars
        : ofOthers
  const name = table[Number(code)]
  return name && `payTypes.${name}`
}

// The states of a children's-car order, by their codes: of the rental, and of its payment.
const rentals = {
  1: 'pages.order.authorization',
  2: 'pages.order.rent',
  3: 'pages.order.rentCompleted',
  4: 'pages.order.canceled',
} as const
const payments = { 10: 'pages.personal.noPay', 20: 'pages.personal.paid', 30: 'pages.refund.refundSuccess' } as const
type CarOrderState = In<typeof rentals> | In<typeof payments>

/** The text key for the state of a children's-car order: of the rental if `kind` is 1, else of the payment. */
export function carOrderType(
  kind: number | undefined = 1,
  orderState?: number | string,
  payState?: number | string,
): CarOrderState | undefined {
  const [states, state]: [Partial<Record<string, CarOrderState>>, typeof orderState] =
    kind === 1 ? [rentals, orderState] : [payments, payState]
  return states[String(state)]
}
