import { watch } from 'vue'
import { t, type TextKey } from '@/language'
import { onSessionEnd } from '@/session/endSession'
import type { Words } from './saving'
import type { Former, SavedForm } from './useForm'

/** Saves without a reply, by account and subject. A later visit may find out what became of them. */
const unanswered = new Map<string, Former>()
onSessionEnd(() => unanswered.clear())

/**
 * Tells the user what became of a save without a reply, once a form for the same subject has loaded. `isSaving`: a save in
 * progress reports its own outcome.
 */
export function useLostReply(
  form: SavedForm,
  subject: () => string,
  isSaving: () => boolean,
  notStored: TextKey,
  say: (words: Words) => void,
) {
  function tellOutcome() {
    const former = unanswered.get(subject())
    const outcome = former && !isSaving() && form.outcomeOf(former)
    if (!outcome) return
    if (outcome !== 'notStored') unanswered.delete(subject())
    say({ text: t(outcome === 'notStored' ? notStored : `own.request.${outcome}`), duration: 4000 })
  }
  watch(form.loaded, tellOutcome, { flush: 'sync' })

  /** Marks the form as sent. Call the result with whether the server has accepted it; false if that is unknown. */
  return () => {
    const [key, former] = [subject(), form.markSent()]
    return (isAccepted: boolean) => {
      if (isAccepted) form.confirmSent()
      unanswered.set(key, isAccepted ? {} : former)
    }
  }
}
