// Measures the built app in a phone-sized browser with a quarter of the processor's speed. Exits with 1 if a limit is exceeded.
import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { installPackages } from './install.mjs'

installPackages()
const { build } = await import('vite')
const { chromium } = await import('playwright-core')
const { findBrowser, quietFlags } = await import('./browser.mjs')
const { serveApp } = await import('./serve.mjs')

const machines = 10_000
const orders = 2000
const menu = ['Equipment list', 'Restock', 'Equipment grouping', 'Order list', 'My product library']

// `smallApp` is for measuring memory: the records of ten thousand machines would hide a leak.
const [app, smallApp] = await Promise.all([serveApp({ MACHINES: String(machines) }), serveApp()])
for (const measure of ['emptyPage', 'smallPage', 'plainList'])
  await build({
    configFile: false,
    root: `scripts/${measure}`,
    base: './',
    logLevel: 'warn',
    define: { __VUE_OPTIONS_API__: 'false' },
    build: { target: 'es2022', outDir: `${app.folder}/${measure}`, emptyOutDir: true },
  })
const browser = await chromium.launch({ executablePath: findBrowser(), args: quietFlags })

const median = numbers => numbers.toSorted((a, b) => a - b)[numbers.length >> 1]
const slow = 4

async function slowPhone(options = {}) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    ...options,
  })
  const page = await context.newPage()
  const devTools = await context.newCDPSession(page)
  const slowDown = rate => devTools.send('Emulation.setCPUThrottlingRate', { rate })
  await slowDown(slow)
  return { page, devTools, slowDown, close: () => context.close() }
}

/** Milliseconds from the visit until the field shows, and the files loaded by then. */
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
          console.log(JSON.stringify({ after, files }))
        }),
      )
    })
    watcher.observe(document, { childList: true, subtree: true })
  }, field)
  const said = page.waitForEvent('console') // polling would slow the page down further
  await page.goto(app.address + address, { waitUntil: 'commit' })
  const usable = JSON.parse((await said).text())
  await close()
  return usable
}

async function measureStart() {
  const signIn = []
  const empty = []
  for (let i = 0; i < 41; i++) {
    signIn.push(await start('/', '[name=password]'))
    empty.push(await start('/emptyPage/index.html', 'input'))
  }
  const code = signIn[0].files.filter(file => /^\/assets\/(?!texts-).*\.(js|css)$/.test(file))
  const weight = code.reduce((sum, file) => sum + gzipSync(readFileSync(app.folder + file)).length, 0)
  // Compares neighbouring runs, so that a busy computer slows both.
  return { weight: weight / 1000, ratio: median(signIn.map((run, i) => run.after / empty[i].after)) }
}

async function signIn({ address }, options) {
  const phone = await slowPhone(options)
  const { page } = phone
  await page.goto(address)
  await page.fill('[name=username]', 'demo')
  await page.fill('[name=password]', 'secret1')
  await page.click('[type=submit]')
  await page.locator('.menu-tile').first().waitFor()
  return phone
}

/** Milliseconds from a tap until the first frame with its result. */
async function frameAfterTap(page, target, shows) {
  await page.evaluate(wanted => {
    window.shown = new Promise(resolve => {
      const look = tap => {
        if (!document.querySelector(wanted)) return requestAnimationFrame(() => look(tap))
        setTimeout(() => resolve(performance.now() - tap.timeStamp)) // the frame has been rendered by then
      }
      addEventListener('click', tap => requestAnimationFrame(() => look(tap)), { capture: true, once: true })
    })
  }, shows)
  // `target.click()` would run code in the page during the measurement.
  await target.scrollIntoViewIfNeeded()
  const { x, y, width, height } = await target.boundingBox()
  await page.mouse.click(x + width / 2, y + height / 2)
  return page.evaluate(() => window.shown)
}

