import type { Amount } from '@/api/records'
import { percentOff } from '@/domain/orders'
import { asIs, locale, phrase } from '@/language'

/** Formats a discount rate: 8.5 is "8.5折" in Chinese, and "15%" in other languages. */
export const discountRate = (rate: Amount): string =>
  locale.value === 'zh' ? phrase(asIs(rate), 'common.discountUnit') : phrase(percentOff(rate), 'common.percentUnit')
