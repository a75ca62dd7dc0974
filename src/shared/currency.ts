import { money2 } from '@/domain/money'
import { t } from '@/language'
import { stored } from '@/platform/storage'

/** The currency that the user chose in the profile: its Chinese name and its sign. */
export const currency = stored<{ name: string; value: string }>('currency')

/** An amount as users read it, behind the sign of the chosen currency. */
export const price = (amount: unknown): string => (currency.read()?.value ?? t('common.moneyUnit')) + money2(amount)

/** A price of goods, without a sign; one that is 0 was never set. */
export const goodsPrice = (amount: unknown): string => (Number(amount) ? money2(amount) : t('pages.machine.unset'))
