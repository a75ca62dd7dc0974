import type { RechargeSales, RechargeTotal } from '@/api/members'
import type { Figure } from '@/shared/figures/figures'

export const headline: Figure<RechargeTotal> = {
  title: 'pages.statistics.rechargeRevenueAmount',
  of: 'total_pay_money',
  form: 'money',
}
export const figures: readonly Figure<RechargeTotal>[] = [
  { title: 'pages.statistics.totalOrderNum', of: 'recharge_number', form: 'number' },
  { title: 'pages.statistics.payOrderNum', of: 'recharge_pay_number', form: 'number' },
  { title: 'pages.statistics.offlineCashChange', of: 'offline_cash_change', form: 'money' },
  { title: 'pages.statistics.totalPayOrderNum', of: 'total_goods_number', form: 'number', colour: 'red' },
  { title: 'pages.statistics.memberRechargeAmount', of: 'total_recharge_money', form: 'money' },
]

export const planColumns: readonly Figure<RechargeSales>[] = [
  { title: 'pages.statistics.planName', of: 'recharge_title', width: 140 },
  { title: 'pages.statistics.revenueAmount', of: 'recharge_money', form: 'amount' },
  { title: 'pages.statistics.rechargeAmount', of: 'recharge_free', form: 'amount', colour: 'red' },
  { title: 'pages.statistics.totalOrderNum', of: 'recharge_number', form: 'number', colour: 'green' },
  { title: 'pages.statistics.payOrderNum', of: 'recharge_pay_number', form: 'number' },
  { title: 'pages.statistics.accumulatedRevenueAmount', of: 'total_pay_money', form: 'amount' },
  { title: 'pages.statistics.accumulatedRechargeAmount', of: 'total_recharge_money', form: 'amount' },
]
