import { ref, watch, type Ref } from 'vue'

/** A picker's selection. Resets to `value` when that changes and, with `shows`, on each opening. */
export function useSelection<T extends number | string | readonly number[]>(
  value: () => T,
  shows?: () => boolean,
): Ref<T> {
  const selected = ref(value()) as Ref<T>
  if (shows) watch(shows, now => now && (selected.value = value()))
  // Compared as text: a template creates a new array on each render.
  watch(
    () => String(value()),
    () => (selected.value = value()),
  )
  return selected
}

/** The row if the column has it, else the first. */
export const rowOf = (row: number | undefined, column: readonly unknown[]): number =>
  row !== undefined && row in column ? row : 0
