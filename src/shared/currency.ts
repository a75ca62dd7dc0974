import { money2 } from '@/domain/money'
import { t } from '@/language'
import { stored } from '@/platform/storage'

/** The currency that the user chose in the profile: its Chinese name and the sign that stands behind amounts. */
export const currency = stored<{ name: string; value: string }>('currency')

/** An amount as users read it, with the sign of the chosen currency. */
export const price = (amount: unknown): string => money2(amount) + (currency.read()?.value ?? t('common.moneyUnit'))
