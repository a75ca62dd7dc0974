import { computed, shallowRef } from 'vue'
import { isTooLong, periodOf, asOfNow, type NamedPeriod, type Range } from '@/domain/period'
import { t } from '@/language'
import { onNewDay } from '@/shared/page/onNewDay'
import { toast } from '@/ui/notice'

const isSame = (one: Range, other: Range) => one.first === other.first && one.last === other.last

/**
 * The period of a page's figures: one of its tabs, or a range that the user picks. Bind `bar` to `PeriodBar`. `changed` reloads the
 * page.
 */
export function usePeriod(names: readonly [NamedPeriod, ...NamedPeriod[]], changed: () => void) {
  const period = shallowRef(periodOf(names[0]))
  /** The period that the page's figures cover. A newly picked range isn't loaded yet. */
  const counted = shallowRef(period.value)
  onNewDay(() => {
    if (period.value.name === 'other') return
    period.value = asOfNow(period.value)
    changed()
  })
  const set = (range: Range) => void (period.value = { name: 'other', first: range.first, last: range.last })
  /** Whether the server accepts a period of this length. Tells the user if not. */
  function passes(): boolean {
    const tooLong = isTooLong(period.value)
    if (tooLong) toast(t('tips.maxSearchData'), { duration: 2000 })
    return !tooLong
  }

  return {
    period,
    set,
    passes,
    /**
     * The selected period or, if that is too long, the last one that was loaded. Reloads the whole page if the dates have changed
     * at midnight.
     */
    periodForRequest() {
      const before = period.value
      counted.value = passes() ? (period.value = asOfNow(before)) : asOfNow(counted.value)
      if (!isSame(before, period.value)) queueMicrotask(changed)
      return counted.value
    },
    bar: computed(() => ({
      names,
      tab: names.findIndex(name => name === period.value.name || isSame(periodOf(name), period.value)),
      period: period.value,
      isCounted: isSame(counted.value, period.value),
      onChoose(chosen: number) {
        period.value = periodOf(names[chosen]!)
        changed()
      },
      onSet: set,
      onGo() {
        if (!passes()) return
        set(period.value)
        changed()
      },
    })),
  }
}
