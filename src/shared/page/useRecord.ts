import { computed } from 'vue'
import type { Answer } from '@/api/operation'
import { useReading } from './useReading'
import { useRefresh } from './useRefresh'

/** Passes a record to `fill`. Returns false if that throws. */
export function tryToFill<T>(fill: (value: T) => void, value: T): boolean {
  try {
    fill(value)
    return true
  } catch {
    return false
  }
}

/**
 * Loads a record that a page shows or edits. Bind `scroll` to `ScrollList`. Show the save button only while `isRead`, or empty
 * fields could overwrite the server's record. If `fill` throws, the load counts as failed.
 */
export function useRecord<T>(load: () => Promise<Answer<T>>, fill: (value: T) => void = () => undefined) {
  const asked = useReading(load, { keeps: true, again: byItself => read(byItself) })
  const { value, isRead, reading, failed, says, status } = asked

  /** When the last load began. */
  let began = 0
  /** Resolves with whether the record has loaded. */
  async function read(byItself?: boolean): Promise<boolean> {
    began = performance.now()
    if (!(await asked.read(byItself))) return false
    isRead.value = tryToFill(fill, value.value as T)
    failed.value = !isRead.value
    return isRead.value
  }
  /** Reloads after an error that newer data may resolve. A load in flight goes on for 15 s, or quick taps would abort each one. */
  function readAfterFault() {
    if (!reading.value || performance.now() - began > 15_000) void read()
  }
  const { refresh, onRefresh } = useRefresh(read, () => failed.value && isRead.value)

  const scroll = computed(() => ({
    status: status.value,
    says: says.value,
    refresh: refresh.value,
    onRefresh,
    onRetry: () => void read(),
  }))
  return { value, isRead, reading, failed, read, readAfterFault, scroll }
}
