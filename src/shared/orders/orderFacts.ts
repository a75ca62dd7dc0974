import type { CarOrderRecord } from '@/api/orders'
import type { Amount } from '@/api/records'
import { plus, smallPrice, calculateIfKnown } from '@/domain/money'
import { asIs, t } from '@/language'
import { knownPrice, price } from '@/shared/currency'
import { discountRate } from '@/shared/discountRate'
import { facts } from '@/shared/facts/facts'
import type { Order } from './readOrder'

/** The discounts and the tax of an order. `amount` formats money. */
export const discountFacts = (order: Order, amount: (value: unknown) => string) =>
  facts(
    ['pages.personal.discountMoney', amount(order.discount)],
    ['pages.order.participateInActivities', order.promotion.title || t('common.none')],
    ['pages.order.vipDiscount', Number(order.memberRate) ? discountRate(order.memberRate) : t('common.none')],
    ['pages.market.coupon', order.coupon || t('common.none')],
    ['pages.order.consumptionTax', Number(order.tax) ? amount(order.tax) : t('common.none')],
  )

/** The price of a ride's first period, and of the time after it. */
export const firstPeriod = ({ before_time, before_money }: CarOrderRecord): string =>
  t('own.ride.first', [Math.trunc(Number(before_time)) || 0, smallPrice(before_money)])
export const otherTime = ({ after_money }: CarOrderRecord): string => t('own.ride.later', [smallPrice(after_money)])

export function rentalFacts(ride: CarOrderRecord, returnedAt: string) {
  const known = (value: Amount) => (!value || Number(value) < 0 ? '0' : value)
  return facts(
    ['pages.order.rentTime', known(ride.confirm_time)],
    ['pages.order.returnTime', known(returnedAt)],
    ['pages.order.rentLength', t('own.counted.minutes', [known(ride.use_time)])],
    [asIs(firstPeriod(ride)), price(ride.money1)],
    [asIs(otherTime(ride)), price(ride.money2)],
  )
}

/** The price of a ride before discounts. A short ride has no `money2`. */
export const totalFee = ({ money1, money2 }: CarOrderRecord): string =>
  knownPrice(calculateIfKnown(plus, money1, money2 || 0))

const less = (amount: Amount) => (Number(amount) ? '-' : '') + price(amount)

export const rideFacts = (ride: CarOrderRecord) => [
  ...rentalFacts(ride, ride.orders_submit_time),
  ...facts(
    ['pages.personal.totalFee', totalFee(ride)],
    ['pages.order.discount', less(ride.discount_money)],
    ['pages.order.couponDiscount', price(ride.coupon_discount)],
    ['pages.order.activityDiscount', less(ride.activityDiscount)],
    ['pages.order.VIPDiscount1', price(ride.VIPDiscount)],
    ['pages.order.allDiscount', less(ride.allDiscount)],
    ['pages.order.realPay', price(ride.orders_pay_money)],
  ),
]

const shipments = ['notShipped', 'shipmentSuccess', 'shipmentError', 'shipmenting'] as const
/** The shipment state of an order, by its `result` from 1 to 4. */
export const shipmentText = (result: number): string => {
  const name = shipments[result - 1]
  return name ? t(`pages.order.${name}`) : ''
}

export const machineFacts = ({ machine }: Pick<Order, 'machine'>) =>
  facts(
    ['components.select.deviceID', machine.code],
    ['pages.machine.machineName', machine.title],
    ['pages.market.machineAddress', machine.address],
    ['pages.market.placeName', machine.place],
    ['pages.machine.groupName', machine.group],
  )

export const saleFacts = (order: Order, { refundedAt }: { refundedAt?: string } = {}) => [
  ...facts(
    ['common.orderNum', order.number],
    ['common.createdTime', order.createdAt],
    refundedAt !== undefined && ['pages.order.refundTime', refundedAt],
    ['pages.order.payTime', order.paidAt],
    ['pages.order.payWay', order.payWay],
  ),
  ...machineFacts(order),
  ...facts(
    !order.ride && ['pages.order.orderStatus', shipmentText(order.result)],
    ['pages.order.userName', order.buyer.name],
    ['pages.order.userPhone', order.buyer.phone],
  ),
]
