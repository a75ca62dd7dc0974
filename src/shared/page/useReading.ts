import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { endable } from '@/api/request'
import type { Face } from '@/ui/face'

/**
 * What a page asks the server and shows: the last question wins, and what was not read is never shown as if it were.
 * `load` may be asked for something else each time; `keeps` leaves the old value until the new one comes.
 */
export function useReading<T>(
  load: () => Promise<Answer<T>>,
  { keeps = false }: { keeps?: boolean | (() => boolean) } = {},
) {
  const value = shallowRef<T>()
  const isRead = ref(false)
  const failed = ref(false)
  const isGone = ref(false)
  const isOffline = ref(false)
  const reading = ref(false)
  const says = ref('')
  let end = () => {}

  async function read(): Promise<boolean> {
    end()
    failed.value = false
    reading.value = true
    if (!(typeof keeps === 'function' ? keeps() : keeps)) isRead.value = false
    const asked = endable(load)
    const mine = (end = asked.end)
    const answer = await asked.answer
    if (mine !== end) return false // a later question has taken over
    reading.value = false
    failed.value = !answer.ok
    isGone.value = Boolean(answer.isGone)
    // What the server gave, a page may still not take: his words speak of a success then.
    says.value = answer.ok || answer.lost || answer.state === 1 ? '' : answer.msg
    isOffline.value = answer.lost === 'failed' && answer.http === undefined
    if (answer.isGone) isRead.value = false
    if (!answer.ok) return false
    value.value = answer.value
    return (isRead.value = true)
  }
  function stop() {
    end()
    end = () => {}
  }
  onBeforeUnmount(stop)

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
    /** Gives up the question that is on its way. */
    stop,
  }
}
