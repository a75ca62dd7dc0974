import { one, post } from './operation'

/** The totals of a period. */
export interface RevenueTotal {
  pay_money: number | string
  pay_orders: number | string
  profit: number | string
}
export const getRevenueTotal = post(
  '/new_admin/order/total',
  'agent_id begin_time end_time machine_id= machine_group= machine_type=',
  one<RevenueTotal>(),
)
