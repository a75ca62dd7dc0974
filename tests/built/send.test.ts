// Connections that break: browsers send the request again by themselves, which a server that has acted would take for another one.
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import { chromium, type Browser } from 'playwright-core'
import { transformWithOxc } from 'vite'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { findBrowser, quietFlags } from '../../scripts/browser.mjs'

const file = 'src/platform/send.ts'
const { code } = await transformWithOxc(readFileSync(file, 'utf8'), file)
const html = `<title>Shop</title><script type="module">${code}; Object.assign(window, { sendChange })</script>`

let browser: Browser
beforeAll(async () => {
  browser = await chromium.launch({ executablePath: findBrowser({ forTests: true }), args: quietFlags })
})
afterAll(() => browser?.close())

/** What becomes of the first payment, of whatever comes through a connection that has rested, and of the small file read then. */
type Case = {
  what: string
  reply?: 'lost' | 'odd'
  /** 'shared': over HTTP/2 there is only one connection, which the browser gives up after 10 s. */
  rested?: 'reset' | 'silent' | 'shared' | 'healthy' | 'refused' | 'unreachable'
  file?: 'elsewhere' | 'broken' | 'never'
  isOffline?: true
  done?: 0
  says?: string
}
it.concurrent.each<Case>([
  { what: 'is done once', reply: 'lost', says: 'TypeError' },
  { what: 'hears a reply of any status', reply: 'odd', says: '610 köper' },
  { what: 'goes through after a rest that has broken the connections', rested: 'reset' },
  { what: 'goes through where they have become silent', rested: 'silent' },
  { what: 'goes through where the only one has, once the browser has given it up', rested: 'shared' },
  { what: 'goes out where the small file lies on another host', rested: 'healthy', file: 'elsewhere' },
  { what: 'goes out where the small file can’t be read', rested: 'healthy', file: 'broken' },
  { what: 'goes out where the small file never comes', rested: 'healthy', file: 'never' },
  { what: 'goes out where the phone is wrong about being offline', rested: 'healthy', isOffline: true },
  { what: 'is not sent where the server refuses connections', rested: 'refused', done: 0, says: 'AbortError' },
  { what: 'is not sent where nothing replies', rested: 'unreachable', done: 0, says: 'AbortError' },
])('a payment $what', async ({ reply, rested, file, isOffline = false, done = 1, says = '200 köper' }) => {
  let paid = 0
  const known = new Set<Socket>()
  let isRested = false
  let givenUpAt = Infinity
  const server = createServer(({ url = '', socket }, response) => {
    const answer = (status = 200) =>
      response.writeHead(status, { 'Content-Type': 'text/html; charset=latin1' }).end(url === '/' ? html : 'köper')
    const breakOff = () => setTimeout(() => socket.resetAndDestroy(), 150)
    if (!isRested) known.add(socket)
    else if (rested === 'refused' || (rested === 'reset' && known.has(socket))) return breakOff()
    else if (rested === 'unreachable' || (rested === 'silent' && known.has(socket))) return
    else if (rested === 'shared' && Date.now() < givenUpAt) return setTimeout(answer, givenUpAt - Date.now())
    if (url === '/pay') {
      if (++paid > 1 || !reply) answer()
      else if (reply === 'odd') answer(610)
      else setTimeout(breakOff, 1000)
    } else if (!url.startsWith('/apk') || !file) answer()
    else if (file === 'elsewhere') response.writeHead(302, { Location: 'http://127.0.0.1:9' }).end()
    else if (file === 'broken') breakOff()
  }).listen(0, 'localhost')
  await once(server, 'listening')
  const page = await browser.newPage()
  await page.goto(`http://localhost:${(server.address() as AddressInfo).port}`)
  await page.evaluate(() => Promise.all([1, 2, 3].map(() => fetch('/').then(reply => reply.text()))))
  isRested = Boolean(rested)
  givenUpAt = Date.now() + 10_000
  const outcome = page.evaluate(
    async ([rest, isOffline]) => {
      if (isOffline) Object.defineProperty(navigator, 'onLine', { value: false })
      const { sendChange } = window as unknown as typeof import('../../src/platform/send')
      const { signal } = new AbortController()
      const change = { method: 'POST', headers: {}, body: 'sum=1', signal, heardAt: Date.now() - rest, again: false }
      return sendChange(`${location.origin}/pay`, change).then(
        async reply => `${reply.status} ${await reply.text()}`,
        (fault: Error) => fault.name,
      )
    },
    [rested ? 10_000 : 0, isOffline] as const,
  )
  expect([await outcome, paid]).toEqual([says, done])
  await page.close()
  server.close()
})
