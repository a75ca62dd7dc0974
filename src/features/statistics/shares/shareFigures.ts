import type { ShareOrderRow, ShareSales, ShareTotal } from '@/api/statistics'
import type { Figure } from '@/shared/figures/figures'

export const headline: Figure<ShareTotal> = {
  title: 'pages.statistics.revenueAmount',
  of: 'revenue_money',
  form: 'money',
}

/** Communities lack the figures on successful orders. All time has no growth, since no period precedes it. */
export const figuresOf = ({
  isPlace,
  isAllTime,
}: {
  isPlace: boolean
  isAllTime: boolean
}): readonly Figure<ShareTotal>[] => [
  { title: 'pages.statistics.totalOrderNum', of: 'total_count', form: 'number' },
  { title: 'pages.statistics.payOrderNum', of: 'pay_count', form: 'number' },
  { title: 'own.refundCoinStatistics.conversionRate', of: 'order_conversion', form: 'percent' },
  {
    title: 'own.shareProfitSta.successOrderNum',
    of: 'success_order',
    form: 'number',
    colour: 'red',
    shown: isPlace,
  },
  { title: 'own.shareProfitSta.averageOrderMoney', of: 'success_average', form: 'money', shown: isPlace },
  { title: 'pages.order.payMoney', of: 'pay_money', form: 'money', colour: 'red' },
  { title: 'pages.statistics.refundAmount', of: 'refund_money', form: 'money', colour: 'green' },
  {
    title: 'own.refundCoinStatistics.growthRate',
    of: 'rose',
    form: 'percent',
    colour: ({ rose }) => (parseFloat(String(rose)) < 0 ? 'green' : 'red'),
    unknown: isAllTime,
  },
  { title: 'pages.personal.discountMoney', of: 'discount_money', form: 'money' },
  { title: 'own.shareProfitSta.balancePayMoney', of: 'balance_money', form: 'money', colour: 'red' },
  { title: 'pages.statistics.profit', of: 'profit_money', form: 'money', colour: 'green' },
  { title: 'pages.statistics.numberOfActiveUsers', of: 'user_count', form: 'number' },
]

/** The columns that both tables have. `profit_money` is the account's part. */
const money = <Row extends ShareSales | ShareOrderRow>(revenue: keyof Row & string): Figure<Row>[] => [
  { title: 'pages.order.revenue', of: revenue, form: 'amount', colour: 'red' },
  { title: 'own.shareProfitSta.totalProfit', of: 'total_profit_money', form: 'amount', colour: 'green' },
  { title: 'own.shareProfitSta.shareMoney', of: 'profit_money', form: 'amount', colour: 'green' },
]

export const shareColumns = ({ isPlace }: { isPlace: boolean }): Figure<ShareSales>[] => [
  { title: 'own.shareProfitSta.shareName', of: 'share_title', width: 140 },
  { title: 'pages.order.orderNum', of: 'pay_count', form: 'number' },
  { title: 'own.shareProfitSta.successOrderNum', of: 'success', form: 'number', shown: isPlace },
  ...money<ShareSales>('revenue'),
]

export const orderColumns: readonly Figure<ShareOrderRow>[] = [
  { title: 'pages.complaint.order', of: ({ orders_time, orders_out }) => `${orders_time}\n${orders_out}`, width: 168 },
  ...money<ShareOrderRow>('revenue_money'),
]
