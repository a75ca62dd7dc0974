import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { abortable } from '@/api/request'
import type { LoadState } from '@/ui/loadState'
import { isUnreached, useUpToDate } from './useUpToDate'

/**
 * Loads a value that a page shows. Only the latest `read` counts. With `keeps`, the old value shows during a reload. Failed loads
 * are retried in the background, by `again` or, without it, by `read`.
 */
export function useReading<T>(
  load: (byItself: boolean) => Promise<Answer<T>>,
  { keeps = false, again }: { keeps?: boolean; again?: (byItself?: boolean) => unknown } = {},
) {
  const value = shallowRef<T>()
  /** The last answer, if it failed. */
  const fault = shallowRef<Answer<T>>()
  const isRead = ref(false)
  const failed = ref(false)
  const reading = ref(false)
  let end = () => {}
  const upToDate = useUpToDate(byItself => (again ?? read)(byItself))

  /** `byItself`: a retry in the background. Resolves with whether this load has set `value`. */
  async function read(byItself = false): Promise<boolean> {
    end()
    failed.value &&= byItself
    reading.value ||= !byItself
    if (!keeps) isRead.value = false
    upToDate.begin(() => isRead.value, byItself)
    const before = value.value
    const asked = abortable(() => load(byItself))
    const mine = (end = asked.end)
    const answer = await asked.answer
    if (mine !== end) return false // superseded
    reading.value = false
    if (value.value !== before) {
      upToDate.end(undefined, false) // a save has loaded a newer value meanwhile
      isRead.value = true
      return (failed.value = false)
    }
    upToDate.end(answer, !answer.ok && !answer.isGone && isRead.value)
    fault.value = answer.ok ? undefined : answer
    failed.value = !answer.ok
    if (answer.isGone) isRead.value = false
    if (!answer.ok) return false
    value.value = answer.value
    return (isRead.value = true)
  }
  onBeforeUnmount(() => {
    end()
    end = () => {}
  })

  return {
    /** The last value. Show it only while `status` is "ready". */
    value,
    isRead,
    reading,
    failed,
    /** The server's message, if it refused the last request. */
    says: computed(() => (fault.value && !fault.value.lost ? fault.value.msg : '')),
    /** The last request found no connection. */
    isOffline: computed(() => fault.value !== undefined && isUnreached(fault.value)),
    /** For `ScrollList` and `StatusFace`. */
    status: computed((): LoadState => {
      if (isRead.value) return 'ready'
      return failed.value ? (fault.value?.isGone ? 'gone' : 'failed') : 'loading'
    }),
    read,
  }
}
