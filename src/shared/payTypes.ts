import { machineFamilies } from '@/domain/machineFamilies'
import { payTypeKey } from '@/domain/payTypes'
import { t } from '@/language'

const { weightType, shareCarType } = machineFamilies

/** How an order was paid. Code 1 is named by the order itself, where the family leaves it free. */
export const payTypes = (family: unknown, code: unknown, name?: string): string =>
  (code === 1 && family !== weightType && family !== shareCarType && name) || t(payTypeKey(family, code))
