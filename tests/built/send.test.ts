// Changes on bad connections. When one breaks, browsers resend the request, which a server may take for a second change.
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
const html = `<title>Shop</title><script type="module">${code}; Object.assign(window, { sendChange, sendForm })</script>`

let browser: Browser
beforeAll(async () => {
  browser = await chromium.launch({ executablePath: findBrowser({ forTests: true }), args: quietFlags })
})
afterAll(() => browser?.close())

type Case = {
  what: string
  /** 'odd': with an unknown status. Default: a usual reply. */
  reply?: 'lost' | 'odd'
  /**
   * The state of the connections when the change is sent, 10 s after the last reply. 'silent': the old ones never reply again.
   * 'gone': new ones don't reply either. 'shared': none replies for another 10 s, as over HTTP/2 until the browser replaces its
   * only connection. 'slow': each reply takes 4 s. Default: the change is sent right after a reply.
   */
  rested?: 'reset' | 'silent' | 'shared' | 'healthy' | 'slow' | 'refused' | 'gone'
  /** The fault of the file that the app loads to test the connection. */
  file?: 'elsewhere' | 'broken' | 'never'
  isOffline?: true
  /** 'read': a read that prepares a change, right after another reply. */
  sends?: 'idempotent' | 'form' | 'read'
  /** The server is on another host, whose replies browsers hide from `no-cors` requests. */
  isElsewhere?: true
  /** How often the server gets the change. Default: once. */
  done?: 0
  /** The reply's status and text, or the error's name. */
  says?: string
}
it.concurrent.each<Case>([
  { what: 'a change is sent only once, even if its reply is lost', reply: 'lost', says: 'TypeError' },
  { what: 'the reply to a change may have any status', reply: 'odd', says: '610 köper' },
  { what: 'a change goes through even if the old connections are reset', rested: 'reset' },
  { what: 'a change goes through even if the old connections are silent', rested: 'silent' },
  { what: 'a picture goes through even if the old connections are silent', rested: 'silent', sends: 'form' },
  {
    what: 'a change goes through even if the only connection is silent at first',
    rested: 'shared',
  },
  {
    what: 'a change is sent even if the file that tests the connection lies on another host',
    rested: 'healthy',
    file: 'elsewhere',
  },
  {
    what: 'a change is sent even if the file that tests the connection can’t be read',
    rested: 'healthy',
    file: 'broken',
  },
  {
    what: 'a change is sent even if the file that tests the connection never arrives',
    rested: 'healthy',
    file: 'never',
  },
  { what: 'a change is sent even if the phone wrongly says that it is offline', isOffline: true },
  { what: 'a change is not sent if the server refuses connections', rested: 'refused', done: 0, says: 'AbortError' },
  { what: 'a change is not sent if no connection replies', rested: 'gone', done: 0, says: 'AbortError' },
  {
    what: 'an idempotent change is not sent if no connection replies',
    rested: 'gone',
    sends: 'idempotent',
    done: 0,
    says: 'AbortError',
  },
  {
    what: 'a picture is not sent if no connection replies',
    rested: 'gone',
    sends: 'form',
    done: 0,
    says: 'AbortError',
  },
  { what: 'a read goes through even if the old connections are reset', rested: 'reset', sends: 'read' },
  { what: 'a read goes through even if the old connections are silent', rested: 'silent', sends: 'read' },
  { what: 'a read waits for a slow server instead of starting again', rested: 'slow', sends: 'read' },
  {
    what: 'a read fails if the server refuses connections',
    rested: 'refused',
    sends: 'read',
    done: 0,
    says: 'AbortError',
  },
  { what: 'a read fails if no connection replies', rested: 'gone', sends: 'read', done: 0, says: 'AbortError' },
  { what: 'a change reaches another host that restricts its replies', rested: 'healthy', isElsewhere: true },
  {
    what: 'a read reaches another host that restricts its replies',
    rested: 'healthy',
    isElsewhere: true,
    sends: 'read',
  },
  {
    what: 'a picture reaches another host that restricts its replies',
    rested: 'healthy',
    isElsewhere: true,
    sends: 'form',
  },
])('$what', async ({ reply, rested, file, isOffline = false, sends, isElsewhere, done = 1, says = '200 köper' }) => {
  let made = 0
  const oldConnections = new Set<Socket>()
  let isRested = false
  let givenUpAt = Infinity
  const server = createServer(({ method, url = '', socket }, response) => {
    const headers = {
      'Content-Type': 'text/html; charset=latin1',
      ...(isElsewhere && { 'Access-Control-Allow-Origin': '*', 'Cross-Origin-Resource-Policy': 'same-origin' }),
    }
    const answer = (status = 200) =>
      setTimeout(
        () => response.writeHead(status, headers).end(url === '/' ? html : 'köper'),
        isRested && rested === 'slow' ? 4000 : 0,
      )
    const breakOff = () => setTimeout(() => socket.resetAndDestroy(), 150)
    if (!isRested) oldConnections.add(socket)
    else if (rested === 'reset' && oldConnections.has(socket)) return breakOff()
    else if (rested === 'gone' || (rested === 'silent' && oldConnections.has(socket))) return
    else if (rested === 'shared' && Date.now() < givenUpAt) return setTimeout(answer, givenUpAt - Date.now())
    if (url.startsWith('/?')) setTimeout(answer, 300)
    else if (url === '/change' && method !== 'OPTIONS') {
      if (++made > 1 || !reply) answer()
      else if (reply === 'odd') answer(610)
      else setTimeout(breakOff, 5000) // by then the temporary file is deleted
    } else if (!url.startsWith('/apk') || !file) answer()
    else if (file === 'elsewhere') response.writeHead(302, { Location: 'http://127.0.0.1:9' }).end()
    else if (file === 'broken') breakOff()
  }).listen(0, 'localhost')
  await once(server, 'listening')
  const page = await browser.newPage()
  const { port } = server.address() as AddressInfo
  await page.goto(`http://localhost:${port}`)
  // The browser opens a connection for each, and keeps them.
  await page.evaluate(() => Promise.all([1, 2, 3, 4, 5, 6].map(n => fetch(`/?${n}`).then(reply => reply.text()))))
  isRested = Boolean(rested)
  givenUpAt = Date.now() + 10_000
  if (rested === 'refused') server.close().closeAllConnections()
  const outcome = page.evaluate(
    async ([rest, isOffline, sends, server, isPatient]) => {
      if (isOffline) Object.defineProperty(navigator, 'onLine', { value: false })
      const { setTimeout } = window
      if (isPatient)
        window.setTimeout = ((done: () => void, ms: number) => setTimeout(done, 10 * ms)) as typeof setTimeout
      const { sendChange, sendForm } = window as unknown as typeof import('../../src/platform/send')
      const signal = AbortSignal.timeout(20_000)
      const address = `${server ?? location.origin}/change`
      const reads = sends === 'read'
      const change = {
        ...(reads ? { method: 'GET' } : { method: 'POST', body: 'sum=1' }),
        headers: {},
        signal,
        heardAt: Date.now() - rest,
        again: reads || sends === 'idempotent',
        reads,
      }
      const sent =
        sends === 'form' ? sendForm(address, new FormData(), { signal, onProgress() {} }) : sendChange(address, change)
      return sent.then(
        async reply => `${reply.status} ${await reply.text()}`,
        (fault: Error) => fault.name,
      )
    },
    [
      rested && sends !== 'read' ? 10_000 : 0,
      isOffline,
      sends,
      isElsewhere && `http://platform.localhost:${port}`,
      reply === 'lost', // a busy machine may need longer for the temporary file than the app waits for it
    ] as const,
  )
  expect([await outcome, made]).toEqual([says, done])
  await page.close()
  server.close()
})
