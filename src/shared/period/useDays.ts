import { computed, ref } from 'vue'
import type { Range } from '@/domain/period'
import { useToday } from '@/shared/page/onNewDay'

/** The days that a list is about; an end that nobody has chosen ('') is today, whenever that is. */
export function useDays(given: Range = { first: '', last: '' }) {
  const today = useToday()
  const range = ref(given)
  return {
    today,
    days: computed(() => ({ first: range.value.first || today.value, last: range.value.last || today.value })),
    /** For a `RangeEntry` that begins `from-today`. */
    chosen: computed({
      get: () => range.value,
      // Before a chosen last day the first one can't go on with today.
      set: ({ first, last }) => (range.value = { first: first || (last && today.value), last }),
    }),
  }
}
