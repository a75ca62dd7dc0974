import { watch } from 'vue'
import { t, type TextKey } from '@/language'
import { onSessionEnd } from '@/session/endSession'
import { usePageFields } from '@/ui/form/numberFault'
import { questions } from '@/ui/overlay/dialog'
import type { Words } from './saving'
import type { SavedForm, SentChange } from './useForm'

/** The last change of each page and account, if it got no reply. A later visit to the page may find out the outcome. */
const unanswered = new Map<string, SentChange>()
onSessionEnd(() => unanswered.clear())

/**
 * Tells the user the outcome of a save without a reply, once the record has loaded again. Not while `isSaving`: that save reports
 * its own outcome.
 */
export function useLostReply(
  form: SavedForm,
  subject: () => string,
  isSaving: () => boolean,
  notStored: TextKey,
  say: (words: Words) => void,
) {
  const fields = usePageFields()
  function tellOutcome() {
    // A dialog would cover the message until it has expired.
    if (questions.length) return void watch(() => questions.length, tellOutcome, { once: true })
    const change = unanswered.get(subject())
    const outcome = change && !isSaving() && form.outcomeOf(change)
    // A number that is still being typed isn't in the form yet, so 'stored' would ignore it.
    const isTyping = fields.has(document.activeElement as HTMLInputElement)
    if (!outcome || (outcome === 'stored' && isTyping)) return
    if (outcome !== 'notStored') unanswered.delete(subject())
    say({ text: t(outcome === 'notStored' ? notStored : `own.request.${outcome}`), duration: 4000 })
  }
  watch(form.loaded, tellOutcome, { flush: 'sync' })

  /** Marks the form as sent. Call the result with true once the server has accepted it, or with false if no reply came. */
  return () => {
    const [key, change] = [subject(), form.markSent()]
    return (isAccepted: boolean) => {
      if (!isAccepted) return void unanswered.set(key, change)
      form.confirmSent()
      unanswered.delete(key)
    }
  }
}
