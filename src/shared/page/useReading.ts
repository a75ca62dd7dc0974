import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { endable } from '@/api/request'
import type { Face } from '@/ui/face'
import { isUnreached, useUpToDate } from './useUpToDate'

/**
 * What a page asks the server and shows: the last question wins, and what was not read is never shown as if it were.
 * `load` may be asked for something else each time; `keeps` leaves the old value until the new one comes. What failed is read
 * again by itself: by `again`, where more hangs on it than the value.
 */
export function useReading<T>(
  load: (byItself: boolean) => Promise<Answer<T>>,
  { keeps = false, again }: { keeps?: boolean | (() => boolean); again?: (byItself?: boolean) => unknown } = {},
) {
  const value = shallowRef<T>()
  const isRead = ref(false)
  const failed = ref(false)
  const isGone = ref(false)
  const isOffline = ref(false)
  const reading = ref(false)
  const says = ref('')
  let end = () => {}
  const upToDate = useUpToDate(byItself => (again ?? read)(byItself))

  /** Nobody waits for what is read `byItself`. */
  async function read(byItself = false): Promise<boolean> {
    end()
    failed.value &&= byItself
    reading.value ||= !byItself
    if (!(typeof keeps === 'function' ? keeps() : keeps)) isRead.value = false
    upToDate.begin(() => isRead.value, byItself)
    const before = value.value
    const asked = endable(() => load(byItself))
    const mine = (end = asked.end)
    const answer = await asked.answer
    if (mine !== end) return false // a later question has taken over
    reading.value = false
    if (value.value !== before) {
      upToDate.end(undefined, false) // a save has read it since
      isRead.value = true
      return (failed.value = false)
    }
    upToDate.end(answer, !answer.ok && !answer.isGone && isRead.value)
    failed.value = !answer.ok
    isGone.value = Boolean(answer.isGone)
    // What the server gave, a page may still not take: his words speak of a success then.
    says.value = answer.ok || answer.lost || answer.state === 1 ? '' : answer.msg
    isOffline.value = isUnreached(answer)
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
    /** What was read last; not to be shown unless the face is "ready". */
    value,
    isRead,
    reading,
    /** The last question got no answer, or a refusal. */
    failed,
    /** The server's words, when he refused the last question. */
    says,
    /** The last question found no connection. */
    isOffline,
    /** For `ScrollList` and `ReadFace`. */
    face: computed((): Face => {
      if (isRead.value) return 'ready'
      return failed.value ? (isGone.value ? 'gone' : 'failed') : 'reading'
    }),
    read,
  }
}
