import { ref, type Ref } from 'vue'
import { dayOf } from '@/domain/dates'
import type { Range } from '@/domain/period'
import { onNewDay } from '@/shared/page/onNewDay'

/** The days that a list is about, at first today alone. An end that is today moves on with it. */
export function useDays(given?: Range): { days: Ref<Range>; today: Readonly<Ref<string>> } {
  const today = ref(dayOf())
  const days = ref(given ?? { first: today.value, last: today.value })
  onNewDay(() => {
    const moved = (day: string) => (day === today.value ? dayOf() : day)
    days.value = { first: moved(days.value.first), last: moved(days.value.last) }
    today.value = dayOf()
  })
  return { days, today }
}
