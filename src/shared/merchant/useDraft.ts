import { effectScope, onBeforeUnmount } from 'vue'
import { trackUnsaved } from '@/navigation/unsaved'
import { accountKey } from '@/session/agent'
import { onSessionEnd } from '@/session/endSession'
import { useForm, type FieldGroups } from '../page/useForm'
import { keepUnstored } from '../unstored'

interface Draft {
  form: ReturnType<typeof useForm<object>>
  /** How many open pages show the draft. */
  pages: number
  /** Whether the server has accepted the form. */
  isAccepted: boolean
}
/** In memory only, never in storage: these are identity papers and card numbers. */
const drafts = new Map<string, Draft>()
const papersOf = keepUnstored<File>()
onSessionEnd(() => drafts.clear())
// Detached: a draft outlives its page.
effectScope(true).run(() => trackUnsaved(() => [...drafts.values()].some(({ form }) => form.isTouched())))

/**
 * A `useForm` that outlives its page: when the page reopens, it shows the user's input again. Signing out discards the input, but
 * an expired session doesn't. An `accepted` draft ends with its page, unless it has new input.
 */
export function useDraft<Fields extends object>(name: string, blank: Fields, things?: FieldGroups<Fields>) {
  const key = `${accountKey()} ${name}`
  const draft = drafts.get(key) ?? { form: useForm(blank, {}, things) as Draft['form'], pages: 0, isAccepted: false }
  const form = draft.form as ReturnType<typeof useForm<Fields>>
  const papers = papersOf(name)
  drafts.set(key, draft)
  draft.pages++

  function removeIfDone() {
    const isWanted = draft.pages > 0 || form.isTouched() || papers.size > 0
    if (draft.isAccepted && !isWanted && drafts.get(key) === draft) drafts.delete(key)
  }
  onBeforeUnmount(() => {
    draft.pages--
    removeIfDone()
  })
  return {
    ...form,
    /** Photographed papers that aren't stored yet, by field. */
    papers,
    /** Call once the server has accepted the form. */
    accepted() {
      draft.isAccepted = true
      removeIfDone()
    },
  }
}
