import { payTypeKey } from '@/domain/payTypes'
import { t } from '@/language'

/** How an order was paid. The server's `name` is used for codes that the app doesn't know. */
export function payTypes(family: unknown, code: unknown, name?: string): string {
  const key = payTypeKey(family, code)
  return key ? t(key) : name || t('payTypes.balancePay')
}
