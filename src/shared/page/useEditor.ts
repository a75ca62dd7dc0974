import { computed } from 'vue'
import { useEditedRecord, type EditedRecord } from './useEditedRecord'
import { useSave, type Saver } from './useSave'

/**
 * A page that edits one record: what it reads goes into a `useForm`, what was changed goes out by `save`, which reads the record
 * anew before it judges and asks. Bind `scroll` to `ScrollList`, `foot` to the `FootButton`, and `faults` to the rows.
 */
export function useEditor<T>({ load, fill, handed, isNew, ...whose }: EditedRecord<T> & Omit<Saver, 'renew'>) {
  const { value, canSave, read, renew, scroll } = useEditedRecord({ load, fill, handed, isNew })
  const { save, busy, faults, maySave } = useSave({ ...whose, ...(!isNew && { renew }) })
  return {
    value,
    read,
    scroll,
    foot: computed(() => ({
      shows: maySave.value && scroll.value.face === 'ready',
      disabled: !canSave.value,
    })),
    save,
    busy,
    faults,
    maySave,
  }
}
