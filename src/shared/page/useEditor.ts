import { computed } from 'vue'
import { mapped, type Answer } from '@/api/operation'
import { t, type TextKey } from '@/language'
import { onPageShow, useIsOpen } from '@/navigation/pageStack'
import type { LoadState } from '@/ui/loadState'
import { toast } from '@/ui/notice'
import type { SavedForm } from './useForm'
import { tryToFill, useRecord } from './useRecord'
import { useSave, type Saved, type Saver, type Saving } from './useSave'

export interface EditedRecord<T, Fields> {
  /** A `useForm`. */
  form: SavedForm & { take: (came: Partial<Fields>) => void }
  /** `forSave`: whether this is the reload that precedes a save. */
  load: (forSave: boolean) => Promise<Answer<T>>
  /** Maps the record to the form's fields. */
  fill: (record: T) => Partial<Fields>
  /** The part of the record that the user confirms. If a reload changes it, he is asked again. By default the result of `fill`. */
  asksAbout?: (record: T) => unknown
  /** The message if a merge has discarded a change of the user's. A save then sends nothing. */
  conflictText?: TextKey
  /** The record as the previous page had it. It shows at once, but may be stale. */
  handed?: T | undefined
  /** A new record: nothing is loaded. */
  isNew?: boolean | undefined
}

/**
 * Loads one record into a `useForm`, and saves it. Each save first reloads the record, and merges it with the user's changes. Bind
 * `scroll` to `ScrollList`, `foot` to `FootButton`, and `faults` to the form's rows.
 */
export function useEditor<T, Fields>({
  form,
  load,
  fill,
  asksAbout = fill,
  conflictText = 'own.request.takenBack',
  handed,
  isNew = false,
  ...saver
}: EditedRecord<T, Fields> & Saver) {
  const conflict = () => form.hasConflict.value && { text: t(conflictText), duration: 4000 }
  function take(record: T) {
    form.take(fill(record))
    const words = conflict()
    if (words) toast(words.text, words)
  }
  const { value, reading, read, readAfterFault, scroll } = useRecord(() => load(false), take)
  // Must come before `useSave`. If a change sent on an earlier visit got no reply, `useSave` looks for it in the next record that
  // the form takes. `handed` may be older than the change.
  if (handed) take(handed)
  if (!isNew) onPageShow(() => void read())

  const { save: send, busy, faults, maySave } = useSave({ form, ...saver })
  const isOpen = useIsOpen()
  async function reload(): Promise<Answer<unknown>> {
    const answer = await load(true)
    if (!answer.ok) return answer
    value.value = answer.value
    return tryToFill(take, answer.value) ? mapped(answer, asksAbout) : { ...answer, ok: false, lost: 'failed' }
  }
  async function save<Sent>(saving: Saving<Sent>): Promise<Saved<Sent>> {
    let isMerged = false // the user has already seen the result of earlier merges
    const saved = await send({
      ...saving,
      ...(!isNew && {
        reload() {
          isMerged = true
          return reload()
        },
      }),
      checks: () => [isMerged && conflict(), ...(saving.checks?.() ?? [])],
    })
    // Reloads if the outcome is unknown, or if a load in flight may have begun before the save.
    if ((saved.unknown || (saved.done && reading.value)) && !isNew && isOpen()) void read()
    return saved
  }

  const ready: { status: LoadState } = { status: 'ready' }
  const shown = computed(() => {
    if (isNew) return ready
    return handed && scroll.value.status === 'loading' ? { ...scroll.value, ...ready } : scroll.value
  })
  return {
    value,
    read,
    readAfterFault,
    scroll: shown,
    foot: computed(() => ({ shows: maySave.value && shown.value.status === 'ready' })),
    save,
    busy,
    faults,
    maySave,
  }
}
