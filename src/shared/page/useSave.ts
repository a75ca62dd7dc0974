import { computed, getCurrentScope, nextTick, onBeforeUnmount, shallowReactive, watch, type ComputedRef } from 'vue'
import { heldBack, whyLost, type Answer } from '@/api/operation'
import { t } from '@/language'
import { showAgain, useIsOpen, usePagePath } from '@/navigation/pageStack'
import type { PageAddress } from '@/navigation/pages'
import { accountKey, agent } from '@/session/agent'
import type { Grant } from '@/session/menuTable'
import { checkOperatePermission } from '@/session/permission'
import type { Fault } from '@/ui/form/FormRow.vue'
import { usePageFields } from '@/ui/form/numberFault'
import { ask, type DialogWords } from '@/ui/overlay/dialog'
import { comesByItself, uncoversByItself, useLeave } from '@/ui/overlay/lastTap'
import { endToast, toast, useLoading } from '@/ui/notice'
import type { SavedForm } from './useForm'

type Words = string | { text: string; icon?: 'success' | 'error'; duration?: number }
/**
 * `at` names the field that the words are about: they also show there, by `faults`, until the mistake is mended. What takes long
 * to read is said in a `dialog`.
 */
type Check = Words | { text: string; duration?: number; at: string } | { dialog: string }
type Findings = readonly (Check | false | undefined)[]
type Question = string | DialogWords | undefined
type Send<T> = () => Promise<Answer<T>>

export interface Saving<T> {
  /**
   * Reads what holds by now. Checks and question speak of that; when it can't be read, nothing is sent. What it gives is read once
   * more after the answer to a question, and asked about anew when it has changed.
   */
  renew?: () => Promise<Answer<unknown>>
  /** What keeps it from being sent, in the order of the page: the first text that applies is said. */
  checks?: () => Findings
  /** Is asked before it is sent; a function, where it speaks of what was read. */
  question?: Question | (() => Question)
  /** It deletes or stops something. */
  danger?: boolean
  /** Shows the loading indicator; "mask" lets nothing be touched meanwhile, and neither does one that says what is done. */
  indicator?: boolean | 'mask' | { says: string }
  /** Several requests go out one after the other, until one fails. */
  send: Send<T> | readonly Send<T>[]
  /** Said on success; a function gets what came. */
  done?: Words | ((value: T) => Words)
  /** Said when the server refuses; without it the server's own words. A function gets those, and may show them itself. */
  refused?: Words | ((msg: string) => Words | undefined)
  /** Said when no reply came: it may have happened all the same, so nobody is told to try again. */
  unknown?: string | ((answer: Answer<T>) => string)
  /**
   * Money or goods move: that no reply came is said in a dialog, which stays until it is tapped, and nothing goes out that was
   * confirmed before the user had to sign in again.
   */
  moves?: boolean
  /** Goes back so many milliseconds after a success. */
  backAfter?: number
  /** Goes back to this page, where it is open, and not only to the one before. */
  backTo?: PageAddress
  /** It makes something new. When no reply came, the first may exist: another try is asked about. */
  makes?: boolean
  /** Waits for a change that is on its way, where others are ignored, and reads in silence: for pages that keep each step by itself. */
  inTurn?: boolean
}

/** What became of it; `unknown` says that no reply came, so the page has to read anew what holds. */
export type Saved<T> =
  { done: true; value: T; unknown?: undefined } | { done: false; value?: undefined; unknown?: true }

/** Who saves: whoever holds one of these rights or pages of the menu, or who passes the check. */
export type May = Grant | readonly Grant[] | (() => boolean)

interface Change {
  since: number
  ended: Promise<void>
}
/** So long may a question stand, in ms, until what it speaks of is read again. Where money moves it always is. */
const staysTrue = 10_000
/** What is being changed, by account and subject. */
const changing = shallowReactive(new Map<string, Change>())
/** For a story that begins: no earlier one is still saving. */
export const forgetSaves = (): void => changing.clear()

function say(words: Words | undefined, icon?: 'success') {
  if (!words) return
  const { text, ...look } = typeof words === 'string' ? { text: words, ...(icon && { icon }) } : words
  toast(text, { duration: 2000, ...look })
}

/** Says that nothing was sent, since the session had ended: once the same account has signed in again. */
export function sayNotSent(): void {
  const account = accountKey()
  const tellAccount = () => void (accountKey() === account && say(t('own.request.notSent')))
  if (agent.agent_info.token) tellAccount()
  else watch(() => agent.agent_info.token, tellAccount, { once: true })
}

