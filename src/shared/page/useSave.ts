import { computed, inject, onBeforeUnmount, shallowReactive } from 'vue'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { listed, t } from '@/language'
import { pagesCovered } from '@/navigation/overlays'
import { entryKey, refreshTopPage, useIsOpen, useOnTop, usePagePath } from '@/navigation/pageStack'
import { accountKey } from '@/session/agent'
import { checkOperatePermission } from '@/session/permission'
import { useLoading } from '@/ui/notice'
import { useUploadCheck } from '@/ui/pending'
import type { DialogWords } from '@/ui/overlay/dialog'
import { useLeave } from '@/ui/overlay/lastTap'
import { notifierFor, tell, type Notifier } from './outcome'
import type { Preflight, Saved, Saver, Saving } from './saving'
import { useLostReply } from './useLostReply'
import { usePreflight } from './usePreflight'

export { sayNotSent } from './outcome'
export type { May, Saved, Saver, Saving } from './saving'

interface OngoingChange {
  /** When the change began or, later, was sent. Another one soon after is a double tap. */
  since: number
  /** False while the data reloads and the user is asked. */
  isSent: boolean
  ended: Promise<void>
}
/** Changes in progress. Their keys, made by `subject`, identify the account and the page or row. */
const changing = shallowReactive(new Map<string, OngoingChange>())
/** Resets the state between tests. */
export const forgetSaves = (): void => changing.clear()

/** Shortens a long name in the middle, since similar names mostly differ at the end. */
const inBrief = (name: string) => name.replace(/\s+/g, ' ').replace(/^(.{30}).{2,}(.{20})$/u, '$1…$2')

/**
 * Sends a page's changes, one at a time; only its form, its other actions and different `rows` are changed in parallel. While a
 * change without `rows` is being sent, the page is `busy`, even if it is closed and opened again. Show the button only if `maySave`.
 * Nothing is sent while a number field is invalid.
 *
 * The outcome shows wherever the user is by then, unless another account has signed in. If he has left the page, his current one
 * reloads.
 */
