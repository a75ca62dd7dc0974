import { t } from '@/language'

/** Whether a value is a sum of 0.00, or says that there is none: it steps back among others. A count of 0 does not. */
export const saysNothing = (value: unknown): boolean =>
  /^\D{0,4}0[.,]0+\s?%?$/.test(String(value)) || value === t('common.none') || value === t('pages.machine.unset')
