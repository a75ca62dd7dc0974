import { money2 } from '@/domain/money'
import { locale, t } from '@/language'

const sign = () => t('common.moneyUnit2')
/** The service is paid in one currency, whichever the user has chosen for his own money. */
export const fee = (amount: unknown): string => sign() + money2(amount)

export const years = (count: number): string =>
  new Intl.NumberFormat(locale.value.replace(/_.*/, ''), { style: 'unit', unit: 'year', unitDisplay: 'long' }).format(
    count,
  )
