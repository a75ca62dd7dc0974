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
import { markUnprompted, quickTap, markUnpromptedMessage } from '@/ui/overlay/lastTap'
import type { Notifier } from './outcome'
import type { Check, Findings, Preflight } from './saving'

/** How long a question may stay open, in ms, before its data is reloaded. Where money moves it always is. */
const staysTrue = 10_000

/** A change that hasn't been sent yet. */
interface Change extends Notifier {
  /** Whether the account is the same, and no later save has taken over. */
  isMine: () => boolean
  /** The session in which the user has confirmed it. */
  session: SessionRecord
  /** Aborted when the user cancels. */
  cancelled: AbortSignal
}
/** What the user has agreed to, and in which session. */
interface Agreement {
  to: string
  session: SessionRecord
  /** Fresh enough to be sent without another look. */
  holds: boolean
}

/**
 * What happens before a change is sent: reload, checks and confirmation. If the data changes meanwhile, the user is asked again.
 */
export function usePreflight(questionOf: (preflight: Preflight) => DialogWords | undefined) {
  const page = inject(entryKey)!
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
  const loading = useLoading()
  const fields = usePageFields()
  const scope = getCurrentScope()!
  /** The errors of the last checks, by field; for `FormRow`. */
  const faults = shallowReactive<Record<string, Fault | undefined>>({})

  /** Whether every field of the page is valid. Reports the first that isn't. */
  function fieldsHold({ say }: Notifier): boolean {
    const wrong = [...fields].find(field => !field.checkValidity())
    if (!wrong) return true
    say(wrong.validationMessage)
    void nextTick(() => wrong.focus()) // a tab that hides it has to switch first
    return false
  }

  /** Reloads the data. Undefined, after telling the user, if that fails or a field can't show it. */
  async function whatHolds({ renew, inTurn }: Preflight, change: Change): Promise<{ value?: unknown } | undefined> {
    if (!renew) return {}
    const { isMine, cancelled, say } = change
    const endLoading = inTurn ? undefined : loading(undefined, { mask: 'reads' })
    const asked = endable(renew)
    const backedOut = new Promise<undefined>(resolve => cancelled.addEventListener('abort', () => resolve(undefined)))
    const answer = await Promise.race([asked.answer, backedOut])
    endLoading?.()
    if (!answer) return void asked.end()
    if (!isMine()) return undefined
    if (!answer.ok && answer.lost !== 'signed out')
      say((!answer.lost && answer.msg) || t(answer.isGone ? 'own.request.gone' : 'own.request.notSaved'))
    await nextTick() // an invalid amount may have been loaded
    return answer.ok && fieldsHold(change) ? { value: answer.value } : undefined
  }

  let stopWatching = () => {}
  function clearFaults() {
    stopWatching()
    for (const field of Object.keys(faults)) faults[field] = undefined
  }
  /** Reports an error. It also shows at its field, if it has one, until the checks no longer find it. */
  function tellFault(fault: Check, found: ComputedRef<Findings>, { say }: Notifier) {
    if (typeof fault === 'object' && 'dialog' in fault) return void ask({ content: fault.dialog, showCancel: false })
    if (typeof fault === 'string' || !('at' in fault)) return say(fault)
    const { at, ...words } = fault
    faults[at] = { text: words.text }
    say(words)
    const stands = () => found.value.some(one => typeof one === 'object' && 'at' in one && one.at === at)
    stopWatching = scope.run(() => watch(stands, still => still || (faults[at] = undefined)))!
  }

  /** Whether the page is still open, to ask or to correct something. Tells the user if not. */
  function isThere({ say }: Notifier): boolean {
    if (!isOpen()) say(t('own.request.notSaved'))
    return isOpen()
  }
  /** Whether the checks pass. Reports the first error. */
  function passesChecks({ checks = () => [] }: Preflight, notifier: Notifier): boolean {
    const found = computed(checks)
    const fault = found.value.find(Boolean)
    if (fault && !isThere(notifier)) return false
    clearFaults()
    if (fault) tellFault(fault, found, notifier)
    return !fault
  }
  /** Whether the session is the one in which the user confirmed, if money or goods move. Tells him if not. */
  function isSameSession({ moves }: Preflight, session: SessionRecord, { say }: Notifier): boolean {
    const isSame = !moves || session === agent.agent_info
    if (!isSame) say(t('own.request.notSent'))
    return isSame
  }

  /** One round: reloads, checks, and asks unless the user has agreed to exactly this before. */
  async function agree(preflight: Preflight, change: Change, before?: Agreement): Promise<Agreement | undefined> {
    const began = performance.now()
    const now = await whatHolds(preflight, change)
    if (!now || !passesChecks(preflight, change)) return undefined
    const words = questionOf(preflight)
    const to = JSON.stringify([now, words])
    const session = before?.session ?? change.session
    if (!words || to === before?.to)
      return isSameSession(preflight, session, change) ? { to, session, holds: true } : undefined
    if (!isThere(change)) return undefined
    const since = performance.now()
    const content = before ? t('own.request.changedSince', [words.content]) : words.content
    // A double tap on the first question must not answer this one, and who had to wait may be about to tap something else.
    if (before) markUnpromptedMessage()
    else if (since - began > quickTap.within) markUnprompted()
    if (!(await ask({ ...words, content }))) return undefined
    const holds = !preflight.renew || (!preflight.moves && performance.now() - since < staysTrue)
    return { to, session: agent.agent_info, holds }
  }

  /**
   * Notices when the user cancels: he closes the popup in which he has confirmed or, where money or goods move, leaves the page,
   * even for one that opens over it. Call `end` once the change is sent.
   */
  function watchCancel({ moves }: Preflight): { cancelled: AbortSignal; end: () => void } {
    const cancel = new AbortController()
    const leave = () => cancel.abort()
    const endPopup = onBackOut(() => isOnTop() && leave())
    if (moves) page.hidden.add(leave)
    return {
      cancelled: cancel.signal,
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
    /** Whether the change may be sent. Tells the user why not. */
    async passesPreflight(preflight: Preflight, isMine: () => boolean, notifier: Notifier): Promise<boolean> {
      const { cancelled, end } = watchCancel(preflight)
      const change = { ...notifier, isMine, cancelled, session: agent.agent_info }
      let yes = await agree(preflight, change)
      while (yes && !yes.holds) yes = await agree(preflight, change, yes)
      end()
      if (cancelled.aborted && isMine()) notifier.say({ text: t('own.request.cancelled'), duration: 4000 })
      return Boolean(yes) && !cancelled.aborted
    },
  }
}
