import type { RechargePlan } from '@/api/members'
import type { Amount } from '@/api/records'
import { plus } from '@/domain/money'
import { typedNumber } from '@/domain/numbers'

/** What a member pays, and what he gets for it. */
export interface PlanAmounts {
  paid: Amount
  credited: Amount
}

/** 0 is an amount. What is no plain number, such as "1,000.00", stays as it came, to be typed anew. */
const known = (stored: Amount | null | undefined): Amount => typedNumber(stored ?? '') ?? stored ?? ''
/** Without what is paid nobody knows what is credited. The server may leave it empty where nothing is given on top. */
export function amountsOf({ recharge_money, recharge_free }: Partial<RechargePlan>): PlanAmounts {
  const [paid, free] = [
    known(recharge_money),
    recharge_free === null || recharge_free === '' ? 0 : known(recharge_free),
  ]
  return { paid, credited: typeof paid === 'number' && typeof free === 'number' ? plus(paid, free) : '' }
}
