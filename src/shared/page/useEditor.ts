import { computed } from 'vue'
import { mapped } from '@/api/operation'
import { t, type TextKey } from '@/language'
import { useIsOpen } from '@/navigation/pageStack'
import { toast } from '@/ui/notice'
import { useEditedRecord, type EditedRecord } from './useEditedRecord'
import type { SavedForm } from './useForm'
import { useSave, type Saved, type Saver, type Saving } from './useSave'

/**
 * An editor for one record: loads it into a `useForm`, and saves it. Each save reloads and merges before it checks, asks and
 * sends. Bind `scroll` to `ScrollList`, `foot` to `FootButton`, and `faults` to the rows.
 */
export function useEditor<T, Fields>({
  form,
  load,
  fill,
  asksAbout = fill,
  conflictText = 'own.request.takenBack',
  handed,
  isNew,
  ...whose
}: EditedRecord<T, Fields> &
  Saver & {
    form: SavedForm
    /** The part of the record that a question is about: if it has changed, the user is asked again. By default all of `fill`. */
    asksAbout?: (record: T) => unknown
    /** The message if a merge has discarded a change of the user's. He reviews the page before it is saved. */
    conflictText?: TextKey
  }) {
  const takenBack = () => form.hasConflict.value && { text: t(conflictText), duration: 4000 }
  function take(came: Partial<Fields>) {
    form.take(came)
    const words = takenBack()
    if (words) toast(words.text, words)
  }
  const { value, reading, read, renew, scroll } = useEditedRecord({ form: { take }, load, fill, handed, isNew })
  const { save: send, busy, faults, maySave } = useSave({ form, ...whose })
  const isOpen = useIsOpen()
  async function save<Sent>(saving: Saving<Sent>): Promise<Saved<Sent>> {
    const saved = await send({
      ...saving,
      ...(!isNew && { renew: async () => mapped(await renew(), asksAbout) }),
      checks: () => [takenBack(), ...(saving.checks?.() ?? [])],
    })
    // Finds out an unknown outcome, and repeats a load in flight: it may have begun before the save.
    if ((saved.unknown || (saved.done && reading.value)) && !isNew && isOpen()) void read()
    return saved
  }
  return {
    value,
    read,
    scroll,
    foot: computed(() => ({ shows: maySave.value && scroll.value.face === 'ready' })),
    save,
    busy,
    faults,
    maySave,
  }
}
