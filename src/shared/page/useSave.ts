import { inject, ref, shallowReactive } from 'vue'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { showAgain, useBack, useIsOpen } from '@/navigation/pageStack'
import type { Fault } from '@/ui/form/FormRow.vue'
import { pageFields } from '@/ui/form/pageFields'
import { ask } from '@/ui/overlay/dialog'
import { loading, toast } from '@/ui/notice'

type Words = string | { text: string; icon?: 'success' | 'error'; duration?: number }
/** `at` names the field that the words are about: they also show there, by `faults`. */
type Check = Words | { text: string; duration?: number; at: string }

export interface Saving<T> {
  /** What keeps it from being sent, in the order of the page: the first text that applies is said. */
  checks?: readonly (Check | false | undefined)[]
  /** Is asked before it is sent. */
  question?: string
  /** It deletes or stops something. */
  danger?: boolean
  /** Shows the loading indicator; "mask" lets nothing be touched meanwhile. */
  indicator?: boolean | 'mask'
  send: () => Promise<Answer<T>>
  /** Said on success. */
  done?: Words
  /** Said when the server refuses; without it the server's own words. A function gets those, and may show them itself. */
  refused?: Words | ((msg: string) => Words | undefined)
  /** Said when no reply came: it may have happened all the same, so nobody is told to try again. */
  unknown?: Words
  /** Goes back so many milliseconds after a success. */
  backAfter?: number
}

/** What became of it; `unknown` says that no reply came, so the page has to read anew what holds. */
export type Saved<T> =
  { done: true; value: T; unknown?: undefined } | { done: false; value?: undefined; unknown?: true }

function say(words: Words | undefined, icon?: 'success') {
  if (!words) return
  const { text, ...look } = typeof words === 'string' ? { text: words, ...(icon && { icon }) } : words
  toast(text, { duration: 2000, ...look })
}

/**
 * Sends what a page changes, once at a time. The outcome is told wherever the user is by then; when he has left the page,
 * the one that he is on reads anew what it shows.
 */
export function useSave() {
  const back = useBack()
  const isOpen = useIsOpen()
  const fields = inject(pageFields, new Set())
  const busy = ref(false)
  /** What the last checks found, by field; for `FormRow`. */
  const faults = shallowReactive<Record<string, Fault | undefined>>({})

  function tell<T>(answer: Answer<T>, { done, refused, unknown }: Saving<T>): Saved<T> {
    if (answer.ok) {
      say(done, 'success')
      return { done: true, value: answer.value }
    }
    if (answer.lost === 'signed out') return { done: false } // the user has been told
    if (answer.lost) {
      say(unknown ?? { text: t('own.request.unknown'), duration: 4000 })
      return { done: false, unknown: true }
    }
    say(typeof refused === 'function' ? refused(answer.msg) : (refused ?? (answer.msg || t('tips.operateError'))))
    return { done: false }
  }

  async function save<T>(saving: Saving<T>): Promise<Saved<T>> {
    if (busy.value) return { done: false }
    const { checks = [], question, danger, indicator, send, backAfter } = saving
    const wrong = [...fields].find(field => !field.checkValidity()) // which shows it, too
    const fault = wrong?.validationMessage ?? checks.find(Boolean)
    for (const field of Object.keys(faults)) faults[field] = undefined
    if (fault) {
      if (typeof fault === 'object' && 'at' in fault) {
        const { at, ...words } = fault
        faults[at] = { text: words.text }
        say(words)
      } else say(fault)
      return { done: false }
    }
    busy.value = true
    try {
      if (question && !(await ask({ content: question, ...(danger && { danger }) }))) return { done: false }
      const endLoading = indicator ? loading(undefined, { mask: indicator === 'mask' }) : undefined
      const answer = await send()
      endLoading?.()
      const saved = tell(answer, saving)
      if (!isOpen()) showAgain()
      else if (saved.done && backAfter !== undefined) {
        await new Promise(resolve => setTimeout(resolve, backAfter)) // stays busy: nothing is sent twice on the way out
        back()
      }
      return saved
    } finally {
      busy.value = false
    }
  }
  return { busy, faults, save }
}