/** Opens pages of the menu in turn, and closes each once it has loaded. */
const openAndClose = (page, times) =>
  page.evaluate(
    async ([menu, times]) => {
      const until = async done => {
        while (!done()) await new Promise(requestAnimationFrame)
      }
      const pages = document.getElementsByClassName('page')
      const tileOf = name => [...document.querySelectorAll('.menu-tile')].find(tile => tile.innerText.trim() === name)
      await until(() => pages.length === 1) // the sign-in page has gone
      for (let i = 0; i < times; i++) {
        tileOf(menu[i % menu.length]).click()
        await until(() => pages.length === 2 && !pages[1].querySelector('.turning'))
        history.back()
        await until(() => pages.length === 1)
      }
    },
    [menu, times],
  )

/** Returns a function that times opening the small page, which shows how fast the computer currently is. */
async function smallPage() {
  const { page, slowDown } = await slowPhone()
  await page.goto(`${app.address}/smallPage/index.html`)
  const button = page.getByRole('button')
  const time = async () => {
    await slowDown(slow)
    const opened = await frameAfterTap(page, button, 'main')
    await slowDown(1)
    await button.click()
    await page.locator('main').waitFor({ state: 'detached' })
    return opened
  }
  for (let i = 0; i < 35; i++) await time() // lets the browser compile the code
  return time
}

/** The time to open the slowest page, relative to the small page. */
async function measurePages({ page, slowDown }, openSmall) {
  await slowDown(1)
  await openAndClose(page, 35) // lets the browser compile the code
  const ratios = []
  for (const name of menu) {
    const tile = page.locator('.menu-tile').getByText(name, { exact: true })
    const ofPage = []
    for (let i = 0; i < 11; i++) {
      const small = await openSmall()
      await slowDown(slow)
      ofPage.push((await frameAfterTap(page, tile, '.page + .page')) / small)
      await slowDown(1)
      // After `history.back()`, the app might ignore the next tap on this tile as a double tap.
      await page.locator('.page + .page .bar button').first().click()
      await page.waitForFunction(() => document.querySelectorAll('.page').length === 1)
    }
    ratios.push(median(ofPage))
  }
  await slowDown(slow)
  return Math.max(...ratios)
}

/** The memory after opening and closing 100 pages, relative to before. */
async function measureMemory({ page, devTools, slowDown }) {
  await slowDown(1)
  /** The used memory, once collecting garbage no longer reduces it. */
  const usedMemory = async (last = Infinity) => {
    await devTools.send('HeapProfiler.collectGarbage')
    const { usedSize } = await devTools.send('Runtime.getHeapUsage')
    await page.waitForTimeout(200)
    return usedSize < last * 0.999 ? usedMemory(usedSize) : usedSize
  }
  await openAndClose(page, 50)
  const before = await usedMemory()
  await openAndClose(page, 100)
  return (await usedMemory()) / before
}

/** Counts late frames while the list scrolls by `yDistance` px: a frame counts once for every 50 ms that it takes. */
async function lateFrames({ page, devTools }, yDistance) {
  const top = () =>
    page
      .locator('.scroll-list')
      .last()
      .evaluate(list => list.scrollTop)
  const before = await top()
  await page.evaluate(() => {
    window.late = 0
    let last = performance.now()
    const count = now => {
      window.late += Math.trunc((now - last) / 50.5) // three frames at 60 Hz take 50.01 ms
      last = now
      window.counting = requestAnimationFrame(count)
    }
    window.counting = requestAnimationFrame(count)
  })
  const gesture = { x: 195, y: 500, yDistance, speed: 8000, gestureSourceType: 'mouse' }
  await devTools.send('Input.synthesizeScrollGesture', gesture)
  const late = await page.evaluate(() => {
    cancelAnimationFrame(window.counting)
    return window.late
  })
  const moved = Math.abs((await top()) - before)
  if (moved < Math.abs(yDistance) * 0.9) throw new Error(`The list moved by ${moved} px only.`)
  return late
}

/** The late frames of a scroll on each phone. The phones take turns, so that a busy computer delays all of them. */
async function measureScrolling(phones) {
  const distance = 10_000
  const late = phones.map(() => [])
  for (const phone of phones) await lateFrames(phone, -distance) // lets the browser compile the code
  for (const way of [1, -1, 1, -1, 1])
    for (const [i, phone] of phones.entries()) late[i].push(await lateFrames(phone, way * distance))
  return late.map(median)
}

