import { ref, watch, type Ref } from 'vue'

/** What every picker keeps: whether it is open, and a selection that follows the page's value whenever that changes. */
export function usePickerState<T extends number | string | readonly number[]>(
  show: () => boolean,
  value: () => T,
): { open: Ref<boolean>; selected: Ref<T> } {
  const open = ref(show())
  const selected = ref(value()) as Ref<T>
  watch(show, now => (open.value = now))
  // As text: a list written in the page's template is a new one each time the page draws.
  watch(
    () => String(value()),
    () => (selected.value = value()),
  )
  return { open, selected }
}

/** A row that a column has: this one, or the first. */
export const rowOf = (row: number | undefined, column: readonly unknown[]): number =>
  row !== undefined && row in column ? row : 0
