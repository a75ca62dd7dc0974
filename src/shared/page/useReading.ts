import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { endable } from '@/api/request'
import type { Face } from '@/ui/face'
import { isUnreached, useUpToDate } from './useUpToDate'

/**
 * Loads a value that a page shows. Only the latest `read` counts. The old value disappears when a new one is requested or, with
 * `keeps`, when that arrives. Failures are retried automatically, by `again` if a reload has to do more than `read`.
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

  /** `byItself`: a retry in the background, so nobody waits for it. */
  async function read(byItself = false): Promise<boolean> {
    end()
    failed.value &&= byItself
    reading.value ||= !byItself
    if (!keeps) isRead.value = false
    upToDate.begin(() => isRead.value, byItself)
    const before = value.value
    const asked = endable(() => load(byItself))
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
    /** The last value. Show it only while the face is "ready". */
    value,
    isRead,
    reading,
    /** The last request was refused or got no reply. */
    failed,
    /** The server's message, if it refused the last request. With state 1 it would report a success. */
    says: computed(() => (fault.value && !fault.value.lost && fault.value.state !== 1 ? fault.value.msg : '')),
    /** The last request found no connection. */
    isOffline: computed(() => fault.value !== undefined && isUnreached(fault.value)),
    /** For `ScrollList` and `StatusFace`. */
    face: computed((): Face => {
      if (isRead.value) return 'ready'
      return failed.value ? (fault.value?.isGone ? 'gone' : 'failed') : 'reading'
    }),
    read,
  }
}
