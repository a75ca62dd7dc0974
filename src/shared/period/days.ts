import { t } from '@/language'
import type { Filter, RangeRow } from '@/ui/filter/filterRows'

/** The filter row from one day to another. */
export const dayRow = (): RangeRow => ({ title: t('components.select.date'), kind: 'date', from: 'from', to: 'to' })
/** How the server is asked for those days; one of them alone is no range. */
export const dayFields = ({ from, to }: Filter) =>
  from && to ? { begin_time: from, end_time: to } : { begin_time: '', end_time: '' }
