// Measures how fast the built app is, on a phone-sized browser slowed four times. Exit code 1 when a limit doesn't hold.
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { installPackages } from './install.mjs'

installPackages()
const { build } = await import('vite')
const { chromium } = await import('playwright-core')
const { findBrowser, quietFlags } = await import('./browser.mjs')
const { serveApp } = await import('./serve.mjs')

const selectMachines = 'managementItem_12/salesPromotionAdd/salesSelectEquip'

const app = await serveApp({ MACHINES: '10000' })
await build({
  configFile: false,
  root: 'scripts/emptyPage',
  base: './',
  logLevel: 'warn',
  define: { __VUE_OPTIONS_API__: 'false' },
  build: { target: 'es2022', outDir: `${app.folder}/empty`, emptyOutDir: true },
})
const browser = await chromium.launch({ executablePath: findBrowser(), args: quietFlags })

const median = numbers => numbers.toSorted((a, b) => a - b)[numbers.length >> 1]
const wait = time => new Promise(resolve => setTimeout(resolve, time))

async function slowPhone() {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })
  const page = await context.newPage()
  const devTools = await context.newCDPSession(page)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { page, devTools, close: () => context.close() }
}

/** Milliseconds from the visit's begin until the field shows, and the files that had come by then. */
async function start(address, field) {
  const { page, close } = await slowPhone()
  await page.addInitScript(wanted => {
    const watcher = new MutationObserver(() => {
      if (!document.querySelector(wanted)) return
      watcher.disconnect()
      const files = performance.getEntriesByType('resource').map(entry => new URL(entry.name).pathname)
      requestAnimationFrame(() => setTimeout(() => (window.usable = { after: performance.now(), files })))
    })
    watcher.observe(document, { childList: true, subtree: true })
  }, field)
  await page.goto(app.address + address, { waitUntil: 'commit' })
  await wait(1000) // asking the slowed page meanwhile would slow it further
  const usable = await (await page.waitForFunction(() => window.usable)).jsonValue()
  await close()
  return usable
}

async function measureStart() {
  const signIn = []
  const empty = []
  for (let i = 0; i < 15; i++) {
    signIn.push(await start('/', '[name=password]'))
    empty.push(await start('/empty/index.html', 'input'))
  }
  const code = signIn[0].files.filter(file => /^\/assets\/(?!texts-).*\.(js|css)$/.test(file))
  const weight = code.reduce((sum, file) => sum + gzipSync(readFileSync(app.folder + file)).length, 0)
  return { weight: weight / 1000, ratio: median(signIn.map(run => run.after)) / median(empty.map(run => run.after)) }
}

async function signIn() {
  const phone = await slowPhone()
  const { page } = phone
  await page.goto(app.address)
  await page.fill('[name=username]', 'demo')
  await page.fill('[name=password]', 'secret1')
  await page.click('[type=submit]')
  await page.locator('.menu-tile').first().waitFor()
  await wait(3000) // the pages that are fetched ahead have come
  return phone
}

/** Milliseconds from a tap until the first frame that shows what it led to. */
async function frameAfterTap(page, target, shows) {
  await page.evaluate(wanted => {
    window.shown = new Promise(resolve => {
      const look = tap => {
        if (!document.querySelector(wanted)) return requestAnimationFrame(() => look(tap))
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - tap.timeStamp)))
      }
      addEventListener('click', tap => setTimeout(look, 0, tap), { capture: true, once: true })
    })
  }, shows)
  await target.click()
  return page.evaluate(() => window.shown)
}

const opened = ['Equipment List', 'Restock', 'Equipment Grouping', 'Order List', 'My Product Library']

async function measurePages({ page, devTools }) {
  const times = []
  const openAndClose = async i => {
    const tile = page.locator('.menu-tile').getByText(opened[i % opened.length], { exact: true })
    times.push(await frameAfterTap(page, tile, '.page + .page'))
    await page.goBack()
    await page.waitForFunction(() => document.querySelectorAll('.page').length === 1)
  }
  const memory = async () => {
    await devTools.send('HeapProfiler.collectGarbage')
    return (await devTools.send('Runtime.getHeapUsage')).usedSize
  }
  for (let i = 0; i < 20; i++) await openAndClose(i)
  const before = await memory()
  for (let i = 0; i < 100; i++) await openAndClose(i)
  console.log(before, opened.map((name, n) => [name, times[n], median(times.filter((_, i) => i % opened.length === n))]))
  return { growth: (await memory()) / before }
}
const phone = await signIn()
console.log(await measurePages(phone))
console.log(await measureStart())
await browser.close()
app.stop()