/** `isHere`: nothing has left the phone. Where money moves that isn't said: whoever is wrong about it pays twice. */
function tell<T>(answer: Answer<T>, isHere: boolean, { done, refused, unknown, moves, makes }: Saving<T>): Saved<T> {
  if (answer.ok) {
    say(typeof done === 'function' ? done(answer.value) : done, 'success')
    return { done: true, value: answer.value }
  }
  if (answer.lost === 'signed out') {
    // He has been told to sign in. Where money moves he comes back to a page that may look as if it had.
    if (moves || agent.agent_info.token) sayNotSent()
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
    if (moves) void ask({ content: text, showCancel: false }, { stays: true })
    else say({ text, duration: 4000 })
    return { done: false, unknown: true }
  }
  say(typeof refused === 'function' ? refused(answer.msg) : (refused ?? (answer.msg || t('tips.operateError'))))
  return { done: false }
}

/** Who changes what, and on what grounds. */
export interface Saver {
  /** Where the user has typed what goes out. */
  form?: SavedForm | undefined
  /** What is changed, where several addresses lead to it. */
  about?: readonly (string | number)[] | undefined
  /** Everybody, when it is left out. */
  may?: May | undefined
  /** Runs when something was changed, or when no reply came and nobody knows: what the page shows is read anew. */
  changed?: () => unknown
}

/**
 * Sends what a page changes, once at a time: every visit to the same page with the same query is busy meanwhile, also one that
 * began later. Who may not save sees no button (`maySave`). Nothing goes out while a field of the page holds what is no number.
 *
 * The outcome is told wherever the user is by then; when he has left the page, the one that he is on reads anew what it shows.
 * Another account that has signed in meanwhile neither waits nor hears of it.
 */
