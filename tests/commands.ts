// What a story asks of the browser itself.
import type { CDPSession, Page } from 'playwright-core'
import type { BrowserCommand } from 'vitest/node'

const sessions = new WeakMap<Page, Promise<CDPSession>>()

/** Presses and lets go at a place of the browser's page. The steps go out together: to wait for each takes longer. */
export const press: BrowserCommand<[x: number, y: number]> = async ({ page, context }, x, y) => {
  if (!sessions.has(page)) sessions.set(page, context.newCDPSession(page))
  const session = await sessions.get(page)!
  const button = { x, y, button: 'left', clickCount: 1 } as const
  await Promise.all([
    session.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...button }),
    session.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...button }),
  ])
}
