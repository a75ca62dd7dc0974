import { inject, onBeforeUnmount, watch } from 'vue'
import type { Answer } from '@/api/operation'
import { entries, entryKey, type Entry } from '@/navigation/pageStack'
import OutdatedNote from './OutdatedNote.vue'

/** So many ms without a reply, and what shows is called old. */
const patience = 8000
/** Not every phone says that it has a network again: what found none is asked for after so many ms, then after twice as many. */
export const pauses = { first: 5000 }
const mostTries = 5

/** Asks once more. `byItself`: nobody has asked for it, so the user sees nothing of that until something comes. */
type Again = (byItself?: boolean) => unknown
interface Reading {
  page: Entry | undefined
  again: Again
  /** Why it is to be asked for again: there was no connection, the answer was no use, or none has come for long. */
  lacks: 'connection' | 'answer' | 'patience' | undefined
}
const readings = new Set<Reading>()

/** Asks again for what the page on screen lacks; the pages below do so when they show. */
function readAgain(why: readonly Reading['lacks'][]) {
  if (document.hidden) return
  for (const reading of readings)
    if (reading.lacks && why.includes(reading.lacks) && reading.page === entries.at(-1)) reading.again(true)
}

let tries = 0
let timer: ReturnType<typeof setTimeout> | undefined
function askIn(pause: number, why: readonly Reading['lacks'][]) {
  clearTimeout(timer)
  timer = setTimeout(() => {
    timer = undefined
    readAgain(why)
  }, pause)
}
/** For a story that begins: nothing that an earlier one has lost, or been told of, is asked for. */
export function forgetTries(): void {
  clearTimeout(timer)
  timer = undefined
  tries = 0
}
/** Several questions may fail at once: they count as one try, and wait for what comes sooner. */
function later() {
  if (!timer && tries < mostTries) askIn(pauses.first * 2 ** tries++, ['connection'])
}
/** There may be a connection again, which a phone may say several times in a second. */
function soon() {
  tries = 0
  askIn(300, ['connection', 'answer', 'patience'])
}
addEventListener('online', soon)
document.addEventListener('visibilitychange', soon)
watch(
  () => entries.at(-1),
  () => {
    tries = 0
    readAgain(['connection', 'answer'])
  },
)

/** Whether a question never reached the server, as far as the phone knows. */
export const isUnreached = ({ ok, lost, http }: Pick<Answer<unknown>, 'ok' | 'lost' | 'http'>): boolean =>
  !ok && lost === 'failed' && http === undefined

/**
 * Has what a page reads asked for by `again` when that has failed: as soon as the phone is online or the app is seen again. As long
 * as something older shows, the page says so below its title. Whatever asks the server and shows what it says calls `begin` and `end`.
 */
export function useUpToDate(again: Again) {
  const page = inject(entryKey, undefined)
  const mine: Reading = { page, again, lacks: undefined }
  readings.add(mine)
  let waiting: ReturnType<typeof setTimeout> | undefined
  function say(isOld: boolean) {
    if (!page) return
    page.note = OutdatedNote
    page.outdated[isOld && readings.has(mine) ? 'add' : 'delete'](again)
  }
  onBeforeUnmount(() => {
    readings.delete(mine)
    clearTimeout(waiting)
    say(false)
  })
  return {
    /** A question goes out. `isOld` tells whether something that was read before it shows. */
    begin(isOld: () => boolean, byItself: boolean) {
      if (!byItself) tries = 0
      mine.lacks = undefined
      if (!isOld()) say(false)
      clearTimeout(waiting)
      waiting = setTimeout(() => {
        mine.lacks = 'patience'
        if (isOld()) say(true)
      }, patience)
    },
    /** It has ended; without an answer, when nothing more is asked. */
    end(answer: Pick<Answer<unknown>, 'ok' | 'lost' | 'http' | 'isGone'> | undefined, isOld: boolean) {
      clearTimeout(waiting)
      const failed = answer && !answer.ok && !answer.isGone
      mine.lacks = failed ? (isUnreached(answer) ? 'connection' : 'answer') : undefined
      if (mine.lacks === 'connection') later()
      if (failed || !isOld) say(isOld)
    },
  }
}
