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
const html = `<title>Shop</title><script type="module">${code}; Object.assign(window, { sendOnce })</script>`

let browser: Browser
beforeAll(async () => {
  browser = await chromium.launch({ executablePath: findBrowser({ forTests: true }), args: quietFlags })
})
afterAll(() => browser?.close())

/** What becomes of the first payment that the server has taken, and of whatever comes through a connection that has rested. */
type Case = {
  what: string
  reply?: 'late' | 'lost'
  rested?: 'reset' | 'silent' | 'unreachable'
  keepsFiles?: false
  done: number
  says: string
}
it.concurrent.each<Case>([
  { what: 'is done once', reply: 'lost', done: 1, says: 'TypeError' },
  {
    what: 'is known to be repeated where nothing can be kept',
    reply: 'lost',
    keepsFiles: false,
    done: 2,
    says: 'twice',
  },
  {
    what: 'is not said to be repeated when the reply is late',
    reply: 'late',
    keepsFiles: false,
    done: 1,
    says: 'köper',
  },
  { what: 'goes through after a rest that has broken the connections', rested: 'reset', done: 1, says: 'köper' },
  { what: 'goes through where they have become silent', rested: 'silent', done: 1, says: 'köper' },
  { what: 'is not sent where nobody answers any more', rested: 'unreachable', done: 0, says: 'AbortError' },
])('a payment $what', async ({ reply, rested, keepsFiles = true, done, says }) => {
  let paid = 0
  const known = new Set<Socket>()
  let isRested = false
  const server = createServer(({ method, url, socket }, response) => {
    if (method === 'HEAD') return // as some gateways do
    const answer = () =>
      response.setHeader('Content-Type', 'text/html; charset=latin1').end(url === '/' ? html : 'köper')
    if (isRested && (known.has(socket) || rested === 'unreachable')) {
      if (rested !== 'silent') setTimeout(() => socket.resetAndDestroy(), 150)
    } else if (url !== '/pay' || ++paid > 1 || !reply) answer()
    else setTimeout(() => (reply === 'lost' ? socket.resetAndDestroy() : answer()), 1000)
    if (!isRested) known.add(socket)
  }).listen(0, 'localhost')
  await once(server, 'listening')
  const page = await browser.newPage()
  await page.goto(`http://localhost:${(server.address() as AddressInfo).port}`)
  await page.evaluate(() => Promise.all([1, 2, 3].map(() => fetch('/').then(reply => reply.text()))))
  isRested = Boolean(rested)
  const outcome = page.evaluate(
    async ([keepsFiles, rest]) => {
      if (!keepsFiles) Object.defineProperty(navigator.storage, 'getDirectory', { value: undefined })
      const { sendOnce } = window as unknown as typeof import('../../src/platform/send')
      const { signal } = new AbortController()
      const change = { method: 'POST', headers: {}, body: 'sum=1', signal, heardAt: Date.now() - rest }
      return sendOnce(`${location.origin}/pay`, change).then(
        reply => (reply.isRepeated ? 'twice' : reply.text()),
        (fault: Error) => fault.name,
      )
    },
    [keepsFiles, rested ? 10_000 : 0] as const,
  )
  expect([await outcome, paid]).toEqual([says, done])
  await page.close()
  server.close()
})
