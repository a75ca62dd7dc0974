import { machineFamilies } from '@/domain/machineFamilies'
import { payTypeKey } from '@/domain/payTypes'
import { t } from '@/language'

/** How an order was paid. The server's `name` is used if the code alone doesn't tell. */
export function payTypes(family: unknown, code: unknown, name?: string): string {
  const key = payTypeKey(family, code)
  // Without a family, the code may be one of a weighing cabinet, where it means something else.
  const isClear = key && (Number(family) || !payTypeKey(machineFamilies.weightType, code))
  return (!isClear && name) || t(key ?? 'payTypes.balancePay')
}
