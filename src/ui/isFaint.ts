import { t } from '@/language'

/** Whether to show a value faintly: a sum of 0.00, or a word for "none", but not a count of 0. */
export const isFaint = (value: unknown): boolean =>
  /^\D{0,4}0[.,]0+\s?%?$/.test(String(value)) || value === t('common.none') || value === t('pages.machine.unset')
