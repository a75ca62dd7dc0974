import type { Amount } from '@/api/records'
import { machineFamilies } from '@/domain/machineFamilies'
import type { Order } from '@/shared/orders/readOrder'

export type Decision = 'refuse' | 'refund' | 'refundTyped' | 'cancel' | 'settle'

const isRide = ({ family }: Pick<Order, 'family'>) => family === machineFamilies.shareCarType
export const isRefundRequested = (state: unknown): boolean => [21, 22].includes(Number(state))
export const isRefunded = (state: unknown): boolean => Number(state) === 30

/** The possible decisions. `state`: 10 and 11 unpaid, 20 paid, 23 refund refused, 24 allowed. `ask` 2: a ride in progress. */
export function decisionsOn(order: Pick<Order, 'state' | 'family' | 'ride'>): readonly Decision[] {
  if (isRefundRequested(order.state)) return ['refuse', 'refund', 'refundTyped']
  if ([20, 23, 24].includes(order.state)) return ['refundTyped']
  return [10, 11].includes(order.state) && isRide(order) && Number(order.ride?.ask) === 2 ? ['cancel', 'settle'] : []
}

/** The requested, allowed or given refund. For a ride, the full amount is requested. */
export const refundOf = (order: Order): number =>
  Number(isRide(order) && (isRefundRequested(order.state) || !Number(order.refund)) ? order.paid : order.refund) || 0
/** The allowed or given refund. In states 21 to 23, an order has only the requested one. */
export const grantedRefund = ({ state, refund }: Pick<Order, 'state' | 'refund'>): Amount =>
  [21, 22, 23].includes(state) ? 0 : refund

export function refundFault(typed: string, paid: unknown) {
  const amount = Number(typed)
  if (!typed) return 'pages.refund.refundMoneyTip'
  if (amount <= 0) return 'pages.refund.refundMoneyTip2'
  return amount > (Number(paid) || 0) ? 'pages.refund.refundMoneyTip1' : undefined
}