export function useSave({ form, about, may = [], changed }: Saver = {}) {
  const leave = useLeave()
  const isOpen = useIsOpen()
  const left = new Promise<void>(resolve => onBeforeUnmount(resolve))
  const loading = useLoading()
  const fields = usePageFields()
  const path = usePagePath()
  const subject = () => JSON.stringify([accountKey(), ...(about ?? [path])])
  /** What the last checks found, by field; for `FormRow`. */
  const faults = shallowReactive<Record<string, Fault | undefined>>({})
  const maySave = computed(() => {
    if (typeof may === 'function') return may()
    const grants = typeof may === 'string' ? [may] : may
    return !grants.length || grants.some(checkOperatePermission)
  })

  /** Whether each field of the page holds what it can hold; says which one doesn't. */
  function fieldsHold(): boolean {
    const wrong = [...fields].find(field => !field.checkValidity())
    if (!wrong) return true
    say(wrong.validationMessage)
    void nextTick(() => wrong.focus()) // what hides it hears of it first
    return false
  }

  /** Reads what holds by now, and gives it where that came and the fields can show it; says so when not. */
  async function readAnew(
    renew: () => Promise<Answer<unknown>>,
    mine: string,
    silent = false,
  ): Promise<{ value: unknown } | undefined> {
    const endLoading = silent ? undefined : loading(undefined, { mask: true })
    const answer = await renew()
    endLoading?.()
    if (subject() !== mine) return undefined
    if (!answer.ok && answer.lost !== 'signed out')
      say((!answer.lost && answer.msg) || t(answer.isGone ? 'own.request.gone' : 'own.request.notSaved'))
    await nextTick() // an amount may have come that is no plain number
    return answer.ok && fieldsHold() ? { value: answer.value } : undefined
  }

  const scope = getCurrentScope()!
  let stopWatching = () => {}
  function clearFaults() {
    stopWatching()
    for (const field of Object.keys(faults)) faults[field] = undefined
  }
  /** Says the fault; one of a field also stands there, until the checks no longer find any at it. */
  function tellFault(fault: Check, found: ComputedRef<Findings>) {
    if (typeof fault === 'object' && 'dialog' in fault) return void ask({ content: fault.dialog, showCancel: false })
    if (typeof fault === 'string' || !('at' in fault)) return say(fault)
    const { at, ...words } = fault
    faults[at] = { text: words.text }
    say(words)
    const stands = () => found.value.some(one => typeof one === 'object' && 'at' in one && one.at === at)
    stopWatching = scope.run(() => watch(stands, still => still || (faults[at] = undefined)))!
  }

  /** Something new was sent, and no reply came. */
  let mayExist = false
  /** What the user is asked before it is sent. */
  function questionOf<T>({ question, danger, makes }: Saving<T>): DialogWords | undefined {
    const own = typeof question === 'function' ? question() : question
    const words = makes && mayExist ? t('own.request.makeAgain') : own
    return words
      ? { ...(typeof words === 'string' ? { content: words } : words), ...(danger && { danger }) }
      : undefined
  }

  /** Whether it may go out, by what holds by now: nothing speaks against it, and the user has said yes to just that. */
  async function mayGoOut<T>(saving: Saving<T>, mine: string): Promise<boolean> {
    const { renew, moves, inTurn } = saving
    /** When the user last confirmed it, and what he knew then. */
    let session = agent.agent_info
    let known: string | undefined
    for (;;) {
      const now = renew && (await readAnew(renew, mine, inTurn))
      if (renew && !now) return false
      const found = computed(saving.checks ?? (() => []))
      const fault = found.value.find(Boolean)
      const words = fault ? undefined : questionOf(saving)
      const holds = JSON.stringify([now, words])
      const asks = words && holds !== known
      if ((fault || asks) && !isOpen()) {
        toast(t('own.request.notSaved')) // he has left meanwhile: nobody can be asked, or mend anything
        return false
      }
      clearFaults()
      if (fault) {
        tellFault(fault, found)
        return false
      }
      if (!asks) {
        const isSame = !moves || session === agent.agent_info
        if (!isSame) say(t('own.request.notSent'))
        return isSame
      }
      const since = performance.now()
      const content = known ? t('own.request.changedSince', [words.content]) : words.content
      if (known) comesByItself() // a second tap on the first question is no yes to this one
      if (!(await ask({ ...words, content }))) return false
      if (!renew || (!moves && performance.now() - since < staysTrue)) return true
      session = agent.agent_info
      known = holds
    }
  }

  /** Sends it and tells what became of it, wherever the user is by then. */
  async function sendAndTell<T>(saving: Saving<T>, mine: string): Promise<Saved<T>> {
    const { indicator, send, makes, backAfter, backTo } = saving
    const says = typeof indicator === 'object' ? indicator.says : undefined
    const endLoading = indicator ? loading(says, { mask: indicator !== true }) : undefined
    const settle = form?.goesOut()
    uncoversByItself() // some popups close as it goes out, the others once it is done
    const isHeldBack = heldBack()
    let answer!: Answer<T>
    for (const request of [send].flat() as Send<T>[]) {
      answer = await request()
      if (!answer.ok || subject() !== mine) break
    }
    endLoading?.()
    if (subject() !== mine) return { done: false }
    if (answer.ok) settle?.()
    const saved = tell(answer, isHeldBack(answer), saving)
    if (makes && (saved.done || saved.unknown)) mayExist = !saved.done // a refusal says nothing of an earlier one
    if (saved.done || saved.unknown) {
      uncoversByItself()
      void changed?.()
    }
    if (!isOpen()) showAgain()
    else if (saved.done && backAfter !== undefined) {
      // Stays busy: nothing is sent twice on the way out, which the user may take by himself. Who taps again has been told.
      changing.get(mine)!.since = Infinity
      await Promise.race([left, new Promise(resolve => setTimeout(resolve, backAfter))])
      leave(undefined, backTo)
    }
    return saved
  }

  async function save<T>(saving: Saving<T>): Promise<Saved<T>> {
    const mine = subject()
    while (saving.inTurn && changing.has(mine)) await changing.get(mine)!.ended
    const other = changing.get(mine)
    // So much later it is no second tap: the user wants something else, and hears why nothing happens.
    if (other && performance.now() - other.since > 500) toast(t('own.request.stillSending'))
    if (other || subject() !== mine || !maySave.value || !fieldsHold()) return { done: false }
    endToast() // what the last try came to
    let end = () => {}
    const change = { since: performance.now(), ended: new Promise<void>(resolve => (end = resolve)) }
    changing.set(mine, change)
    try {
      if (!(await mayGoOut(saving, mine))) return { done: false }
      change.since = performance.now()
      return await sendAndTell(saving, mine)
    } finally {
      changing.delete(mine)
      end()
    }
  }
  return { busy: computed(() => changing.has(subject())), maySave, faults, save }
}
