import { ref, watch, type Ref } from 'vue'
import type { Range } from '@/domain/period'
import { useToday } from '@/shared/page/onNewDay'

/** The days that a list is about, at first today alone. An end that is today moves on with it. */
export function useDays(given?: Range): { days: Ref<Range>; today: Readonly<Ref<string>> } {
  const today = useToday()
  const days = ref(given ?? { first: today.value, last: today.value })
  watch(today, (now, before) => {
    const { first, last } = days.value
    const moved = (day: string) => (day === before ? now : day)
    if ([first, last].includes(before)) days.value = { first: moved(first), last: moved(last) }
  })
  return { days, today }
}
