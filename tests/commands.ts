// Commands that tests send to the browser itself.
import type { CDPSession, Page } from 'playwright-core'
import type { BrowserCommand } from 'vitest/node'

const sessions = new WeakMap<Page, Promise<CDPSession>>()
type Context = Parameters<BrowserCommand<[]>>[0]
function sessionOf({ page, context }: Context) {
  if (!sessions.has(page)) sessions.set(page, context.newCDPSession(page))
  return sessions.get(page)!
}

/** Taps with a finger, or with the mouse, which is faster. With `TOUCH=1`, every tap is by finger. */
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

export interface Moment {
  fingers: { x: number; y: number }[]
  /** The pause after this moment. */
  ms: number
  /** The phone has cancelled the touch. */
  isCancelled?: boolean
}
const lastMoments = new WeakMap<Page, Moment>()

/** Sends each moment as a touch event. Without fingers, the touch ends. */
export const touch: BrowserCommand<[moments: Moment[]]> = async (browser, moments) => {
  const session = await sessionOf(browser)
  for (const moment of moments) {
    const { fingers, ms, isCancelled } = moment
    const before = lastMoments.get(browser.page)?.fingers ?? []
    const more = fingers.length - before.length
    const type = isCancelled ? 'touchCancel' : more < 0 ? 'touchEnd' : more ? 'touchStart' : 'touchMove'
    lastMoments.set(browser.page, moment)
    const points = (more < 0 ? before : fingers).map((at, id) => ({ ...at, id }))
    const touchPoints = isCancelled ? [] : more < 0 ? points.slice(fingers.length) : points // `touchEnd` lists the lifted fingers
    await session.send('Input.dispatchTouchEvent', { type, touchPoints })
    if (ms) await new Promise(resolve => setTimeout(resolve, ms))
  }
}
