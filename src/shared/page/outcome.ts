import { watch } from 'vue'
import { whyLost, type Answer } from '@/api/operation'
import { asIs, labelled, t } from '@/language'
import { accountKey, agent } from '@/session/agent'
import { toast } from '@/ui/notice'
import { ask } from '@/ui/overlay/dialog'
import type { Saved, Saving, Words } from './saving'

/** Says something of a change, in passing or in a dialog that stays until it is tapped. */
export interface Voice {
  say: (words: Words | undefined, icon?: 'success') => void
  sayInDialog: (text: string) => void
}

/** Who hears of a change on another page than its own hears first what it was about. */
export function voiceOf(isOnPage: () => boolean, about: string): Voice {
  const inPlace = (text: string) => (isOnPage() ? text : labelled(asIs(about), text))
  return {
    say(words, icon) {
      if (!words) return
      const { text, ...look } = typeof words === 'string' ? { text: words, ...(icon && { icon }) } : words
      if (text) toast(inPlace(text), { duration: 2000, ...look })
    },
    sayInDialog: text => void ask({ content: inPlace(text), showCancel: false }, { stays: true }),
  }
}

/** Says that nothing was sent, since the session had ended: once the same account has signed in again. */
export function sayNotSent(): void {
  const account = accountKey()
  const tellAccount = () => accountKey() === account && toast(t('own.request.notSent'), { duration: 2000 })
  if (agent.agent_info.token) tellAccount()
  else watch(() => agent.agent_info.token, tellAccount, { once: true })
}

/** `isHere`: nothing has left the phone. Where money moves that isn't said: whoever is wrong about it pays twice. */
export function tell<T>(
  answer: Answer<T>,
  isHere: boolean,
  { done, refused, unknown, moves, makes }: Saving<T>,
  { say, sayInDialog }: Voice,
): Saved<T> {
  const sayAlarm = (text: string) => (moves ? sayInDialog(text) : say({ text, duration: 4000 }))
  if (answer.isRepeated) {
    // A refusal may only mean that the first of them was taken.
    sayAlarm(t(makes && !moves ? 'own.request.repeatedNew' : 'own.request.repeated'))
    return answer.ok ? { done: true, value: answer.value } : { done: false, unknown: true }
  }
  if (answer.ok) {
    say(typeof done === 'function' ? done(answer.value) : done, 'success')
    return { done: true, value: answer.value }
  }
  if (answer.lost === 'signed out') {
    sayNotSent() // he comes back to a page that may look as if it had been
    return { done: false }
  }
  if (isHere && !moves) {
    say({ text: whyLost(answer), duration: 4000 })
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
