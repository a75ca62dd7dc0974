// Takes a screenshot of a page at phone size, signed in. The app must be running:
//   npm run look -- managementItem_2/machineList/machineList --lang 6 --as clerk:refill1 --out list.png
// --lang is the language's `value` in src/language/options.ts, by default 1 (Chinese).
// --tap 'text' and --type 'text' can be repeated, and run in order.
import { resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { chromium } from 'playwright-core'
import { findBrowser, quietFlags } from './browser.mjs'

const { values, positionals, tokens } = parseArgs({
  allowPositionals: true,
  tokens: true,
  options: {
    lang: { type: 'string', default: '1' },
    as: { type: 'string', default: 'demo:secret1' },
    out: { type: 'string' },
    at: { type: 'string', default: 'http://localhost:4173' },
    width: { type: 'string', default: '390' },
    height: { type: 'string', default: '844' },
    tap: { type: 'string', multiple: true },
    type: { type: 'string', multiple: true },
  },
})
const [address = ''] = positionals
const [username, password] = values.as.split(':')
/** By default a file in the current folder, named like the page. */
const out = resolve(values.out ?? `${/\w+(?=\?|$)/.exec(address)?.[0] ?? 'index'}.png`)

const browser = await chromium.launch({ executablePath: findBrowser(), args: quietFlags })
const page = await browser.newPage({
  viewport: { width: Number(values.width), height: Number(values.height) },
  deviceScaleFactor: 2,
  hasTouch: true,
  reducedMotion: 'reduce',
})
page.on(
  'console',
  message =>
    ['error', 'warning'].includes(message.type()) && console.log(`console ${message.type()}: ${message.text()}`),
)
page.on('pageerror', error => console.log(`page error: ${error.message}`))
const pending = new Set()
page.on('request', request => pending.add(request))
for (const end of ['requestfinished', 'requestfailed']) page.on(end, request => pending.delete(request))
await page.addInitScript(lang => localStorage.setItem('lang', lang), values.lang)
await page.goto(values.at)
if (address !== 'pages/login/login') {
  await page.fill('[name=username]', username)
  await page.fill('[name=password]', password)
  await page.click('[type=submit]')
  await page.waitForURL(/pages\/index\/index/)
  if (address && address !== 'pages/index/index') await page.goto(`${values.at}/#/${address}`)
}
/** Waits until no request has been in flight for half a second, but at most 10 s. */
async function settled() {
  for (let quiet = 0, waits = 0; quiet < 5 && waits < 100; waits++) {
    await page.waitForTimeout(100)
    quiet = pending.size ? 0 : quiet + 1
  }
}
await settled()
for (const { kind, name, value } of tokens) {
  if (kind !== 'option' || !['tap', 'type'].includes(name)) continue
  if (name === 'tap') await page.getByText(value).locator('visible=true').last().click()
  else await page.keyboard.type(value)
  await settled()
}
await page.screenshot({ path: out })
await browser.close()
console.log(out)