export function useSave({ form, record, called, notStored = 'own.request.notStored', may = [], changed }: Saver = {}) {
  const leave = useLeave()
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
  const left = new Promise<void>(resolve => onBeforeUnmount(resolve))
  const loading = useLoading()
  const path = usePagePath()
  const page = inject(entryKey)!
  const subject = (...row: Id[]) =>
    JSON.stringify([accountKey(), ...(record ?? [path, Boolean(form)]), ...row.map(String)])
  const maySave = computed(() => {
    if (typeof may === 'function') return may()
    const grants = typeof may === 'string' ? [may] : may
    return !grants.length || grants.some(checkOperatePermission)
  })
  /** The names of what is changed: the machine, then its part, such as a lane. */
  function namesOf({ called: row }: Preflight): string[] {
    const { machine_title, machine_code } = page.query
    const names = [machine_title || machine_code, row || called?.()]
    return names.filter((name): name is string => Boolean(name?.trim()))
  }

  /** The ids or titles in `creates` for which a record may exist after a lost reply. '' stands for a single record. */
  const inDoubt = new Set<string>()
  function madeBy({ creates }: Preflight): string[] {
    if (typeof creates === 'object') return creates.map(String)
    return (typeof creates === 'function' ? creates() : creates) ? [''] : []
  }
  function questionOf(preflight: Preflight): DialogWords | undefined {
    const { question, danger } = preflight
    const own = typeof question === 'function' ? question() : question
    const words = madeBy(preflight).some(made => inDoubt.has(made)) ? t('own.request.makeAgain') : own
    return words
      ? {
          title: namesOf(preflight).at(-1) ?? '',
          ...(typeof words === 'string' ? { content: words } : words),
          ...(danger && { danger }),
        }
      : undefined
  }
  const { faults, fieldsHold, passesChecks, passesPreflight } = usePreflight(questionOf)
  const checkUploads = useUploadCheck()

  const subjectsOf = ({ rows }: Preflight) => rows?.map(row => subject(row)) ?? [subject()]
  /** The notifier for a change, or for the page. */
  function notifierOf(saving: Preflight = {}, isClear?: () => boolean, subjects = subjectsOf(saving)) {
    const fullName = listed(namesOf(saving).map(inBrief)) || page.title.value
    return notifierFor(isOnTop, fullName, subjects.join(), inBrief(saving.called ?? ''), isClear)
  }

  const isChanging = () => changing.has(subject())
  const trackSend = form && useLostReply(form, subject, isChanging, notStored, words => notifierOf().say(words))

  async function sendAndTell<T>(saving: Saving<T>, change: OngoingChange, notifier: Notifier): Promise<Saved<T>> {
    const { indicator, send, backAfter, backTo, queued } = saving
    const mine = subject()
    const says = typeof indicator === 'object' ? indicator.says : undefined
    const isForm = (form || backAfter !== undefined) && !queued // blocks the page: edits made meanwhile would not be sent
    const mask = indicator === 'mask' || Boolean(says) || (isForm && 'exceptBack')
    const endLoading = indicator || mask ? loading(says, { mask }) : undefined
    let settle: ((isAccepted: boolean) => void) | undefined
    const made = madeBy(saving)
    let answer!: Answer<T>
    for (const request of typeof send === 'function' ? [send] : send) {
      const sent = request()
      settle ??= trackSend?.() // building the request may have changed the form
      answer = await sent
      if (!answer.ok || subject() !== mine) break
    }
    endLoading?.()
    if (subject() !== mine) return { done: false }
    const saved = tell(answer, { ...saving, creates: made.length > 0 }, notifier)
    if (saved.done || saved.unknown) {
      if (saved.done || !made.length) settle?.(saved.done) // no reload shows whether a record was created
      // A refusal leaves `inDoubt` as it is: an earlier attempt may have created the record.
      for (const one of made) inDoubt[saved.done ? 'delete' : 'add'](one)
      void changed?.()
    }
    if (!isOpen()) refreshTopPage()
    else if (saved.done && backAfter !== undefined) {
      // Until the page has closed, any further tap counts as a double tap: it sends nothing, and shows no message.
      change.since = Infinity
      const endWay = loading(undefined, { mask: 'exceptBack' })
      await Promise.race([left, new Promise(resolve => setTimeout(resolve, backAfter))])
      endWay()
      leave(undefined, backTo)
    }
    return saved
  }

  /** The page's latest change. Messages about earlier ones name their row, and so do outcomes while an overlay is open. */
  let latest: OngoingChange | undefined

  async function save<T>(saving: Saving<T>): Promise<Saved<T>> {
    const mine = subject()
    while (saving.queued && changing.has(mine)) await changing.get(mine)!.ended
    let end = () => {}
    const ended = new Promise<void>(resolve => (end = resolve))
    const change: OngoingChange = shallowReactive({ since: performance.now(), isSent: false, ended })
    const isClear = () => latest === change && !(change.isSent && pagesCovered.value)
    const notifier = notifierOf(saving, isClear)
    /** For errors before sending. The next attempt replaces them, even if other rows are selected by then. */
    const pageNotifier = notifierOf(saving, isClear, [subject()])
    const subjects = subjectsOf(saving)
    const isSecondTap = ({ since }: OngoingChange) => change.since - since <= 500
    const other = subjects.flatMap(one => changing.get(one) ?? []).find(one => one.isSent || isSecondTap(one))
    if (other && !isSecondTap(other)) notifier.say(t('own.request.stillSending'))
    if (other || subject() !== mine || !maySave.value) return { done: false }
    latest = change
    if (!fieldsHold(pageNotifier)) return { done: false }
    // The page's pictures must be uploaded first. Changes that move money don't need them. A `queued` change has uploaded its own.
    if (form && !saving.moves && !saving.queued && !checkUploads()) return { done: false }
    if (!passesChecks(saving, pageNotifier)) return { done: false }
    for (const one of [pageNotifier, notifier]) one.retract() // messages of the last attempt
    // Supersedes changes that haven't been sent yet, even of an earlier visit: the page that the user confirmed last is stored.
    for (const one of subjects) changing.set(one, change)
    const isMine = () => subject() === mine && subjects.every(one => changing.get(one) === change)
    try {
      if (!(await passesPreflight(saving, { ...pageNotifier, isMine })) || !isMine()) return { done: false }
      Object.assign(change, { since: performance.now(), isSent: true })
      return await sendAndTell(saving, change, notifier)
    } finally {
      for (const one of subjects) if (changing.get(one) === change) changing.delete(one)
      end()
    }
  }
  return { busy: computed(() => Boolean(changing.get(subject())?.isSent)), maySave, faults, save }
}
