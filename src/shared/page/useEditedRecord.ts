import { computed } from 'vue'
import type { Answer } from '@/api/operation'
import { onPageShow } from '@/navigation/pageStack'
import type { Face } from '@/ui/face'
import { tryToFill, useRecord } from './useRecord'

export interface EditedRecord<T, Fields> {
  /** A `useForm`. */
  form: { take: (came: Partial<Fields>) => void }
  /** `forSave`: called by a save, which sends back what this returns. */
  load: (forSave: boolean) => Promise<Answer<T>>
  /** Maps the record to the form's fields, which are merged with the user's changes. */
  fill: (record: T) => Partial<Fields>
  /** The record as the previous page had it. It shows at once, but may be stale. */
  handed?: T | undefined
  /** Nothing to load yet. */
  isNew?: boolean | undefined
}

/**
 * Loads the record that an editor changes. Show the button while the face is "ready". The data may be stale, so a save has to call
 * `renew` first. `useEditor` does all of that.
 */
export function useEditedRecord<T, Fields>({ form, load, fill, handed, isNew = false }: EditedRecord<T, Fields>) {
  const take = (record: T) => form.take(fill(record))
  const { value, reading, read, scroll } = useRecord(() => load(false), take)
  if (handed) take(handed)
  // On every return, too: a save of an earlier visit may have ended meanwhile.
  if (!isNew) onPageShow(() => void read())

  /** Reloads the record for a save. */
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
