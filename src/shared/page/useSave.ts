import { computed, inject, onBeforeUnmount, shallowReactive } from 'vue'
import { heldBack, type Answer } from '@/api/operation'
import { unrepeated } from '@/api/request'
import { listed, t } from '@/language'
import { entryKey, showAgain, useIsOpen, useOnTop, usePagePath } from '@/navigation/pageStack'
import { accountKey } from '@/session/agent'
import { checkOperatePermission } from '@/session/permission'
import { endToast, toast, useLoading } from '@/ui/notice'
import type { DialogWords } from '@/ui/overlay/dialog'
import { comesByItself, useLeave } from '@/ui/overlay/lastTap'
import { tell, voiceOf, type Voice } from './outcome'
import type { Grounds, Saved, Saver, Saving, Send } from './saving'
import { useConsent } from './useConsent'
import { useFate } from './useFate'

export { sayNotSent } from './outcome'
export type { May, Saved, Saver, Saving } from './saving'

interface Change {
  since: number
  ended: Promise<void>
}
/** What is being changed, by account and subject. */
const changing = shallowReactive(new Map<string, Change>())
/** For a story that begins: no earlier one is still saving. */
export const forgetSaves = (): void => changing.clear()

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
  const subject = () => JSON.stringify([accountKey(), ...(about ?? [path])])
  const maySave = computed(() => {
    if (typeof may === 'function') return may()
    const grants = typeof may === 'string' ? [may] : may
    return !grants.length || grants.some(checkOperatePermission)
  })
  /** What is changed, by its names: the machine of the page, then what it is of that. Several things at once mostly have none. */
  function namesOf({ called: row }: Grounds): string[] {
    const { machine_title, machine_code } = page.query
    const names = [machine_title || machine_code, row || called?.()]
    return names.filter((name): name is string => Boolean(name))
  }

  /** What was made and had no reply: it may exist. */
  const inDoubt = new Set<string>()
  const madeBy = ({ makes }: Grounds) => (typeof makes === 'object' ? makes.map(String) : makes ? [''] : [])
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

  const goesOut = form && useFate(form, subject, () => changing.has(subject()), notStored)

  /** Some popups close as it goes out, the others once it is done. Who has stepped back meanwhile may do so again. */
  const uncovers = () => isOnTop() && comesByItself()

  /** Sends it and tells what became of it, wherever the user is by then. */
  async function sendAndTell<T>(saving: Saving<T>, mine: string, voice: Voice): Promise<Saved<T>> {
    const { indicator, send, backAfter, backTo } = saving
    const says = typeof indicator === 'object' ? indicator.says : undefined
    const endLoading = indicator ? loading(says, { mask: indicator !== true }) : undefined
    let settle: ((isTaken: boolean) => void) | undefined
    uncovers()
    const isHeldBack = heldBack()
    let answer!: Answer<T>
    let isRepeated = false
    for (const request of [send].flat() as Send<T>[]) {
      const sent = madeBy(saving).length ? unrepeated(request) : request()
      settle ??= goesOut?.() // what goes out may have been completed just now
      answer = await sent
      isRepeated ||= Boolean(answer.isRepeated)
      if (!answer.ok || subject() !== mine) break
    }
    endLoading?.()
    if (subject() !== mine) return { done: false }
    const saved = tell(isRepeated ? { ...answer, isRepeated } : answer, isHeldBack(answer), saving, voice)
    if (saved.done || saved.unknown) {
      const made = madeBy(saving)
      if (saved.done || !made.length) settle?.(saved.done) // of something new, what the form reads tells nothing
      for (const one of made) inDoubt[saved.done ? 'delete' : 'add'](one) // a refusal says nothing of an earlier one
      uncovers()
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
    const isMine = () => subject() === mine
    const voice = voiceOf(isOnTop, listed(namesOf(saving)) || page.title.value)
    while (saving.inTurn && changing.has(mine)) await changing.get(mine)!.ended
    const other = changing.get(mine)
    // So much later it is no second tap: the user wants something else, and hears why nothing happens.
    if (other && performance.now() - other.since > 500) toast(t('own.request.stillSending'))
    if (other || !isMine() || !maySave.value || !fieldsHold(voice)) return { done: false }
    // A payout beside the form takes none of its pictures along, and a place that stores its own is no reason to wait.
    if (form && !saving.moves && !saving.inTurn && !picturesCame()) return { done: false }
    endToast() // what the last try came to
    let end = () => {}
    const change = { since: performance.now(), ended: new Promise<void>(resolve => (end = resolve)) }
    changing.set(mine, change)
    try {
      if (!(await mayGoOut(saving, isMine, voice))) return { done: false }
      change.since = performance.now()
      return await sendAndTell(saving, mine, voice)
    } finally {
      changing.delete(mine)
      end()
    }
  }
  return { busy: computed(() => changing.has(subject())), maySave, faults, save }
}
