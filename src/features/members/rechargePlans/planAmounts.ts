import type { RechargePlan } from '@/api/members'
import type { Amount } from '@/api/records'
import { plus } from '@/domain/money'
import { typedNumber } from '@/domain/numbers'

/** A member pays `paid`. His balance grows by `credited`, which is `paid` plus a bonus. */
export interface PlanAmounts {
  paid: Amount
  credited: Amount
}

/** Parses a stored amount. An invalid one, such as "1,000", stays as it is for the user to correct. */
const known = (stored: Amount | null | undefined): Amount => typedNumber(stored ?? '') ?? stored ?? ''
/** The server may leave `recharge_free` empty if there is no bonus. */
export function amountsOf({ recharge_money, recharge_free }: Partial<RechargePlan>): PlanAmounts {
  const [paid, free] = [
    known(recharge_money),
    recharge_free === null || recharge_free === '' ? 0 : known(recharge_free),
  ]
  return { paid, credited: typeof paid === 'number' && typeof free === 'number' ? plus(paid, free) : '' }
}
