import { t } from '@/language'

/** Whether to show a value faintly: "0.00", "0.0%", "none" or "unset", but not a count of 0. */
export const isFaint = (value: unknown): boolean =>
  /^\D{0,4}0[.,]0+\s?%?$/.test(String(value)) || value === t('common.none') || value === t('pages.machine.unset')
