import { computed, ref } from 'vue'
import type { Answer } from '@/api/operation'
import { rangeFields, type Range } from '@/domain/period'
import { machineRows } from '@/shared/machines/machineRows'
import { operatorMachines } from '@/shared/machines/machineSource'
import type { useReading } from '@/shared/page/useReading'
import { usePeriod } from '@/shared/period/usePeriod'
import { useReportLink } from '@/shared/period/useReportLink'
import type { OptionRow } from '@/ui/filter/filterRows'
import { useFilter } from '@/ui/filter/useFilter'

interface StatisticsOptions {
  /** Runs when the page has to reload. */
  changed: () => void
  /** Filter rows that only this page has. */
  more?: () => readonly OptionRow[]
  /** Lists machines only by code. */
  codesOnly?: boolean
}

type Totals = Pick<ReturnType<typeof useReading>, 'failed' | 'read'>

/** The period and the filter of a statistics page. */
export function useStatistics({ changed, more = () => [], codesOnly }: StatisticsOptions) {
  const machines = operatorMachines()
  /** Each change scrolls the page to the top. */
  const top = ref(0)
  function reload() {
    top.value++
    changed()
  }
  const period = usePeriod(['today', 'week', 'month'], reload)
  const { filter, isActive, clear, button } = useFilter(
    computed(() => {
      const [machine, group, family] = machineRows(['machine', 'group', 'family'], { source: machines, codesOnly })
      const { then: _, ...anyModel } = family! // the server can't filter by model
      return [machine!, group!, ...more(), anyModel]
    }),
    reload,
  )
  void machines.refresh()
  function fields(range: Range) {
    const { machine = '', group = '', family = '' } = filter.value
    return { ...rangeFields(range), machine_id: machine, machine_group: group, machine_type: family }
  }

  const offer = useReportLink()

  return {
    periodBar: period.bar,
    setPeriod: period.set,
    filter,
    filterButton: button,
    /** The request fields for the current period and filter. */
    asked: () => fields(period.periodForRequest()),
    /** Offers the report of the period on the screen, even if a new day has begun since. */
    download(make: (asked: ReturnType<typeof fields>) => Promise<Answer<string>>, refused: string) {
      if (period.passes()) void offer(() => make(fields(period.period.value)), refused)
    },
    /** Extends a list's `scroll`: a pull also reloads the totals above the list, a retry only failed ones. */
    scrollOf: <Scroll extends { onRefresh: () => void; onRetry: () => void }>(scroll: Scroll, totals?: Totals) => ({
      ...scroll,
      narrowed: isActive.value,
      onClear() {
        clear()
        reload()
      },
      top: top.value, // the list's own `top` would also scroll to the top when the tab changes
      onRefresh() {
        scroll.onRefresh()
        void totals?.read()
      },
      onRetry() {
        scroll.onRetry()
        if (totals?.failed.value) void totals.read()
      },
    }),
  }
}
