import type { ServicedMachine } from '@/api/account'
import type { Id } from '@/api/records'
import { localDay } from '@/domain/dates'
import { minus, times } from '@/domain/money'

/** The yearly service fee of a machine, in yuan. Prices that the server sends are ignored. */
export const yearlyFee = 30

/** A number of years that can be bought, and its price for one machine. */
export interface Plan {
  id: Id
  year: number
  total: number
  /** The discounted price, which replaces `total`; 0: none. */
  discount: number
  /** What is left to pay, in tenths: 8 is 20% off. 0: no discount. */
  rate: number
}
/** The server's plans, at our yearly fee and without their discounts. */
export const plansOf = (offered: readonly { id: Id; year: number }[]): Plan[] =>
  offered
    .filter(({ year }) => Number(year) > 0)
    .map(({ id, year }) => ({ id, year: Number(year), total: times(yearlyFee, year), discount: 0, rate: 0 }))

/** The price for one machine. */
export const priceOf = ({ discount, total }: Plan): number => (discount > 0 ? discount : total)

/** The amounts that an order sends: the full price, the price to pay, and their difference. */
export function amountsOf(plan: Plan, machines: number) {
  const [money, pay_money] = [times(plan.total, machines), times(priceOf(plan), machines)]
  return { money, pay_money, discount: minus(money, pay_money) }
}

/** When a machine's service ends. The time of day may be missing. */
function endOf({ machine_vali_time }: ServicedMachine): number {
  const [day = '', time = ''] = String(machine_vali_time ?? '').split(/[ T]/)
  const [hours = 0, minutes = 0, seconds = 0] = time.split(':').map(part => parseInt(part) || 0)
  return localDay(day)?.setHours(hours, minutes, seconds) ?? Infinity
}
export function byEnd(machines: readonly ServicedMachine[]): ServicedMachine[] {
  const ends = new Map(machines.map(one => [one, endOf(one)]))
  return [...machines].sort((one, other) => ends.get(one)! - ends.get(other)! || 0)
}
