import { t } from '@/language'

/** Whether a value is a sum of 0.00 or means "none", and is shown faintly. A count of 0 isn't. */
export const saysNothing = (value: unknown): boolean =>
  /^\D{0,4}0[.,]0+\s?%?$/.test(String(value)) || value === t('common.none') || value === t('pages.machine.unset')
