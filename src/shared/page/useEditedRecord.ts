import { computed } from 'vue'
import type { Answer } from '@/api/operation'
import { onPageShow } from '@/navigation/pageStack'
import type { Face } from '@/ui/face'
import { tryToFill, useRecord } from './useRecord'

export interface EditedRecord<T, Fields> {
  /** A `useForm`. */
  form: { take: (came: Partial<Fields>) => void }
  /** `forSave`: a save asks, and sends back at once what comes. */
  load: (forSave: boolean) => Promise<Answer<T>>
  /** What the record says of the form's fields. What the user has changed by then stays as it is. */
  fill: (record: T) => Partial<Fields>
  /** The record as the page before this one had it. It shows at once, but may be old. */
  handed?: T | undefined
  /** There is nothing to be read yet. */
  isNew?: boolean | undefined
}

/**
 * What an editor changes. Place the button while the face is "ready": what shows may be old, so a save calls `renew` first, and
 * nothing old goes over what holds by now. `useEditor` does all of that.
 */
export function useEditedRecord<T, Fields>({ form, load, fill, handed, isNew = false }: EditedRecord<T, Fields>) {
  const take = (record: T) => form.take(fill(record))
  const { value, reading, read, scroll } = useRecord(() => load(false), take)
  if (handed) take(handed)
  // On every return, too: an earlier visit's save may have ended meanwhile.
  if (!isNew) onPageShow(() => void read())

  /** For a save: the record as it is at this moment. */
  async function renew(): Promise<Answer<T>> {
    const answer = await load(true)
    if (!answer.ok) return answer
    value.value = answer.value
    return tryToFill(take, answer.value) ? answer : { ...answer, ok: false, lost: 'failed' }
  }

  const ready: { face: Face } = { face: 'ready' }
  return {
    value,
    reading,
    read,
    renew,
    scroll: computed(() => {
      if (isNew) return ready
      return handed && scroll.value.face === 'reading' ? { ...scroll.value, ...ready } : scroll.value
    }),
  }
}
