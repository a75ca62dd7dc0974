import { money2 } from '@/domain/money'
import { locale, t } from '@/language'

const sign = () => t('common.moneyUnit2')
/** The service is always paid in yuan, whatever currency the user has chosen. */
export const fee = (amount: unknown): string => sign() + money2(amount)

export function years(count: number): string {
  if (!Number(count)) return ''
  const language = locale.value.replace(/_.*/, '')
  return new Intl.NumberFormat(language, { style: 'unit', unit: 'year', unitDisplay: 'long' }).format(count)
}
