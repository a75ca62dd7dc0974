import { computed } from 'vue'
import { mapped } from '@/api/operation'
import { t, type TextKey } from '@/language'
import { useIsOpen } from '@/navigation/pageStack'
import { toast } from '@/ui/notice'
import { useEditedRecord, type EditedRecord } from './useEditedRecord'
import type { SavedForm } from './useForm'
import { useSave, type Saved, type Saver, type Saving } from './useSave'

/**
 * A page that edits one record: what it reads goes into a `useForm`, what was changed goes out by `save`, which reads the record
 * anew before it judges and asks. Bind `scroll` to `ScrollList`, `foot` to the `FootButton`, and `faults` to the rows.
 */
export function useEditor<T, Fields>({
  form,
  load,
  fill,
  asksAbout = fill,
  takenBackText = 'own.request.takenBack',
  handed,
  isNew,
  ...whose
}: EditedRecord<T, Fields> &
  Saver & {
    form: SavedForm
    /** What of the record a question is about: when it has changed since, it is asked anew. All that `fill` takes, if it is left out. */
    asksAbout?: (record: T) => unknown
    /** What the user hears when a change of his was taken back: he looks at the page before it is saved. */
    takenBackText?: TextKey
  }) {
  const takenBack = () => form.isTakenBack.value && { text: t(takenBackText), duration: 4000 }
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
    // It may hold by now; and what was asked before it held would come as if it were newer.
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
