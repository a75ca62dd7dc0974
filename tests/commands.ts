// What a story asks of the browser itself.
import type { CDPSession, Page } from 'playwright-core'
import type { BrowserCommand } from 'vitest/node'

const sessions = new WeakMap<Page, Promise<CDPSession>>()
type Context = Parameters<BrowserCommand<[]>>[0]
function sessionOf({ page, context }: Context) {
  if (!sessions.has(page)) sessions.set(page, context.newCDPSession(page))
  return sessions.get(page)!
}

/** A finger's tap at a place of the browser's page. Both steps go out together: to wait for each takes longer. */
export const press: BrowserCommand<[x: number, y: number]> = async (browser, x, y) => {
  const session = await sessionOf(browser)
  await Promise.all([
    session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] }),
    session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
  ])
}

/** Where the fingers are at one moment, and how long nothing changes then. */
export interface Moment {
  fingers: { x: number; y: number }[]
  ms: number
  /** The phone has taken the fingers away. */
  taken?: boolean
}
const lastMoments = new WeakMap<Page, Moment>()

/** Fingers on the browser's page, one moment after the other, as a phone tells of them; without any they have left it. */
export const touch: BrowserCommand<[moments: Moment[]]> = async (browser, moments) => {
  const session = await sessionOf(browser)
  for (const moment of moments) {
    const { fingers, ms, taken } = moment
    const before = lastMoments.get(browser.page)?.fingers ?? []
    const more = fingers.length - before.length
    const type = taken ? 'touchCancel' : more < 0 ? 'touchEnd' : more ? 'touchStart' : 'touchMove'
    lastMoments.set(browser.page, moment)
    const points = (more < 0 ? before : fingers).map((at, id) => ({ ...at, id }))
    const touchPoints = taken ? [] : more < 0 ? points.slice(fingers.length) : points // an end names those that leave
    await session.send('Input.dispatchTouchEvent', { type, touchPoints })
    if (ms) await new Promise(resolve => setTimeout(resolve, ms))
  }
}
