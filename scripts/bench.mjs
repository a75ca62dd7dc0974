// Measures how fast the built app is, on a phone-sized browser slowed four times. Exit code 1 when a limit doesn't hold.
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { installPackages } from './install.mjs'

installPackages()
const { build } = await import('vite')
const { chromium } = await import('playwright-core')
const { findBrowser, quietFlags } = await import('./browser.mjs')
const { serveApp } = await import('./serve.mjs')

const machines = 10_000
/** What is opened from home, by its name there. */
const menu = ['Equipment List', 'Restock', 'Equipment Grouping', 'Order List', 'My Product Library']

const app = await serveApp({ MACHINES: String(machines) })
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
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  })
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
      requestAnimationFrame(() =>
        setTimeout(() => {
          const after = performance.now()
          const files = performance.getEntriesByType('resource').map(entry => new URL(entry.name).pathname)
          window.usable = { after, files }
        }),
      )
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
  for (let i = 0; i < 21; i++) {
    signIn.push(await start('/', '[name=password]'))
    empty.push(await start('/empty/index.html', 'input'))
  }
  const code = signIn[0].files.filter(file => /^\/assets\/(?!texts-).*\.(js|css)$/.test(file))
  const weight = code.reduce((sum, file) => sum + gzipSync(readFileSync(app.folder + file)).length, 0)
  // Each run against the one beside it, so that a busy machine weighs on both.
  return { weight: weight / 1000, ratio: median(signIn.map((run, i) => run.after / empty[i].after)) }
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
        setTimeout(() => resolve(performance.now() - tap.timeStamp)) // this frame has been drawn by then
      }
      addEventListener('click', tap => requestAnimationFrame(() => look(tap)), { capture: true, once: true })
    })
  }, shows)
  // `target.click()` would look around in the page while it counts.
  await target.scrollIntoViewIfNeeded()
  const { x, y, width, height } = await target.boundingBox()
  await page.mouse.click(x + width / 2, y + height / 2)
  return page.evaluate(() => window.shown)
}

async function measurePages({ page, devTools }) {
  const times = menu.map(() => [])
  const openAndClose = async i => {
    const tile = page.locator('.menu-tile').getByText(menu[i % menu.length], { exact: true })
    times[i % menu.length].push(await frameAfterTap(page, tile, '.page + .page'))
    await page.goBack()
    await page.waitForFunction(() => document.querySelectorAll('.page').length === 1)
  }
  const memory = async () => {
    await wait(1500) // what the last page began has ended
    for (let i = 0; i < 2; i++) await devTools.send('HeapProfiler.collectGarbage')
    return (await devTools.send('Runtime.getHeapUsage')).usedSize
  }
  for (let i = 0; i < 50; i++) await openAndClose(i) // the browser has compiled by then what these pages run
  const before = await memory()
  for (let i = 0; i < 100; i++) await openAndClose(i)
  return { slowest: Math.max(...times.map(median)), growth: (await memory()) / before }
}

/** On the page that holds every machine on the phone. */
async function measureMachines({ page, devTools }) {
  await page.goto(`${app.address}/#/managementItem_12/salesPromotionAdd/salesSelectEquip`)
  await page.getByText(`total ${machines}`).first().waitFor()
  await wait(1000) // places, groups and clerks have come too

  const distance = 50_000
  const scroll = async yDistance => {
    const gesture = { x: 195, y: 400, yDistance, speed: 8000, gestureSourceType: 'mouse' }
    await devTools.send('Input.synthesizeScrollGesture', gesture)
    return page.locator('.page:last-child .scroll-list').evaluate(list => list.scrollTop)
  }
  const top = await scroll(-distance) // the browser has compiled by then what draws a row
  if (top < distance) throw new Error(`The list moved by ${top} px only.`)
  await page.evaluate(() => {
    window.late = 0
    let last = performance.now()
    const count = now => {
      if (now - last > 50.5) window.late++ // three frames in step with the screen are 50.01
      last = now
      requestAnimationFrame(count)
    }
    requestAnimationFrame(count)
  })
  await scroll(distance)
  const late = await page.evaluate(() => window.late)

  const confirm = page.getByRole('button', { name: 'Confirm' }).last()
  await page.getByRole('button', { name: 'Filter' }).click()
  await page.getByText('Equipment conditions').click()
  await page.getByRole('option', { name: 'Offline' }).click()
  await confirm.click()
  await wait(500) // the sheet has gone
  const filtering = await frameAfterTap(page, confirm, 'body')
  await page.getByText('Online 0/').waitFor()
  return { late, filtering }
}

const { weight, ratio } = await measureStart()
const phone = await signIn()
const { slowest, growth } = await measurePages(phone)
const { late, filtering } = await measureMachines(phone)
await browser.close()
app.stop()

const figures = [
  ['script and style until the sign-in page can be used', weight, 75, 'KB'],
  ['sign-in page against an empty Vue page', ratio, 2, '×'],
  ['opening a page, the slowest of five: first frame', slowest, 100, 'ms'],
  [`filtering ${machines} machines`, filtering, 100, 'ms'],
  [`scrolling ${machines} rows: frames over 50 ms`, late, 0, ''],
  ['memory after opening and closing 100 pages, against before', growth, 1.1, '×'],
]
for (const [what, figure, limit, unit] of figures) {
  const holds = figure <= limit
  if (!holds) process.exitCode = 1
  const rounded = Math.round(figure * 100) / 100
  console.log(`${holds ? 'holds' : 'FAILS'}  ${what}: ${rounded} ${unit} (at most ${limit})`)
}
