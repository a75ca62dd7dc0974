import { machineFamilies } from '@/domain/machineFamilies'
import type { Order } from '@/shared/orders/readOrder'

export type Decision = 'refuse' | 'refund' | 'refundTyped' | 'cancel' | 'settle'

const isRide = ({ family }: Pick<Order, 'family'>) => family === machineFamilies.shareCarType
/** Somebody waits for an answer. */
export const isAsked = (state: unknown): boolean => [21, 22].includes(Number(state))
export const isRefunded = (state: unknown): boolean => Number(state) === 30

/** What can be decided about an order, by its state. A ride that goes on has to end before it is paid. */
export function decisionsOn(order: Pick<Order, 'state' | 'family' | 'ride'>): readonly Decision[] {
  if (isAsked(order.state)) return ['refuse', 'refund', 'refundTyped']
  if ([20, 23, 24].includes(order.state)) return ['refundTyped']
  return [10, 11].includes(order.state) && isRide(order) && Number(order.ride?.ask) === 2 ? ['cancel', 'settle'] : []
}

/** What was asked back or given back. A ride is asked back as a whole. */
export const refundOf = (order: Order): number =>
  Number(isRide(order) && !(isRefunded(order.state) && Number(order.refund)) ? order.paid : order.refund) || 0

/** What speaks against giving back so much, as the key of its text. */
export function refundFault(typed: string, paid: unknown) {
  const amount = Number(typed)
  if (!typed) return 'pages.refund.refundMoneyTip'
  if (amount <= 0) return 'pages.refund.refundMoneyTip2'
  return amount > (Number(paid) || 0) ? 'pages.refund.refundMoneyTip1' : undefined
}
