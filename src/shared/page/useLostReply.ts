import { watch } from 'vue'
import { t, type TextKey } from '@/language'
import { onSessionEnd } from '@/session/endSession'
import { isTypingInto, usePageFields } from '@/ui/form/numberFault'
import type { Words } from './saving'
import type { SavedForm, SentChanges } from './useForm'

/** Changes without a reply, by account and subject. A later visit may find out what became of them. */
const unanswered = new Map<string, SentChanges>()
onSessionEnd(() => unanswered.clear())

/**
 * Tells the user what became of a change without a reply, once a form for the same subject has loaded. `isSaving`: a save in
 * progress reports its own outcome.
 */
export function useLostReply(
  form: SavedForm,
  subject: () => string,
  isSaving: () => boolean,
  notStored: TextKey,
  say: (words: Words) => void,
) {
  const fields = usePageFields()
  watch(
    form.outcomeOf,
    outcomeOf => {
      const key = subject()
      const out = unanswered.get(key)
      const formOutcome = out && !isSaving() && outcomeOf?.(out)
      if (!formOutcome) return
      const outcome = formOutcome === 'stored' && isTypingInto(fields) ? 'notStored' : formOutcome
      if (outcome !== 'notStored') unanswered.delete(key)
      say({ text: t(outcome === 'notStored' ? notStored : `own.request.${outcome}`), duration: 4000 })
    },
    { flush: 'sync' },
  )

  /** Marks the form as sent. Call the result with whether the server has accepted it; false if that is unknown. */
  return () => {
    const [key, { out, confirmSent }] = [subject(), form.markSent()]
    return (isAccepted: boolean) => {
      if (isAccepted) confirmSent()
      const others = Object.entries(unanswered.get(key) ?? {}).filter(([name]) => !(name in out))
      unanswered.set(key, { ...Object.fromEntries(others), ...(!isAccepted && out) })
    }
  }
}