async function plainList() {
  const phone = await slowPhone()
  await phone.page.goto(`${app.address}/plainList/index.html`)
  await phone.slowDown(2 * slow) // a frame then takes as long as in the app's lists
  return phone
}

/** Opens the table of this month's orders, with `orders` rows. */
async function openOrders(page) {
  const path = '**/new_admin/order/list*'
  await page.route(path, async route => {
    const response = await route.fetch()
    const reply = await response.json()
    const { list } = reply.data
    reply.data.list = Array.from({ length: orders }, (_, i) => ({ ...list[i % list.length], id: i + 1 }))
    await route.fulfill({ response, json: reply })
  })
  await page.waitForFunction(() => document.querySelectorAll('.page').length === 1) // the sign-in page has gone
  await page.goto(`${app.address}/#/managementItem_1/revenueStatistics/revenueStatistics`)
  const statistics = page.locator('.page + .page') // home has tabs of the same names
  for (const name of ['This month', 'Order details']) await statistics.getByRole('tab', { name }).click()
  await statistics.locator('.scroll-row').first().waitFor()
}

/** Opens the page that loads every machine. */
async function openMachines(page) {
  const lastReply = page.waitForResponse(/machine_customer_list/)
  await page.goto(`${app.address}/#/managementItem_12/salesPromotionAdd/salesSelectEquip`)
  await page.getByText(`total ${machines}`).first().waitFor()
  await lastReply
}

/** The time of the first filtering after a start, relative to opening the small page. Later ones are faster. */
async function measureFiltering({ page }, openSmall) {
  const ratios = []
  for (let i = 0; i < 5; i++) {
    await page.goto('about:blank')
    await openMachines(page)
    const confirm = page.getByRole('button', { name: 'Confirm' }).last()
    await page.getByRole('button', { name: 'Filter' }).click()
    await page.getByText('Equipment status').click()
    await page.getByRole('option', { name: 'Offline' }).click()
    await confirm.click()
    await page.locator('.wheels').waitFor({ state: 'detached' })
    const small = await openSmall()
    ratios.push((await frameAfterTap(page, confirm, 'body')) / small)
    await page.getByText('Online 0/').waitFor()
  }
  return median(ratios)
}

const { weight, ratio } = await measureStart()
const phone = await signIn(app)
const openSmall = await smallPage()
const slowest = await measurePages(phone, openSmall)
const ordersPhone = await signIn(app)
await openOrders(ordersPhone.page)
await openMachines(phone.page)
const plainPhone = await plainList()
const [late, lateOrders, latePlain] = await measureScrolling([phone, ordersPhone, plainPhone])
await Promise.all([ordersPhone.close(), plainPhone.close()])
const filtering = await measureFiltering(phone, openSmall)
await phone.close()
const growth = await measureMemory(await signIn(smallApp, { reducedMotion: 'reduce' }))
await browser.close()
app.stop()
smallApp.stop()

/** The limit for opening a page and for filtering, relative to opening the small page: 100 ms on a quiet computer. */
const quick = 1.9
/** The limit for late frames. The app's lists never had more, even on busy computers. */
const fewLate = 3 * latePlain + 2
const figures = [
  ['script and style until the sign-in page can be used', weight, 60, 'KB'],
  ['sign-in page against an empty Vue page', ratio, 2.2, '×'],
  ['opening a page, the slowest of five, against a small one: first frame', slowest, quick, '×'],
  [`filtering ${machines} machines, against opening a small page`, filtering, quick, '×'],
  [`scrolling ${machines} rows: frames over 50 ms per scroll`, late, fewLate, ''],
  [`scrolling ${orders} orders: frames over 50 ms per scroll`, lateOrders, fewLate, ''],
  ['memory after opening and closing 100 pages, against before', growth, 1.1, '×'],
]
for (const [what, figure, limit, unit] of figures) {
  const holds = figure <= limit
  if (!holds) process.exitCode = 1
  const rounded = Math.round(figure * 100) / 100
  console.log(`${holds ? 'holds' : 'FAILS'}  ${what}: ${rounded} ${unit} (at most ${limit})`)
}
