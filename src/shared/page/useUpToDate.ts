import { inject, onBeforeUnmount, watch } from 'vue'
import type { Answer } from '@/api/operation'
import { entries, entryKey, type Entry } from '@/navigation/pageStack'
import OutdatedNote from './OutdatedNote.vue'

/** After so many ms without a reply, the data on screen counts as stale. */
const patience = 8000
/** Without a connection, the first retry follows after so many ms. Each further pause is twice as long. */
export const pauses = { first: 5000 }
/** After so many of these retries, the app waits for the user or for a connection. */
const mostTries = 5

/** Reloads data. `byItself`: in the background, so the screen changes only when new data arrives. */
type Again = (byItself?: boolean) => unknown
interface Reading {
  page: Entry | undefined
  again: Again
  /** Why it needs a retry. 'answer': a refusal or an unusable reply; 'patience': still no reply after `patience` ms. */
  lacks: 'connection' | 'answer' | 'patience' | undefined
}
const readings = new Set<Reading>()

/** Retries the top page's loads that need it for one of these reasons. */
function retryNow(why: readonly Reading['lacks'][]) {
  if (document.hidden) return
  for (const reading of readings)
    if (reading.lacks && why.includes(reading.lacks) && reading.page === entries.at(-1)) reading.again(true)
}

let tries = 0
let timer: ReturnType<typeof setTimeout> | undefined
function retryIn(pause: number, why: readonly Reading['lacks'][]) {
  clearTimeout(timer)
  timer = setTimeout(() => {
    timer = undefined
    retryNow(why)
  }, pause)
}
/** Resets the state between tests. */
export function forgetTries(): void {
  clearTimeout(timer)
  timer = undefined
  tries = 0
}
/** Schedules a retry, since not every phone reports that it is online again. Requests that fail together share it. */
function retryLater() {
  if (!timer && tries < mostTries) retryIn(pauses.first * 2 ** tries++, ['connection'])
}
/** Retries after 0.3 s, since phones may report a connection several times in a row. */
function retrySoon() {
  tries = 0
  retryIn(300, ['connection', 'answer', 'patience'])
}
addEventListener('online', retrySoon)
document.addEventListener('visibilitychange', retrySoon)
watch(
  () => entries.at(-1),
  () => {
    tries = 0
    retryNow(['connection', 'answer'])
  },
)

/** Whether no reply came at all, as when the phone is offline. */
export const isUnreached = ({ ok, lost, http }: Pick<Answer<unknown>, 'ok' | 'lost' | 'http'>): boolean =>
  !ok && lost === 'failed' && http === undefined

/**
 * Calls `again` after a failed load, for example once the phone is online. While the data on screen is stale, the page says so
 * below its title. Call `begin` before each load, and `end` after it.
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
    /** `isOld`: whether the screen still shows older data. */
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
    /** `answer`: undefined if nothing has to be retried. */
    end(answer: Pick<Answer<unknown>, 'ok' | 'lost' | 'http' | 'isGone'> | undefined, isOld: boolean) {
      clearTimeout(waiting)
      const failed = answer && !answer.ok && !answer.isGone
      mine.lacks = failed ? (isUnreached(answer) ? 'connection' : 'answer') : undefined
      if (mine.lacks === 'connection') retryLater()
      if (failed || !isOld) say(isOld)
    },
  }
}
