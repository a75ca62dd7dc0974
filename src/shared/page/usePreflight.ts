import { computed, getCurrentScope, inject, nextTick, shallowReactive, watch, type ComputedRef } from 'vue'
import { abortable } from '@/api/request'
import { t } from '@/language'
import { entryKey, useIsOpen, useOnTop } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import type { Fault } from '@/ui/form/FormRow.vue'
import { usePageFields } from '@/ui/form/numberFault'
import { useLoading } from '@/ui/notice'
import { onPopupCancel } from '@/ui/overlay/popupCancel'
import { ask, type DialogWords } from '@/ui/overlay/dialog'
import { markUnprompted, tapLimits, markUnpromptedMessage } from '@/ui/overlay/lastTap'
import type { Notifier } from './outcome'
import type { Check, Findings, Preflight } from './saving'

/** If the user confirms within so many ms, the data isn't reloaded again. If money or goods move, it always is. */
const staysTrue = 10_000

/** A change that hasn't been sent yet. */
interface UnsentChange extends Notifier {
  /** Whether the account is still the same, and no later change has superseded this one. */
  isMine: () => boolean
  /** Aborted when the user cancels. */
  cancelled: AbortSignal
}

/** The steps before a change is sent: reload, checks and confirmation. */
export function usePreflight(questionOf: (preflight: Preflight) => DialogWords | undefined) {
  const page = inject(entryKey)!
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
  const loading = useLoading()
  const fields = usePageFields()
  const scope = getCurrentScope()!
  /** The error that the last checks found, by its field; for `FormRow`. */
  const faults = shallowReactive<Record<string, Fault | undefined>>({})

  /** Whether every number field of the page is valid. Reports the first that isn't. */
  function fieldsHold({ say }: Notifier): boolean {
    const wrong = [...fields].find(field => !field.checkValidity())
    if (!wrong) return true
    say(wrong.validationMessage)
    void nextTick(() => wrong.focus()) // after the field's tab or section has opened
    return false
  }

  /** Reloads the data. If that fails or makes a field invalid, tells the user and returns undefined. */
  async function reloadData({ reload, queued }: Preflight, change: UnsentChange) {
    if (!reload) return {}
    const { isMine, cancelled, say } = change
    const endLoading = queued ? undefined : loading(undefined, { mask: 'exceptBack' })
    const backedOut = new Promise<undefined>(resolve => cancelled.addEventListener('abort', () => resolve(undefined)))
    const asked = abortable(reload, { forChange: true })
    const answer = await Promise.race([asked.answer, backedOut])
    endLoading?.()
    if (!answer) return void asked.end()
    if (!isMine()) return undefined
    if (!answer.ok && answer.lost !== 'signed out') {
      const why = answer.isGone ? 'gone' : answer.lost === 'aborted' ? 'failed' : 'notSaved'
      say((!answer.lost && answer.msg) || t(`own.request.${why}`))
    }
    await nextTick() // an invalid amount may have been loaded
    return answer.ok && fieldsHold(change) ? { value: answer.value } : undefined
  }

  let stopWatching = () => {}
  function clearFaults() {
    stopWatching()
    for (const field of Object.keys(faults)) faults[field] = undefined
  }
  /** Reports an error, and shows it at its field until it is fixed. */
  function tellFault(fault: Check, found: ComputedRef<Findings>, { say }: Notifier) {
    if (typeof fault === 'object' && 'dialog' in fault) return void ask({ content: fault.dialog, showCancel: false })
    if (typeof fault === 'string' || !('at' in fault)) return say(fault)
    const { at, ...words } = fault
    faults[at] = { text: words.text }
    say(words)
    const stands = () => found.value.some(one => typeof one === 'object' && 'at' in one && one.at === at)
    stopWatching = scope.run(() => watch(stands, still => still || (faults[at] = undefined)))!
  }

  /** Whether the page is still open. If not, tells the user that nothing was saved. */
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

  /** Reloads, checks and asks, until the user has confirmed the current data. */
  async function isConfirmed(preflight: Preflight, change: UnsentChange): Promise<boolean> {
    const { reload, moves, queued } = preflight
    let session = agent.agent_info
    let confirmed: string | undefined
    for (;;) {
      const began = performance.now()
      const now = await reloadData(preflight, change)
      if (!now || !passesChecks(preflight, change)) return false
      const words = questionOf(preflight)
      const asked = JSON.stringify([now, words])
      if (!words || asked === confirmed) {
        const isSameSession = !moves || session === agent.agent_info
        if (!isSameSession) change.say(t('own.request.notSent'))
        return isSameSession
      }
      if (!isThere(change)) return false
      const since = performance.now()
      const content = confirmed ? t('own.request.changedSince', [words.content]) : words.content
      // A double tap on the first question must not answer the second. After a wait, the user may aim at something else.
      if (confirmed) markUnpromptedMessage()
      else if (queued || since - began > tapLimits.within) markUnprompted()
      if (!(await ask({ ...words, content }))) return false
      if (!reload || (!moves && performance.now() - since < staysTrue)) return true
      session = agent.agent_info
      confirmed = asked
    }
  }

  return {
    faults,
    fieldsHold,
    passesChecks,
    /**
     * Whether the change may be sent. If not, tells the user why. He can cancel it by closing a popup of the page or, if money or
     * goods move, by going back or opening another page.
     */
    async passesPreflight(preflight: Preflight, change: Omit<UnsentChange, 'cancelled'>): Promise<boolean> {
      const cancel = new AbortController()
      const leave = () => cancel.abort()
      const endPopup = onPopupCancel(() => isOnTop() && leave())
      if (preflight.moves) page.hidden.add(leave)
      const isReady = await isConfirmed(preflight, { ...change, cancelled: cancel.signal })
      endPopup()
      page.hidden.delete(leave)
      if (!cancel.signal.aborted) return isReady
      if (change.isMine()) change.say({ text: t('own.request.cancelled'), duration: 4000 })
      return false
    },
  }
}
