import { money2, whole } from '@/domain/money'
import { t } from '@/language'
import { stored } from '@/platform/storage'

/** The currency that the user chose in the profile: its Chinese name and its sign. */
export const currency = stored<{ name: string; value: string }>('currency')

/** The sign of the chosen currency alone, for what stands before a field. */
export const currencySign = (): string => currency.read()?.value ?? t('common.moneyUnit')
/** An amount as users read it, behind the sign of the chosen currency. */
export const price = (amount: unknown): string => currencySign() + money2(amount)
export const wholePrice = (amount: unknown): string => currencySign() + whole(amount)

/** A price of goods, without a sign; one that is 0 was never set. */
export const goodsPrice = (amount: unknown): string => (Number(amount) ? money2(amount) : t('pages.machine.unset'))
