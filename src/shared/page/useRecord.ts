import { computed } from 'vue'
import type { Answer } from '@/api/operation'
import { useReading } from './useReading'
import { useRefresh } from './useRefresh'

/** Has `fill` take a record over, and tells whether it could. One that it can't show is as good as none. */
export function tryToFill<T>(fill: (value: T) => void, value: T): boolean {
  try {
    fill(value)
    return true
  } catch {
    return false
  }
}

/**
 * A record that a page shows or edits. Bind `scroll` to `ScrollList`, which shows the record once it was read, and place the
 * page's button only while `isRead`: what was never read is not saved over what the server holds. `fill` takes the record
 * over, into a `useForm` where it can be edited, so that a later reading leaves what the user has typed; it throws at what it can't
 * show.
 */
export function useRecord<T>(load: () => Promise<Answer<T>>, fill: (value: T) => void = () => undefined) {
  const asked = useReading(load, { keeps: true, again: byItself => read(byItself) })
  const { value, isRead, reading, failed, says, face } = asked

  /** Resolves with whether the record has come. */
  async function read(byItself?: boolean): Promise<boolean> {
    if (!(await asked.read(byItself))) return false
    isRead.value = tryToFill(fill, value.value as T)
    failed.value = !isRead.value
    return isRead.value
  }
  const { refresh, onRefresh } = useRefresh(read, () => failed.value && isRead.value)

  const scroll = computed(() => ({
    face: face.value,
    says: says.value,
    refresh: refresh.value,
    onRefresh,
    onRetry: () => void read(),
  }))
  return { value, isRead, reading, failed, read, scroll }
}
