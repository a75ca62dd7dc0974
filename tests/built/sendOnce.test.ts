// A server that acts and then breaks the connection: browsers send the request again by themselves.
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { chromium, type Browser } from 'playwright-core'
import { transformWithOxc } from 'vite'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { findBrowser, quietFlags } from '../../scripts/browser.mjs'

const file = 'src/platform/sendOnce.ts'
const { code } = await transformWithOxc(readFileSync(file, 'utf8'), file)
const html = `<title>Shop</title><script type="module">${code}; Object.assign(window, { sendOnce })</script>`

let browser: Browser
beforeAll(async () => {
  browser = await chromium.launch({ executablePath: findBrowser({ forTests: true }), args: quietFlags })
})
afterAll(() => browser?.close())

it.each([
  { what: 'is done once', breaks: true, keepsFiles: true, done: 1, says: 'no reply' },
  {
    what: 'is known to be repeated where nothing can be kept',
    breaks: true,
    keepsFiles: false,
    done: 2,
    says: 'twice',
  },
  {
    what: 'is not said to be repeated when the reply is late',
    breaks: false,
    keepsFiles: false,
    done: 1,
    says: 'once',
  },
])('a payment $what', async ({ breaks, keepsFiles, done, says }) => {
  let paid = 0
  const server = createServer(({ url, socket }, response) => {
    const answer = () => response.setHeader('Content-Type', 'text/html').end(html)
    if (url !== '/pay' || ++paid > 1) answer()
    else setTimeout(() => (breaks ? socket.resetAndDestroy() : answer()), 1000)
  }).listen(0, 'localhost')
  await once(server, 'listening')
  const page = await browser.newPage()
  await page.goto(`http://localhost:${(server.address() as AddressInfo).port}`)
  const outcome = page.evaluate(async keepsFiles => {
    if (!keepsFiles) Object.defineProperty(navigator.storage, 'getDirectory', { value: undefined })
    const { sendOnce } = window as unknown as typeof import('../../src/platform/sendOnce')
    const { signal } = new AbortController()
    const sent = sendOnce(`${location.origin}/pay`, { method: 'POST', headers: {}, body: 'sum=1', signal })
    return sent.then(
      ({ isRepeated }) => (isRepeated ? 'twice' : 'once'),
      () => 'no reply',
    )
  }, keepsFiles)
  expect([await outcome, paid]).toEqual([says, done])
  await page.close()
  server.close()
})
