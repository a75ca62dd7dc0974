// Takes a picture of a page, signed in, at phone size:
//   node scripts/look.mjs managementItem_2/machineList/machineList --lang 6 --as clerk:refill1 --tap 'some text' --out shot.png
// It needs the app running (npm run dev). --tap and --type 'text' come as often as you like and run in their order.
import { parseArgs } from 'node:util'
import { chromium } from 'playwright-core'
import { findBrowser, quietFlags } from './browser.mjs'

const { values, positionals, tokens } = parseArgs({
  allowPositionals: true,
  tokens: true,
  options: {
    lang: { type: 'string', default: '1' },
    as: { type: 'string', default: 'demo:secret1' },
    out: { type: 'string', default: '/tmp/look.png' },
    at: { type: 'string', default: 'http://localhost:4173' },
    width: { type: 'string', default: '390' },
    height: { type: 'string', default: '844' },
    tap: { type: 'string', multiple: true },
    type: { type: 'string', multiple: true },
  },
})
const [address = ''] = positionals
const [username, password] = values.as.split(':')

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
await page.addInitScript(lang => localStorage.setItem('lang', lang), values.lang)
await page.goto(values.at)
if (address !== 'pages/login/login') {
  await page.fill('[name=username]', username)
  await page.fill('[name=password]', password)
  await page.click('[type=submit]')
  await page.waitForURL(/pages\/index\/index/)
  if (address && address !== 'pages/index/index') await page.goto(`${values.at}/#/${address}`)
}
await page.waitForTimeout(1200)
for (const { kind, name, value } of tokens) {
  if (kind !== 'option' || !['tap', 'type'].includes(name)) continue
  if (name === 'tap') await page.getByText(value).locator('visible=true').last().click()
  else await page.keyboard.type(value)
  await page.waitForTimeout(500)
}
await page.screenshot({ path: values.out })
await browser.close()
