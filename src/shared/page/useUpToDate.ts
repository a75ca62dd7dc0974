import { inject, onBeforeUnmount, watch } from 'vue'
import type { Answer } from '@/api/operation'
import { entries, entryKey, type Entry } from '@/navigation/pageStack'
import OutdatedNote from './OutdatedNote.vue'

/** After so many ms without a reply, what shows counts as stale. */
const patience = 8000
/** The delay of the first retry in ms; it doubles each time. Not every phone reports that it is online again. */
export const pauses = { first: 5000 }
const mostTries = 5

/** Loads again. `byItself`: in the background, invisible until something arrives. */
type Again = (byItself?: boolean) => unknown
interface Reading {
  page: Entry | undefined
  again: Again
  /** Why it needs a retry: no connection, a refusal or unusable reply, or no reply for long. */
  lacks: 'connection' | 'answer' | 'patience' | undefined
}
const readings = new Set<Reading>()

/** Retries the loads that the page on screen lacks. Pages below it retry once they are on screen. */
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
/** Resets the state between tests. */
export function forgetTries(): void {
  clearTimeout(timer)
  timer = undefined
  tries = 0
}
/** Schedules a retry. Requests that fail together share it. */
function later() {
  if (!timer && tries < mostTries) askIn(pauses.first * 2 ** tries++, ['connection'])
}
/** Retries at once, since there may be a connection. Debounced: phones may report it several times a second. */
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

/** Whether no reply came at all, as when the phone is offline. */
export const isUnreached = ({ ok, lost, http }: Pick<Answer<unknown>, 'ok' | 'lost' | 'http'>): boolean =>
  !ok && lost === 'failed' && http === undefined

/**
 * Retries failed loads by `again`, as soon as the phone is online or the app visible again. While stale data shows, the page says
 * so below its title. Call `begin` and `end` around each request whose result shows.
 */
export function useUpToDate(again: Again) {
  const page = inject(entryKey, undefined)
  const mine: Reading = { page, again, lacks: undefined }
  readings.add(mine)
  let waiting: ReturnType<typeof setTimeout> | undefined
  function say(isOld: boolean) {
    if (!page) return
    page.outdatedNote = OutdatedNote
    page.outdated[isOld && readings.has(mine) ? 'add' : 'delete'](again)
  }
  onBeforeUnmount(() => {
    readings.delete(mine)
    clearTimeout(waiting)
    say(false)
  })
  return {
    /** Call before a request. `isOld`: whether stale data shows. */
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
    /** Call after the request. Without an answer, nothing is retried. */
    end(answer: Pick<Answer<unknown>, 'ok' | 'lost' | 'http' | 'isGone'> | undefined, isOld: boolean) {
      clearTimeout(waiting)
      const failed = answer && !answer.ok && !answer.isGone
      mine.lacks = failed ? (isUnreached(answer) ? 'connection' : 'answer') : undefined
      if (mine.lacks === 'connection') later()
      if (failed || !isOld) say(isOld)
    },
  }
}
