import { computed, inject, onBeforeUnmount, shallowReactive } from 'vue'
import { heldBack, type Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { listed, t } from '@/language'
import { pagesCovered } from '@/navigation/overlays'
import { entryKey, showAgain, useIsOpen, useOnTop, usePagePath } from '@/navigation/pageStack'
import { accountKey } from '@/session/agent'
import { checkOperatePermission } from '@/session/permission'
import { useLoading } from '@/ui/notice'
import type { DialogWords } from '@/ui/overlay/dialog'
import { useLeave } from '@/ui/overlay/lastTap'
import { tell, voiceOf, type Voice } from './outcome'
import type { Grounds, Saved, Saver, Saving, Send } from './saving'
import { useConsent } from './useConsent'
import { useFate } from './useFate'

export { sayNotSent } from './outcome'
export type { May, Saved, Saver, Saving } from './saving'

interface Change {
  since: number
  /** Until then it only reads and asks. */
  isSent: boolean
  ended: Promise<void>
}
/** What is being changed, by account and subject; of a page with several rows, each of them is one. */
const changing = shallowReactive(new Map<string, Change>())
/** For a story that begins: no earlier one is still saving. */
export const forgetSaves = (): void => changing.clear()

/** A name before what is said of it, which has to be seen, too. Names that begin alike mostly end differently. */
const inBrief = (name: string) => name.replace(/\s+/g, ' ').replace(/^(.{30}).{2,}(.{20})$/u, '$1…$2')

/**
 * Sends what a page changes, once at a time: every visit to the same page with the same query is busy meanwhile, also one that
 * began later. Who may not save sees no button (`maySave`). Nothing goes out while a field of the page holds what is no number.
 *
 * The outcome is told wherever the user is by then; when he has left the page, the one that he is on reads anew what it shows.
 * Another account that has signed in meanwhile neither waits nor hears of it.
 */
export function useSave({ form, about, called, notStored = 'own.request.notStored', may = [], changed }: Saver = {}) {
  const leave = useLeave()
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
  const left = new Promise<void>(resolve => onBeforeUnmount(resolve))
  const loading = useLoading()
  const path = usePagePath()
  const page = inject(entryKey)!
  const subject = (...row: Id[]) => JSON.stringify([accountKey(), ...(about ?? [path]), ...row.map(String)])
  const maySave = computed(() => {
    if (typeof may === 'function') return may()
    const grants = typeof may === 'string' ? [may] : may
    return !grants.length || grants.some(checkOperatePermission)
  })
  /** What is changed, by its names: the machine of the page, then what it is of that. Several things at once mostly have none. */
  function namesOf({ called: row }: Grounds): string[] {
    const { machine_title, machine_code } = page.query
    const names = [machine_title || machine_code, row || called?.()]
    return names.filter((name): name is string => Boolean(name?.trim()))
  }

  /** What was made and had no reply: it may exist. */
  const inDoubt = new Set<string>()
  function madeBy({ makes }: Grounds): string[] {
    if (typeof makes === 'object') return makes.map(String)
    return (typeof makes === 'function' ? makes() : makes) ? [''] : []
  }
  function questionOf(grounds: Grounds): DialogWords | undefined {
    const { question, danger } = grounds
    const own = typeof question === 'function' ? question() : question
    const words = madeBy(grounds).some(made => inDoubt.has(made)) ? t('own.request.makeAgain') : own
    return words
      ? {
          title: namesOf(grounds).at(-1) ?? '',
          ...(typeof words === 'string' ? { content: words } : words),
          ...(danger && { danger }),
        }
      : undefined
  }
  const { faults, fieldsHold, picturesCame, mayGoOut } = useConsent(questionOf)

  const subjectsOf = ({ rows }: Grounds) => rows?.map(row => subject(row)) ?? [subject()]
  /** Speaks of a change, or of what the page changes. */
  function voiceFor(saving: Grounds = {}, isClear?: () => boolean, subjects = subjectsOf(saving)) {
    const about = listed(namesOf(saving).map(inBrief)) || page.title.value
    return voiceOf(isOnTop, about, subjects.join(), inBrief(saving.called ?? ''), isClear)
  }

  const isChanging = () => changing.has(subject())
  const goesOut = form && useFate(form, subject, isChanging, notStored, words => voiceFor().say(words))

  /** Sends it and tells what became of it, wherever the user is by then. */
  async function sendAndTell<T>(saving: Saving<T>, change: Change, mine: string, voice: Voice): Promise<Saved<T>> {
    const { indicator, send, backAfter, backTo, inTurn } = saving
    const says = typeof indicator === 'object' ? indicator.says : undefined
    const isForm = (form || backAfter !== undefined) && !inTurn // what the user corrects meanwhile would not go out with it
    const mask = indicator === 'mask' || Boolean(says) || (isForm && 'reads')
    const endLoading = indicator || mask ? loading(says, { mask }) : undefined
    let settle: ((isTaken: boolean) => void) | undefined
    const made = madeBy(saving)
    const isHeldBack = heldBack()
    let answer!: Answer<T>
    for (const request of [send].flat() as Send<T>[]) {
      const sent = request()
      settle ??= goesOut?.() // what goes out may have been completed just now
      answer = await sent
      if (!answer.ok || subject() !== mine) break
    }
    endLoading?.()
    if (subject() !== mine) return { done: false }
    const saved = tell(answer, isHeldBack(answer), { ...saving, makes: made.length > 0 }, voice)
    if (saved.done || saved.unknown) {
      if (saved.done || !made.length) settle?.(saved.done) // of something new, what the form reads tells nothing
      for (const one of made) inDoubt[saved.done ? 'delete' : 'add'](one) // a refusal says nothing of an earlier one
      void changed?.()
    }
    if (!isOpen()) showAgain()
    else if (saved.done && backAfter !== undefined) {
      // Stays busy: nothing is sent twice on the way out, which the user may take by himself. Who taps again has been told.
      change.since = Infinity
      const endWay = loading(undefined, { mask: 'reads' })
      await Promise.race([left, new Promise(resolve => setTimeout(resolve, backAfter))])
      endWay()
      leave(undefined, backTo)
    }
    return saved
  }

  /** What the user has confirmed here last. Any other outcome says what it is about, and so does each while a sheet is open. */
  let latest: Change | undefined

  async function save<T>(saving: Saving<T>): Promise<Saved<T>> {
    const mine = subject()
    while (saving.inTurn && changing.has(mine)) await changing.get(mine)!.ended
    let end = () => {}
    const ended = new Promise<void>(resolve => (end = resolve))
    const change: Change = shallowReactive({ since: performance.now(), isSent: false, ended })
    const isClear = () => latest === change && !(change.isSent && pagesCovered.value)
    const voice = voiceFor(saving, isClear)
    /** What keeps it from going out is said of the page: the next time other rows may be marked. */
    const objection = voiceFor(saving, isClear, [subject()])
    const subjects = subjectsOf(saving)
    const isSecondTap = ({ since }: Change) => change.since - since <= 500
    const other = subjects.flatMap(one => changing.get(one) ?? []).find(one => one.isSent || isSecondTap(one))
    if (other && !isSecondTap(other)) voice.say(t('own.request.stillSending')) // he wants something else
    if (other || subject() !== mine || !maySave.value) return { done: false }
    latest = change
    if (!fieldsHold(objection)) return { done: false }
    // A payout beside the form takes none of its pictures along, and a place that stores its own is no reason to wait.
    if (form && !saving.moves && !saving.inTurn && !picturesCame()) return { done: false }
    for (const one of [objection, voice]) one.takeBack() // what the last try came to
    // Takes the place of what has only read so far, also for an earlier visit: that one is given up in silence.
    for (const one of subjects) changing.set(one, change)
    const isMine = () => subject() === mine && subjects.every(one => changing.get(one) === change)
    try {
      if (!(await mayGoOut(saving, isMine, objection)) || !isMine()) return { done: false }
      Object.assign(change, { since: performance.now(), isSent: true })
      return await sendAndTell(saving, change, mine, voice)
    } finally {
      for (const one of subjects) if (changing.get(one) === change) changing.delete(one)
      end()
    }
  }
  return { busy: computed(() => Boolean(changing.get(subject())?.isSent)), maySave, faults, save }
}
