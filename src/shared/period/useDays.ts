import { computed, ref } from 'vue'
import type { Range } from '@/domain/period'
import { useToday } from '@/shared/page/onNewDay'

/** The days that a list covers. An end that isn't chosen ('') is always today. */
export function useDays(given: Range = { first: '', last: '' }) {
  const today = useToday()
  const range = ref(given)
  return {
    today,
    days: computed(() => ({ first: range.value.first || today.value, last: range.value.last || today.value })),
    /** For a `RangeEntry` with `from-today`. */
    chosen: computed({
      get: () => range.value,
      // Once a last day is chosen, the first day no longer moves on at midnight.
      set: ({ first, last }) => (range.value = { first: first || (last && today.value), last }),
    }),
  }
}
