import { machineFamilies } from '@/domain/machineFamilies'
import { payTypeKey } from '@/domain/payTypes'
import { t } from '@/language'

const { weightType, shareCarType } = machineFamilies

/** How an order was paid. If the code is 1, the order may have its own `name` for it, except in two families. */
export const payTypes = (family: unknown, code: unknown, name?: string): string =>
  (code === 1 && family !== weightType && family !== shareCarType && name) || t(payTypeKey(family, code))
