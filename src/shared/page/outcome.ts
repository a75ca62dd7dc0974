import { watch } from 'vue'
import { whyLost, type Answer } from '@/api/operation'
import { asIs, labelled, t } from '@/language'
import { accountKey, agent } from '@/session/agent'
import { endToast, notice, toast } from '@/ui/notice'
import { ask } from '@/ui/overlay/dialog'
import type { Saved, Saving, Words } from './saving'

/** Tells the user about a change, in a toast or a dialog. */
export interface Notifier {
  say: (words: Words | undefined, icon?: 'success') => void
  /** Removes the notifier's message from the toast, before a new attempt. */
  retract: () => void
}

/** A message in the toast, which may hold several. */
interface Saying {
  /** Identifies the page or row that was changed. Its next message replaces this one. */
  subject: string
  text: string
  /** The text with the name of its subject, for a toast with several messages. */
  inFull: () => string
  icon?: 'success' | 'error'
  until: number
  /** A success, which any later message replaces. */
  isGood: boolean
}
let sayings: readonly Saying[] = []
/** The toast that shows `sayings`, unless it has expired or been replaced. */
let shown: typeof notice.value

/** Replaces the subject's earlier message, or removes it. Failures of other subjects stay until they expire. */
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
 * Creates a notifier. Once the user has left the page, its messages begin with `fullName`. On the page they begin with `row`,
 * unless they are clear without it.
 */
export function notifierFor(
  isOnPage: () => boolean,
  fullName: string,
  subject = fullName,
  row = '',
  isClear = () => true,
): Notifier {
  const inFull = (text: string) => {
    const name = isOnPage() ? row : fullName
    return name ? labelled(asIs(name), text) : text
  }
  const inPlace = (text: string) => (isOnPage() && isClear() ? text : inFull(text))
  return {
    say(words, icon) {
      if (!words) return
      if (typeof words === 'object' && 'dialog' in words)
        return void ask({ content: inPlace(words.dialog), showCancel: false }, { stays: true })
      const { duration = 2000, ...look } = typeof words === 'string' ? { text: words, ...(icon && { icon }) } : words
      const { text } = look
      if (!text) return
      const until = performance.now() + duration
      const isGood = icon === 'success'
      sayOf(subject, { ...look, subject, text: inPlace(text), inFull: () => inFull(text), until, isGood })
    },
    retract: () => sayOf(subject),
  }
}

/** Tells the user that his change wasn't sent, once he has signed in again after an expired session. */
export function sayNotSent(): void {
  const account = accountKey()
  const tellAccount = () => accountKey() === account && toast(t('own.request.notSent'), { duration: 2000 })
  if (agent.agent_info.token) tellAccount()
  else watch(() => agent.agent_info.token, tellAccount, { once: true })
}

/** Tells the user the outcome. */
export function tell<T>(
  answer: Answer<T>,
  { done, refused, unknown, moves, creates }: Saving<T>,
  { say }: Notifier,
): Saved<T> {
  const sayAlarm = (text: string) => say(moves ? { dialog: text } : { text, duration: 4000 })
  if (answer.ok) {
    say(typeof done === 'function' ? done(answer.value) : done, 'success')
    return { done: true, value: answer.value }
  }
  if (answer.lost === 'signed out') {
    sayNotSent()
    return { done: false }
  }
  if (answer.lost === 'aborted') {
    sayAlarm(whyLost(answer))
    return { done: false }
  }
  if (answer.lost) {
    const text =
      typeof unknown === 'function'
        ? unknown(answer)
        : (unknown ?? t(creates ? 'own.request.unknownNew' : 'own.request.unknown'))
    sayAlarm(text)
    return { done: false, unknown: true }
  }
  say(typeof refused === 'function' ? refused(answer.msg) : (refused ?? (answer.msg || t('tips.operateError'))))
  return { done: false }
}
