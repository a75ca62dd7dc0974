import { computed, getCurrentScope, inject, nextTick, shallowReactive, watch, type ComputedRef } from 'vue'
import { endable } from '@/api/request'
import { t } from '@/language'
import { entryKey, useIsOpen, useOnTop } from '@/navigation/pageStack'
import { agent, type SessionRecord } from '@/session/agent'
import type { Fault } from '@/ui/form/FormRow.vue'
import { usePageFields } from '@/ui/form/numberFault'
import { useLoading } from '@/ui/notice'
import { usePicturesCame } from '@/ui/onTheWay'
import { onBackOut } from '@/ui/overlay/backOut'
import { ask, type DialogWords } from '@/ui/overlay/dialog'
import { comesByItself, quickTap, saysByItself } from '@/ui/overlay/lastTap'
import type { Voice } from './outcome'
import type { Check, Findings, Grounds } from './saving'

/** So long may a question stand, in ms, until what it speaks of is read again. Where money moves it always is. */
const staysTrue = 10_000

/** A change that has yet to go out. */
interface Change extends Voice {
  /** The account and the page that it began with are still there. */
  isMine: () => boolean
  /** In which session the user has confirmed it. */
  session: SessionRecord
  /** Aborted once he has backed out of it. */
  wayOut: AbortSignal
}
/** What the user has said yes to, and in which session. */
interface Yes {
  to: string
  session: SessionRecord
  /** That holds, so nobody has to look again. */
  holds: boolean
}

/** What has to hold before a change goes out: what there is was read, nothing speaks against it, the user has said yes to just that. */
export function useConsent(questionOf: (grounds: Grounds) => DialogWords | undefined) {
  const page = inject(entryKey)!
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
  const loading = useLoading()
  const fields = usePageFields()
  const scope = getCurrentScope()!
  /** What the last checks found, by field; for `FormRow`. */
  const faults = shallowReactive<Record<string, Fault | undefined>>({})

  /** Whether each field of the page holds what it can hold; says which one doesn't. */
  function fieldsHold({ say }: Voice): boolean {
    const wrong = [...fields].find(field => !field.checkValidity())
    if (!wrong) return true
    say(wrong.validationMessage)
    void nextTick(() => wrong.focus()) // what hides it hears of it first
    return false
  }

  /** Reads what holds by now, and gives it where that came and the fields can show it; says so when not. */
  async function whatHolds({ renew, inTurn }: Grounds, change: Change): Promise<{ value?: unknown } | undefined> {
    if (!renew) return {}
    const { isMine, wayOut, say } = change
    const endLoading = inTurn ? undefined : loading(undefined, { mask: 'reads' })
    const asked = endable(renew)
    const backedOut = new Promise<undefined>(resolve => wayOut.addEventListener('abort', () => resolve(undefined)))
    const answer = await Promise.race([asked.answer, backedOut])
    endLoading?.()
    if (!answer) return void asked.end()
    if (!isMine()) return undefined
    if (!answer.ok && answer.lost !== 'signed out')
      say((!answer.lost && answer.msg) || t(answer.isGone ? 'own.request.gone' : 'own.request.notSaved'))
    await nextTick() // an amount may have come that is no plain number
    return answer.ok && fieldsHold(change) ? { value: answer.value } : undefined
  }

  let stopWatching = () => {}
  function clearFaults() {
    stopWatching()
    for (const field of Object.keys(faults)) faults[field] = undefined
  }
  /** Says the fault; one of a field also stands there, until the checks no longer find any at it. */
  function tellFault(fault: Check, found: ComputedRef<Findings>, { say }: Voice) {
    if (typeof fault === 'object' && 'dialog' in fault) return void ask({ content: fault.dialog, showCancel: false })
    if (typeof fault === 'string' || !('at' in fault)) return say(fault)
    const { at, ...words } = fault
    faults[at] = { text: words.text }
    say(words)
    const stands = () => found.value.some(one => typeof one === 'object' && 'at' in one && one.at === at)
    stopWatching = scope.run(() => watch(stands, still => still || (faults[at] = undefined)))!
  }

  /** Whether he is still there to be asked, or to mend something; says so when not. */
  function isThere({ say }: Voice): boolean {
    if (!isOpen()) say(t('own.request.notSaved'))
    return isOpen()
  }
  /** Whether nothing speaks against it; says what does. */
  function passesChecks({ checks = () => [] }: Grounds, voice: Voice): boolean {
    const found = computed(checks)
    const fault = found.value.find(Boolean)
    if (fault && !isThere(voice)) return false
    clearFaults()
    if (fault) tellFault(fault, found, voice)
    return !fault
  }
  /** Whether nobody had to sign in since it was confirmed, where money or goods move; says so when not. */
  function isSameSession({ moves }: Grounds, session: SessionRecord, { say }: Voice): boolean {
    const isSame = !moves || session === agent.agent_info
    if (!isSame) say(t('own.request.notSent'))
    return isSame
  }

  /** One round: reads what there is, judges it, and asks the user, unless he has said yes to just that before. */
  async function agree(grounds: Grounds, change: Change, before?: Yes): Promise<Yes | undefined> {
    const began = performance.now()
    const now = await whatHolds(grounds, change)
    if (!now || !passesChecks(grounds, change)) return undefined
    const words = questionOf(grounds)
    const to = JSON.stringify([now, words])
    const session = before?.session ?? change.session
    if (!words || to === before?.to)
      return isSameSession(grounds, session, change) ? { to, session, holds: true } : undefined
    if (!isThere(change)) return undefined
    const since = performance.now()
    const content = before ? t('own.request.changedSince', [words.content]) : words.content
    // A second tap on the first question is no yes to this one, and who had to wait may be about to touch something else.
    if (before) saysByItself()
    else if (since - began > quickTap.within) comesByItself()
    if (!(await ask({ ...words, content }))) return undefined
    const holds = !grounds.renew || (!grounds.moves && performance.now() - since < staysTrue)
    return { to, session: agent.agent_info, holds }
  }

  /**
   * Hears when the user backs out of a change: he closes the popup in which he has confirmed it or, where money or goods move, leaves
   * the page, also for one that opens over it. Run what it gives back once it goes out.
   */
  function watchWayOut({ moves }: Grounds): { wayOut: AbortSignal; end: () => void } {
    const way = new AbortController()
    const leave = () => way.abort()
    const endPopup = onBackOut(() => isOnTop() && leave())
    if (moves) page.hidden.add(leave)
    return {
      wayOut: way.signal,
      end() {
        endPopup()
        page.hidden.delete(leave)
      },
    }
  }

  return {
    faults,
    fieldsHold,
    picturesCame: usePicturesCame(),
    /** Whether it may go out, by what holds by now; says why not. */
    async mayGoOut(grounds: Grounds, isMine: () => boolean, voice: Voice): Promise<boolean> {
      const { wayOut, end } = watchWayOut(grounds)
      const change = { ...voice, isMine, wayOut, session: agent.agent_info }
      let yes = await agree(grounds, change)
      while (yes && !yes.holds) yes = await agree(grounds, change, yes)
      end()
      if (wayOut.aborted && isMine()) voice.say({ text: t('own.request.cancelled'), duration: 4000 })
      return Boolean(yes) && !wayOut.aborted
    },
  }
}
