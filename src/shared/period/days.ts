import { t } from '@/language'
import type { Filter, RangeRow } from '@/ui/filter/filterRows'

/** A filter row for a range of days. */
export const dayRow = (): RangeRow => ({ title: t('components.select.date'), kind: 'date', from: 'from', to: 'to' })
/** The request fields for the selected days. */
export const dayFields = ({ from = '', to = '' }: Filter) => ({ begin_time: from, end_time: to })
