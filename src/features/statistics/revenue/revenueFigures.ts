import type { OrderRecord } from '@/api/orders'
import type { RevenueDay, RevenueTotal } from '@/api/statistics'
import { phrase } from '@/language'
import { payTypes } from '@/shared/payTypes'
import type { Figure } from '@/shared/figures/figures'

/** Goods paid but not delivered. */
const failed = ({ total_goods_number, success_goods_number }: RevenueTotal) =>
  Math.max(0, Math.trunc(Number(total_goods_number) - Number(success_goods_number)) || 0)

export const headline: Figure<RevenueTotal> = { title: 'pages.order.revenue', of: 'pay_money', form: 'money' }
export const figures: readonly Figure<RevenueTotal>[] = [
  { title: 'pages.statistics.payOrderNum', of: 'pay_orders', form: 'number' },
  { title: 'pages.statistics.offlineCashChange', of: 'offline_cash_change', form: 'money' },
  { title: 'pages.statistics.totalPayOrderNum', of: 'total_goods_number', form: 'number' },
  { title: 'pages.statistics.successNum', of: 'success_goods_number', form: 'number', colour: 'red' },
  { title: 'pages.statistics.failNum', of: failed, form: 'number', colour: 'green' },
  { title: 'pages.statistics.couponDeductionAmount', of: 'coupon_pay_money', form: 'money' },
  { title: 'pages.statistics.membershipPaymentAmount', of: 'member_pay_money', form: 'money' },
  { title: 'pages.statistics.onlineRefundAmount', of: 'online_refund_money', form: 'money', colour: 'green' },
  { title: 'pages.statistics.profit', of: 'profit', form: 'money', colour: 'red' },
  { title: 'pages.statistics.numberOfActiveUsers', of: 'active_users', form: 'number' },
  { title: 'pages.statistics.cashPayment', of: 'cash_pay_money', form: 'money' },
  { title: 'pages.statistics.swipe', of: 'bank_card_pay_money', form: 'money' },
]

export const dayColumns: readonly Figure<RevenueDay>[] = [
  { title: 'components.select.date', of: 'pay_date', width: 112 },
  { title: 'pages.statistics.revenueAmount', of: 'pay_money', form: 'amount', colour: 'red' },
  { title: 'pages.statistics.payOrderNum', of: 'pay_orders', form: 'number' },
  { title: 'pages.statistics.successfullySoldNum', of: 'success_goods_number', form: 'number' },
  { title: 'pages.statistics.membershipPaymentAmount', of: 'member_pay_money', form: 'amount' },
  { title: 'pages.statistics.consumptionPaymentAmount', of: 'expend_pay_money', form: 'amount' },
  { title: 'pages.statistics.couponDeductionAmount', of: 'coupon_pay_money', form: 'amount' },
  { title: 'pages.statistics.refundAmount', of: 'online_refund_money', form: 'amount' },
  { title: 'pages.statistics.profit', of: 'profit', form: 'amount', colour: 'green' },
  { title: 'pages.statistics.newMembers', of: 'increase_member', form: 'number' },
  { title: 'pages.statistics.numberOfMembersInvitedForPromotion', of: 'spread_member', form: 'number' },
]

export const orderColumns: readonly Figure<OrderRecord>[] = [
  {
    title: () => phrase('components.select.time', '/', 'common.orderNum'),
    of: ({ time, out }) => `${time}\n${out}`,
    width: 168,
  },
  { title: 'pages.order.orderTotalMoney', of: 'money', form: 'amount', colour: 'red' },
  { title: 'pages.order.payMoney', of: 'pay_money', form: 'amount', colour: 'green' },
  { title: 'pages.statistics.consumptionPaymentAmount', of: 'expend_money', form: 'amount', colour: 'green' },
  { title: 'pages.statistics.couponDeductionAmount', of: 'coupon_lessen', form: 'amount', colour: 'green' },
  { title: 'pages.statistics.refundAmount', of: 'refund_money', form: 'amount', colour: 'green' },
  { title: 'pages.statistics.profit', of: 'profit', form: 'amount', colour: 'green' },
  {
    title: 'pages.order.payWay',
    of: ({ pay_type, pay_method }) => payTypes('', pay_type, pay_method),
    colour: 'green',
  },
]
