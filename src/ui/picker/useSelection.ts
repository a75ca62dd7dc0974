import { ref, watch, type Ref } from 'vue'

/**
 * What a picker has chosen: its own, until the page gives another value. One that says when it shows forgets what was turned and
 * then cancelled.
 */
export function useSelection<T extends number | string | readonly number[]>(
  value: () => T,
  shows?: () => boolean,
): Ref<T> {
  const selected = ref(value()) as Ref<T>
  if (shows) watch(shows, now => now && (selected.value = value()))
  // As text: a list written in the page's template is a new one each time the page draws.
  watch(
    () => String(value()),
    () => (selected.value = value()),
  )
  return selected
}

/** A row that a column has: this one, or the first. */
export const rowOf = (row: number | undefined, column: readonly unknown[]): number =>
  row !== undefined && row in column ? row : 0
