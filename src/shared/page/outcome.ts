import { watch } from 'vue'
import { whyLost, type Answer } from '@/api/operation'
import { asIs, labelled, t } from '@/language'
import { accountKey, agent } from '@/session/agent'
import { endToast, notice, toast } from '@/ui/notice'
import { ask } from '@/ui/overlay/dialog'
import type { Saved, Saving, Words } from './saving'

/** Says something of a change, in passing or in a dialog that stays until it is tapped. */
export interface Voice {
  say: (words: Words | undefined, icon?: 'success') => void
  sayInDialog: (text: string) => void
  /** What was said in passing no longer holds. */
  takeBack: () => void
}

interface Saying {
  subject: string
  text: string
  /** The same with what it is about, for when something else is said beside it. */
  inFull: () => string
  icon?: 'success' | 'error'
  until: number
  /** All went well: whatever comes next may take its place. */
  isGood: boolean
}
let sayings: readonly Saying[] = []
/** The toast that says them; by now its time may be over, or another one stands in its place. */
let shown: typeof notice.value

/** Says something of a subject in the place of what was said of it before. What went wrong elsewhere stays above it for its time. */
function sayOf(subject: string, saying?: Saying) {
  const now = performance.now()
  const before = notice.value === shown ? sayings : []
  const others = before.filter(one => one.subject !== subject && (!saying || !one.isGood) && one.until > now)
  const inFull = (one: Saying) => ({ ...one, text: one.inFull() })
  const next = [...others.map(inFull), ...(saying ? [others.length ? inFull(saying) : saying] : [])]
  if (!saying && next.length === before.length && next.every(({ text }, at) => text === before[at]!.text)) return
  sayings = next
  if (!sayings.length) return endToast()
  const { icon } = sayings.length === 1 ? sayings[0]! : {}
  const duration = Math.max(...sayings.map(({ until }) => until)) - now
  toast(sayings.map(({ text }) => text).join('\n'), { duration, ...(icon && { icon }) })
  shown = notice.value
}

/**
 * Speaks of a subject, such as one page's changes. Who hears of it on another page than its own hears first what it is `about`. On
 * the page itself the name of the `row` says so, unless that `isClear`.
 */
export function voiceOf(
  isOnPage: () => boolean,
  about: string,
  subject = about,
  row = '',
  isClear = () => true,
): Voice {
  const inFull = (text: string) => {
    const name = isOnPage() ? row : about
    return name ? labelled(asIs(name), text) : text
  }
  const inPlace = (text: string) => (isOnPage() && isClear() ? text : inFull(text))
  const sayInDialog = (text: string) => void ask({ content: inPlace(text), showCancel: false }, { stays: true })
  return {
    say(words, icon) {
      if (!words) return
      if (typeof words === 'object' && 'dialog' in words) return sayInDialog(words.dialog)
      const { duration = 2000, ...look } = typeof words === 'string' ? { text: words, ...(icon && { icon }) } : words
      const { text } = look
      if (!text) return
      const until = performance.now() + duration
      const isGood = icon === 'success'
      sayOf(subject, { ...look, subject, text: inPlace(text), inFull: () => inFull(text), until, isGood })
    },
    sayInDialog,
    takeBack: () => sayOf(subject),
  }
}

/** Says that nothing was sent, since the session had ended: once the same account has signed in again. */
export function sayNotSent(): void {
  const account = accountKey()
  const tellAccount = () => accountKey() === account && toast(t('own.request.notSent'), { duration: 2000 })
  if (agent.agent_info.token) tellAccount()
  else watch(() => agent.agent_info.token, tellAccount, { once: true })
}

/**
 * `isHere`: nothing has left the phone, as it seems. Where money moves or something is made only what is sure is said: else it is
 * done twice.
 */
export function tell<T>(
  answer: Answer<T>,
  isHere: boolean,
  { done, refused, unknown, moves, makes }: Saving<T>,
  { say, sayInDialog }: Voice,
): Saved<T> {
  const sayAlarm = (text: string) => (moves ? sayInDialog(text) : say({ text, duration: 4000 }))
  if (answer.ok) {
    say(typeof done === 'function' ? done(answer.value) : done, 'success')
    return { done: true, value: answer.value }
  }
  if (answer.lost === 'signed out') {
    sayNotSent() // he comes back to a page that may look as if it had been
    return { done: false }
  }
  if (answer.lost === 'aborted' || (isHere && !moves && !makes)) {
    sayAlarm(whyLost(answer))
    return { done: false }
  }
  if (answer.lost) {
    const text =
      typeof unknown === 'function'
        ? unknown(answer)
        : (unknown ?? t(makes ? 'own.request.unknownNew' : 'own.request.unknown'))
    sayAlarm(text)
    return { done: false, unknown: true }
  }
  say(typeof refused === 'function' ? refused(answer.msg) : (refused ?? (answer.msg || t('tips.operateError'))))
  return { done: false }
}
