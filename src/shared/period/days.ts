import { t } from '@/language'
import type { Filter, RangeRow } from '@/ui/filter/filterRows'

/** The filter row from one day to another. */
export const dayRow = (): RangeRow => ({ title: t('components.select.date'), kind: 'date', from: 'from', to: 'to' })
/** How the server is asked for those days. */
export const dayFields = ({ from = '', to = '' }: Filter) => ({ begin_time: from, end_time: to })
