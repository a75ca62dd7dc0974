import type { ServicedMachine } from '@/api/account'
import type { Id } from '@/api/records'
import { localDay } from '@/domain/dates'
import { minus, times } from '@/domain/money'

/** What the service of one machine costs for a year, whatever the server says. */
export const yearlyFee = 30

/** The years that can be bought at once, and what they cost for one machine. */
export interface Plan {
  id: Id
  year: number
  total: number
  /** What is paid in the place of `total`; 0: there is no discount. */
  discount: number
  /** The discount's rate as it is told; 0: there is none. */
  rate: number
}
export const plansOf = (offered: readonly { id: Id; year: number }[]): Plan[] =>
  offered
    .filter(({ year }) => Number(year) > 0)
    .map(({ id, year }) => ({ id, year: Number(year), total: times(yearlyFee, year), discount: 0, rate: 0 }))

/** What is paid for one machine. */
export const payOf = ({ discount, total }: Plan): number => (discount > 0 ? discount : total)

/** What so many machines cost, as the order tells the server. */
export function amountsOf(plan: Plan, machines: number) {
  const [money, pay_money] = [times(plan.total, machines), times(payOf(plan), machines)]
  return { money, pay_money, discount: minus(money, pay_money) }
}

/** The moment at which a service ends; a time is not always told. */
function endOf({ machine_vali_time }: ServicedMachine): number {
  const [day = '', time = ''] = String(machine_vali_time ?? '').split(/[ T]/)
  const [hours = 0, minutes = 0, seconds = 0] = time.split(':').map(part => parseInt(part) || 0)
  return localDay(day)?.setHours(hours, minutes, seconds) ?? Infinity
}
/** The machines whose service ends first come first; those without an end last. */
export function byEnd(machines: readonly ServicedMachine[]): ServicedMachine[] {
  const ends = new Map(machines.map(one => [one, endOf(one)]))
  return [...machines].sort((one, other) => ends.get(one)! - ends.get(other)! || 0)
}
