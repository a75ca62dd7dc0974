import { effectScope, onBeforeUnmount } from 'vue'
import { trackUnsaved } from '@/navigation/unsaved'
import { accountKey } from '@/session/agent'
import { onSessionEnd } from '@/session/endSession'
import { useForm, type Things } from '../page/useForm'
import { keepUnstored } from '../unstored'

interface Draft {
  form: ReturnType<typeof useForm<object>>
  /** How many open pages show it. */
  pages: number
  /** The server has taken it. Until then it stays, also untouched: a picture may still be on its way into it. */
  isAccepted: boolean
}
/** Identity papers and card numbers: in memory only, never in storage. */
const drafts = new Map<string, Draft>()
const papersOf = keepUnstored<File>()
onSessionEnd(() => drafts.clear())
// As long as the app runs: a draft is there without its page, too.
effectScope(true).run(() => trackUnsaved(() => [...drafts.values()].some(({ form }) => form.isTouched())))

/**
 * A `useForm` that outlives its page: what was typed lies over the server's record when the form is opened again. It belongs to
 * the account, stays while an expired session is renewed, and goes once it was `accepted`.
 */
export function useDraft<Fields extends object>(name: string, blank: Fields, things?: Things<Fields>) {
  const key = `${accountKey()} ${name}`
  const draft = drafts.get(key) ?? { form: useForm(blank, {}, things) as Draft['form'], pages: 0, isAccepted: false }
  const form = draft.form as ReturnType<typeof useForm<Fields>>
  const papers = papersOf(name)
  drafts.set(key, draft)
  draft.pages++

  function tidy() {
    const isWanted = draft.pages > 0 || form.isTouched() || papers.size > 0
    if (draft.isAccepted && !isWanted && drafts.get(key) === draft) drafts.delete(key)
  }
  onBeforeUnmount(() => {
    draft.pages--
    tidy()
  })
  return {
    ...form,
    /** Photographed papers that it doesn't hold yet, by field. */
    papers,
    /** The server holds what went out: only what was changed since then is still a draft. */
    accepted() {
      draft.isAccepted = true
      tidy()
    },
  }
}
