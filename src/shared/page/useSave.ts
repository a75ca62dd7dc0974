import { ref } from 'vue'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { useBack } from '@/navigation/pageStack'
import { ask } from '@/ui/dialog'
import { loading, toast } from '@/ui/notice'

type Words = string | { text: string; icon?: 'success' | 'error'; duration?: number }

export interface Saving<T> {
  /** What keeps it from being sent, in the order of the page: the first text that applies is said. */
  checks?: readonly (Words | false | undefined)[]
  /** Is asked before it is sent. */
  question?: string
  /** Shows the loading indicator; "mask" lets nothing be touched meanwhile. */
  indicator?: boolean | 'mask'
  send: () => Promise<Answer<T>>
  /** Said on success. */
  done?: Words
  /** Said when the server refuses; without it the server's own words. A function gets those, and may show them itself. */
  refused?: Words | ((msg: string) => Words | undefined)
  /** Goes back so many milliseconds after a success. */
  backAfter?: number
}

function say(words: Words | undefined, icon?: 'success'): undefined {
  if (!words) return undefined
  const { text, ...look } = typeof words === 'string' ? { text: words, ...(icon && { icon }) } : words
  toast(text, { duration: 2000, ...look })
  return undefined
}

/**
 * Sends what a page changes, once at a time, and tells the outcome. Resolves with the value after a success, else with
 * undefined; when no reply came the user hears that too.
 */
export function useSave() {
  const back = useBack()
  const busy = ref(false)

  async function save<T>({
    checks = [],
    question,
    indicator,
    send,
    done,
    refused,
    backAfter,
  }: Saving<T>): Promise<{ value: T } | undefined> {
    if (busy.value) return undefined
    const fault = checks.find(Boolean)
    if (fault) return say(fault)
    busy.value = true
    try {
      if (question && !(await ask({ content: question }))) return undefined
      const endLoading = indicator ? loading(undefined, { mask: indicator === 'mask' }) : undefined
      const answer = await send()
      endLoading?.()
      if (!answer.ok) {
        if (answer.lost) say(answer.lost === 'failed' ? t('own.request.failed') : undefined)
        else if (typeof refused === 'function') say(refused(answer.msg))
        else say(refused ?? (answer.msg || t('tips.operateError')))
        return undefined
      }
      say(done, 'success')
      if (backAfter === undefined) return { value: answer.value }
      await new Promise(resolve => setTimeout(resolve, backAfter)) // stays busy: nothing is sent twice on the way out
      back()
      return { value: answer.value }
    } finally {
      busy.value = false
    }
  }
  return { busy, save }
}
