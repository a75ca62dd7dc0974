import { computed } from 'vue'
import { mapped, type Answer } from '@/api/operation'
import { onPageShow } from '@/navigation/pageStack'
import type { Face } from '@/ui/face'
import { useRecord } from './useRecord'
import { readFirst } from './useSave'

interface EditedRecord<T> {
  load: () => Promise<Answer<T>>
  /** Takes the record over, into a `useForm`: what the user has changed by then stays. */
  fill: (record: T) => void
  /** The record as the page before this one had it. It shows at once, but may be old. */
  handed?: T | undefined
  /** There is nothing to be read yet. */
  isNew?: boolean
}

/**
 * What an editor changes. It can be saved once it was read, so that nothing old goes over what holds by now: place the button
 * while the face is "ready", and let it be touched once `canSave`.
 */
export function useEditedRecord<T>({ load, fill, handed, isNew = false }: EditedRecord<T>) {
  const { value, isRead, reading, read, scroll } = useRecord(load, fill)
  if (handed) fill(handed)
  // On every return, too: an earlier visit's save may have ended meanwhile.
  if (!isNew) onPageShow(() => void read())

  const renew = async () => mapped(await readFirst(load()), fill)

  const ready: { face: Face } = { face: 'ready' }
  return {
    value,
    canSave: computed(() => isNew || (isRead.value && !reading.value)),
    read,
    /**
     * The first request of a save that must not bring back what somebody else has taken away while the page lay open: reads the
     * record once more. Without it nothing is saved.
     */
    renew,
    scroll: computed(() => {
      if (isNew) return ready
      return handed && scroll.value.face === 'reading' ? { ...scroll.value, ...ready } : scroll.value
    }),
  }
}
