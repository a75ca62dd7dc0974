import { computed, shallowRef } from 'vue'
import { isTooLong, periodOf, byNow, type NamedPeriod, type Range } from '@/domain/period'
import { t } from '@/language'
import { onNewDay } from '@/shared/page/onNewDay'
import { toast } from '@/ui/notice'

const isSame = (one: Range, other: Range) => one.first === other.first && one.last === other.last

/**
 * The period that a page counts over: one of its tabs, or a range that the user set. Bind `bar` to `PeriodBar`; `changed`
 * runs when the page has to ask anew.
 */
export function usePeriod(names: readonly [NamedPeriod, ...NamedPeriod[]], changed: () => void) {
  const period = shallowRef(periodOf(names[0]))
  /** What the figures below were asked for; a range that was picked counts from the next question on, unless it is too long. */
  const counted = shallowRef(period.value)
  onNewDay(() => {
    if (period.value.name === 'other') return
    period.value = byNow(period.value)
    changed()
  })
  const set = (range: Range) => void (period.value = { name: 'other', first: range.first, last: range.last })
  /** Whether the server counts over it; if not, the user is told. */
  function passes(): boolean {
    const tooLong = isTooLong(period.value)
    if (tooLong) toast(t('tips.maxSearchData'), { duration: 2000 })
    return !tooLong
  }

  return {
    period,
    set,
    passes,
    /** The period as it is by now. Where one question finds that it has moved on, the whole page is asked anew. */
    now() {
      const before = period.value
      counted.value = passes() ? (period.value = byNow(before)) : byNow(counted.value)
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
