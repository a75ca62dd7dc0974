import { money2, smallPrice, rounded } from '@/domain/money'
import { asIs, phrase, t } from '@/language'
import { setting } from './setting'

/** The currencies to choose from. */
export const currencies = [
  { name: '人民币', value: '￥' },
  { name: '美元', value: '$' },
  { name: '欧元', value: '€' },
  { name: '泰铢', value: '฿' },
  { name: '日元', value: '¥' },
  { name: '英镑', value: '£' },
  { name: '韩元', value: '₩' },
  { name: '新台币', value: 'NT$' },
  { name: '马来西亚令吉', value: 'RM' },
  { name: '印度卢比', value: 'Rs.' },
  { name: '波兰兹罗提', value: 'zł' },
  { name: '以色列新谢克尔', value: '₪' },
  { name: '列伊', value: 'RON' },
  { name: '阿塞拜疆货币', value: '₼' },
] as const

export const currency = setting<{ name: string; value: string }>('currency')

/** The sign before an amount: the chosen currency's or, by default, the language's, which may have none. */
export const currencySign = (): string => currency.value?.value ?? t('common.moneyUnit')
/** Formats an amount with the sign of the chosen currency. */
export const price = (amount: unknown): string => currencySign() + money2(amount)
export const knownPrice = (amount: unknown): string => (amount === undefined ? '–' : price(amount))
/** Formats an amount without rounding it. A balance that was rounded up would be more than can be paid out. */
export const exactPrice = (amount: unknown): string => currencySign() + smallPrice(amount)
export const wholePrice = (amount: unknown): string => currencySign() + rounded(amount)
/** Formats a typed amount. Without a chosen currency it gets the language's default one, as in "20 USD". */
export const typedMoney = (amount: string | number): string =>
  currency.value ? currencySign() + amount : phrase(asIs(amount), 'common.moneyUnit1')

/** Formats the price of goods without a sign. 0 means that it isn't set. */
export const goodsPrice = (amount: unknown): string => (Number(amount) ? money2(amount) : t('pages.machine.unset'))
