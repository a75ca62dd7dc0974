import { computed, ref, shallowRef } from 'vue'
import { isTooLong, periodOf, renewed, type NamedPeriod, type Range } from '@/domain/period'
import { t } from '@/language'
import { onNewDay } from '@/shared/page/onNewDay'
import { toast } from '@/ui/notice'

/**
 * The period that a page counts over: one of its tabs, or a range that the user set. Bind `bar` to `PeriodBar`; `changed`
 * runs when the page has to ask anew.
 */
export function usePeriod(names: readonly [NamedPeriod, ...NamedPeriod[]], changed: () => void) {
  const tab = ref(0)
  const period = shallowRef(periodOf(names[0]))
  onNewDay(() => period.value.name !== 'other' && changed())
  const set = (range: Range) => void (period.value = { name: 'other', first: range.first, last: range.last })

  return {
    period,
    set,
    /** The period as it is by now: a page that was left open over night counts the new day. */
    now: () => (period.value = renewed(period.value)),
    bar: computed(() => ({
      names,
      tab: tab.value,
      period: period.value,
      onChoose(chosen: number) {
        tab.value = chosen
        period.value = periodOf(names[chosen]!)
        changed()
      },
      onSet: set,
      onGo() {
        if (isTooLong(period.value)) return toast(t('tips.maxSearchData'), { duration: 2000 })
        set(period.value)
        changed()
      },
    })),
  }
}
