// What a story asks of the browser itself.
import type { CDPSession, Page } from 'playwright-core'
import type { BrowserCommand } from 'vitest/node'

const sessions = new WeakMap<Page, Promise<CDPSession>>()
type Context = Parameters<BrowserCommand<[]>>[0]
function sessionOf({ page, context }: Context) {
  if (!sessions.has(page)) sessions.set(page, context.newCDPSession(page))
  return sessions.get(page)!
}

/**
 * A tap at a place of the browser's page: by a finger, or by a mouse, which takes a browser less time. With `TOUCH=1` all are by a
 * finger. Both steps go out together: to wait for each takes longer.
 */
export const press: BrowserCommand<[x: number, y: number, finger: boolean]> = async (browser, x, y, finger) => {
  const session = await sessionOf(browser)
  const button = { x, y, button: 'left', clickCount: 1 } as const
  await Promise.all(
    finger || process.env.TOUCH
      ? [
          session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] }),
          session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
        ]
      : [
          session.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...button }),
          session.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...button }),
        ],
  )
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
