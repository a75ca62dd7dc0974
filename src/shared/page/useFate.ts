import { watch } from 'vue'
import { t, type TextKey } from '@/language'
import { onSessionEnd } from '@/session/endSession'
import { isTypingInto, usePageFields } from '@/ui/form/numberFault'
import type { Words } from './saving'
import type { SavedForm, WentOut } from './useForm'

/** What went out without a reply, by account and subject: it may be another visit that reads what became of it. */
const unanswered = new Map<string, WentOut>()
onSessionEnd(() => unanswered.clear())

/**
 * Says what became of a change that had no reply, as soon as a form of the same subject has read what the server holds. `isSaving`:
 * a save says by itself what it comes to.
 */
export function useFate(
  form: SavedForm,
  subject: () => string,
  isSaving: () => boolean,
  notStored: TextKey,
  say: (words: Words) => void,
) {
  const fields = usePageFields()
  watch(
    form.fateOf,
    fateOf => {
      const mine = subject()
      const out = unanswered.get(mine)
      const ofForm = out && !isSaving() && fateOf?.(out)
      if (!ofForm) return
      const fate = ofForm === 'stored' && isTypingInto(fields) ? 'notStored' : ofForm
      if (fate !== 'notStored') unanswered.delete(mine)
      say({ text: t(fate === 'notStored' ? notStored : `own.request.${fate}`), duration: 4000 })
    },
    { flush: 'sync' },
  )

  /** The form's values go out now. Run what it gives once they were taken, or when nobody knows. */
  return () => {
    const [mine, { out, taken }] = [subject(), form.goesOut()]
    return (isTaken: boolean) => {
      if (isTaken) taken()
      const others = Object.entries(unanswered.get(mine) ?? {}).filter(([name]) => !(name in out))
      unanswered.set(mine, { ...Object.fromEntries(others), ...(!isTaken && out) })
    }
  }
}
