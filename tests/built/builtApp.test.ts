// The built app, in a browser of its own.
import { once } from 'node:events'
import { readdirSync, renameSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import {
  chromium,
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  type Locator,
  type Page,
} from 'playwright-core'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { findBrowser, quietFlags } from '../../scripts/browser.mjs'
import { serveApp } from '../../scripts/serve.mjs'
import { firstPages } from '../../src/navigation/firstPages'
import { pages } from '../../src/navigation/pages'
import { hostApp, untilStored } from './host'
import { deployNewerBuild } from './newerBuild'

/**
 * `beforeAll` assigns these three, so test bodies may read them, but code that runs while the
 * tests are being collected may not. An `it.each` table, for example, would still find them
 * undefined.
 */
let app: Awaited<ReturnType<typeof serveApp>>
let browser: Browser
/**
 * Cookies and local storage as the sign-in in `beforeAll` left them. A context that gets them
 * starts signed in, without the form. Session storage isn't part of such a state.
 */
let signedIn: BrowserContextOptions['storageState']

/**
 * An address as `at` expects it, without the leading `#/`. It is also what a tap on "Equipment
 * grouping" opens.
 */
const groups = 'managementItem_2/machineGroup/machineGroup'

/** With a service worker, which stores the whole build. This takes long. */
const keepsBuild: BrowserContextOptions = { serviceWorkers: 'allow' }
/** By default, a phone that opens the app for the first time. */
function phone(options: BrowserContextOptions = {}) {
  // `options` replace these defaults key by key, so a test that passes `viewport` must give both
  // width and height. Service workers stay blocked in tests that use `context.route`, since
  // Playwright can't route requests that a service worker handles.
  const own: BrowserContextOptions = { viewport: { width: 390, height: 844 }, hasTouch: true, serviceWorkers: 'block' }
  return browser.newContext({ ...own, ...options })
}
/**
 * `address` is the part after the slash and includes the `#/`. `goto` returns at the page's load
 * event, when the app may not have drawn anything yet, so callers wait for a text or an address
 * next.
 */
async function visit(context: BrowserContext, address = '') {
  const page = await context.newPage()
  await page.goto(`${app.address}/${address}`)
  return page
}
/**
 * Needs the English sign-in page. It returns only once home has opened, so it stays pending for as
 * long as home can't load.
 */
async function signIn(page: Page) {
  await page.getByPlaceholder('Account').fill('demo')
  await page.getByPlaceholder('Password').fill('secret1')
  await page.getByRole('button', { name: 'Sign in' }).click()
  await at(page, 'pages/index/index')
}
/**
 * Compares the whole address but ignores a query: `#/x?id=7` counts as `x`, while `#/x/y` doesn't.
 * It tells nothing about whether the page has its data.
 */
const at = (page: Page, address: string) => page.waitForURL(url => url.hash.split('?')[0] === `#/${address}`)
/**
 * The address of the start script differs between builds, so the tests read it to tell which build
 * a page is running.
 */
const startFile = (page: Page) => page.locator('script[type=module]').first().getAttribute('src')

// Goes through the sign-in form once and keeps the result for the tests that aren't about signing
// in. The state is a copy, so its context can be closed.
beforeAll(async () => {
  app = await serveApp()
  browser = await chromium.launch({ executablePath: findBrowser({ forTests: true }), args: quietFlags })
  const context = await phone()
  await signIn(await visit(context))
  signedIn = await context.storageState()
  await context.close()
})
// If `beforeAll` fails, either variable may still be undefined, hence the `?.`. After a full run
// the last test has already stopped the app, so `stop` is called a second time here.
afterAll(async () => {
  await browser?.close()
  app?.stop()
})

it('signs in, opens a page and goes back without errors, and keeps the password nowhere', async () => {
  const context = await phone(keepsBuild)
  // Collects the addresses of all requests and all console messages. The listeners belong to the
  // context and are added before its first page opens, so they also catch what happens during the
  // start.
  const seen: string[] = []
  const complaints: string[] = []
  context.on('request', request => seen.push(request.url()))
  context.on('console', message => {
    seen.push(message.text())
    if (['error', 'warning'].includes(message.type())) complaints.push(message.text())
  })
  context.on('weberror', error => complaints.push(error.error().message))

  const page = await visit(context)
  await page.getByRole('heading', { name: 'Sign in' }).waitFor()
  expect(await page.evaluate(() => localStorage.lang as string)).toBe('2')
  await signIn(page)
  await page.getByText('Equipment grouping').click()
  await at(page, groups)
  await page.goBack()
  await at(page, 'pages/index/index')

  // Spreading turns each storage into a plain object that `JSON.stringify` can write out. The
  // history state is included because it, too, outlasts a reload.
  const stored = await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }, history.state]))
  // Comparing the filtered list with an empty one, rather than counting, makes a failure show the
  // text that held the password. Request bodies aren't collected, so this covers addresses only.
  expect([...seen, stored].filter(text => text.includes('secret1'))).toEqual([])
  expect(complaints).toEqual([])
  await context.close()
})

it('signs in on the second try if home has failed to load', async () => {
  const context = await phone()
  const home = /\/home-.*\.js/
  await context.route(home, route => route.abort())
  const page = await visit(context)
  // Not awaited yet: `signIn` ends at home, which can't open before the second tap below. Awaiting
  // it here would block the test until the timeout.
  const arrived = signIn(page)
  // Playwright refuses to wait for a locator that matches several elements, so `first` allows for
  // a message that appears more than once.
  await page.getByText('Could not load').first().waitFor()
  await context.unroute(home)
  await page.getByRole('button', { name: 'Sign in' }).click()
  await arrived
  await context.close()
})

it("shows that a page's file is loading, as long as the user waits for it", async () => {
  const context = await phone({ storageState: signedIn })
  const page = await visit(context, '#/pages/index/index')
  // The promise's callback runs at once and puts the real `resolve` in here, so the variable is
  // ready before a request can arrive.
  let releaseFile = () => {}
  const late = new Promise<void>(resolve => (releaseFile = resolve))
  // Holds back each request for the file until `releaseFile` is called. Later requests then pass
  // without delay, because the promise stays resolved.
  await context.route(/feature-orders-.*js/, route => late.then(() => route.continue()))
  const loading = page.locator('.notice', { hasText: 'Loading' })
  await page.getByText('Order list').click()
  await loading.waitFor()
  await page.getByText('Equipment grouping').click()
  await at(page, groups)
  await page.goBack()
  await at(page, 'pages/index/index')
  // The file is still held back here. The notice has to go because the user has turned to another
  // page, not because the loading has ended.
  await loading.waitFor({ state: 'detached' })
  // A second tap on the same entry must show the notice again, although the first request for the
  // file may still be pending.
  await page.getByText('Order list').click()
  await loading.waitFor()
  releaseFile()
  await at(page, 'managementItem_15/order/list')
  await loading.waitFor({ state: 'detached' })
  await context.close()
})

it("says that the scanner has failed to load, and doesn't blame the QR code", async () => {
  const context = await phone({ storageState: signedIn })
  // Set before the visit, so that an attempt to load the file ahead of the tap would fail as well.
  await context.route(/ScannerView/, route => route.abort())
  const page = await visit(context, '#/pages/index/index')
  await page.getByText('Bind equipment').click()
  await page.getByText('Could not load').first().waitFor()
  await context.close()
})

it("offers a retry if the QR code reader has failed to load, and doesn't blame the photo", async () => {
  const context = await phone({ storageState: signedIn })
  const reader = /\.wasm/
  // Counts the attempts to load the reader, which shows below whether choosing a photo leads to
  // another one.
  let refused = 0
  await context.route(reader, route => {
    refused++
    return route.abort()
  })
  const page = await visit(context, '#/pages/index/index')
  await page.getByText('Bind equipment').click()
  await page.getByRole('button', { name: 'Try again' }).waitFor()
  // Any picture that the browser can decode will do as the photo, and a screenshot saves a file of
  // its own.
  const buffer = await page.screenshot()
  // Read just before the photo is chosen. Attempts made while the scanner opened must not count as
  // caused by the photo.
  const before = refused
  await page.locator('input[type=file]').setInputFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
  await expect.poll(() => refused).toBeGreaterThan(before)
  await page.getByRole('button', { name: 'Try again' }).waitFor()
  await context.unroute(reader)
  await page.getByRole('button', { name: 'Try again' }).click()
  // With the reader loaded, the app can judge the photo at last. The screenshot holds no fitting
  // code, so this message is now the right one.
  await page.getByText('Wrong QR code').first().waitFor()
  await context.close()
})

it('never resends a change that moves goods, even if its reply is lost', async () => {
  // A server in front of the app whose replies the test can take over through `answerInstead`. It
  // has an address of its own, so the saved sign-in isn't used and the test signs in by the form.
  const host = await hostApp(app.folder, app.address)
  const context = await phone(keepsBuild)
  const page = await context.newPage()
  await page.goto(host.address)
  await signIn(page)
  await page.getByText('Pickup code').click()
  await page.getByText('Hospital lobby').waitFor()
  await page.waitForTimeout(400) // the app ignores taps on what has just appeared
  await page.getByText('Hospital lobby').click()

  const done: ServerResponse[] = []
  // `push` returns the new length, at least 1, so the result is true for this path: the test has
  // taken over the reply and leaves it open. For other paths it is false and nothing is stored.
  host.answerInstead = (path, response) => path === '/nomall/cardc/set' && done.push(response) > 0
  await page.getByRole('button', { name: 'Void' }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect.poll(() => done.length).toBe(1)
  // The app keeps a temporary file until the whole request is sent.
  const hasLeft = () => page.evaluate(async () => (await (await navigator.storage.getDirectory()).keys().next()).done)
  await expect.poll(hasLeft).toBe(true)
  // Resets the connection after the request has arrived in full. To the app this looks like a
  // change that may have been carried out, but whose reply was lost.
  done[0]!.socket!.resetAndDestroy()
  await page.getByText('No response').first().waitFor()
  // A repeated request would have been added to `done` too, so one entry after the error message
  // means that the app didn't send the change again.
  expect(done).toHaveLength(1)
  await context.close()
  host.close()
})

it("can load every page's file", async () => {
  // Leaves out the addresses listed in `firstPages`. The others are opened one after the other in
  // a single page of the browser, which is much faster than a visit for each.
  const otherPages = Object.keys(pages).filter(address => !(address in firstPages))
  const context = await phone({ storageState: signedIn })
  // Runs before the app's own scripts. Only `fetch` is replaced, and module imports don't go
  // through it, so the files of the pages still load.
  await context.addInitScript(() => {
    window.fetch = () => new Promise(() => undefined) // the pages' data doesn't matter here
  })
  const page = await visit(context)
  await page.getByText('Equipment grouping').waitFor()
  const missing = await page.evaluate(async addresses => {
    // The last page that isn't marked as lying under another. Its identity as an element matters
    // below, not its content.
    const shown = () => [...document.querySelectorAll('.page:not(.under)')].at(-1)
    const faults: string[] = []
    for (const address of addresses) {
      const [before, start] = [shown(), performance.now()]
      location.hash = `#/${address}` // as if the user had typed it
      // Looks every 5 ms whether another element has become the top page, for at most 5 seconds. A
      // page whose file can't load leaves the old element in place.
      while (shown() === before && performance.now() - start < 5000) await new Promise(next => setTimeout(next, 5))
      // Asks again instead of looking at the clock, so a page that appears at the last moment
      // doesn't count as missing.
      if (shown() === before) faults.push(address)
    }
    return faults
  }, otherPages)
  expect(missing).toEqual([])
  await context.close()
})

it('offers a retry if the texts have failed to load, and starts once the network is back', async () => {
  const context = await phone()
  // Runs at every start in this context, so the reloads below keep the language too. The Russian
  // labels further down depend on it.
  await context.addInitScript(() => (localStorage.lang = '6'))
  const page = await visit(context)
  const texts = /assets\/texts-/
  await context.route(texts, route => route.abort())
  await page.reload()
  // Starts to wait before the tap, since the load event could otherwise pass unnoticed. The retry
  // is a full reload, which fails again while the route is in place.
  const begunAnew = page.waitForEvent('load')
  await page.getByRole('button', { name: 'Повторить' }).click()
  await begunAnew
  await page.getByText('Не удалось загрузить').first().waitFor()
  // `\w` matches only ASCII letters, digits and the underscore. A key in the form `word.word` is
  // therefore found, whereas a full stop between Russian words is not.
  expect(await page.locator('body').innerText()).not.toMatch(/\w\.\w/) // shows no key in place of a text

  await context.unroute(texts)
  // Removing the route doesn't tell the browser that the network is back, so the test sends the
  // event itself. The app has to start from it without a tap.
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await page.getByRole('heading', { name: 'Войти' }).waitFor()
  await context.close()
})

describe('a start', () => {
  it.each([
    { what: 'opens the page of its address if signed in', begins: groups, signed: true, opens: groups },
    {
      what: 'opens the sign-in page if signed out',
      begins: groups,
      signed: false,
      opens: 'pages/login/login',
    },
    {
      what: 'opens the sign-in page for an unknown address',
      begins: 'nowhere',
      signed: true,
      opens: 'pages/login/login',
    },
  ])('$what', async ({ begins, signed, opens }) => {
    // The table holds a boolean instead of the state itself, because `signedIn` is still undefined
    // when the table is built.
    const context = await phone(signed ? { storageState: signedIn } : {})
    await at(await visit(context, `#/${begins}`), opens)
    await context.close()
  })
})

it('keeps the page and its query on reload, and goes back to home from there', async () => {
  const context = await phone({ ...keepsBuild, storageState: signedIn })
  // Opened directly, so the browser's history holds no home page before it. The back button below
  // must lead there all the same.
  const page = await visit(context, `#/${groups}?id=7`)
  await page.reload()
  await at(page, groups)
  expect(page.url()).toContain('id=7')
  await page.locator('.bar button').first().click()
  await at(page, 'pages/index/index')
  await context.close()
})

/** Moves fingers that start near the centre of the screen. They rest before they lift, or the page would scroll on. */
async function fingersOn(page: Page) {
  // Touches sent through the DevTools protocol are handled like real ones. Events created by a
  // script would reach the app's listeners, but the browser wouldn't scroll or zoom.
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  // Each way is one finger: `x` and `y` are the distance it covers, `from` moves its start
  // sideways. With `apart`, the fingers start 20 pixels apart and end at (170, 310) and (230,
  // 510), about 209 pixels apart.
  return async (...ways: { from?: number; x: number; y: number }[]) => {
    // Nine steps from 0 to 1. An eighth has an exact binary form, so the sum reaches exactly 1 and
    // the fingers cover their whole way. Step 0 puts them down, the others move them.
    for (let part = 0; part <= 1; part += 0.125)
      await touch(
        part ? 'touchMove' : 'touchStart',
        ways.map(({ from = 0, x, y }, at) => ({ x: 200 + from + x * part, y: 400 + 20 * at + y * part })),
      )
    await wait(100)
    // An empty list of points lifts all fingers at once.
    await touch('touchEnd', [])
  }
}
/** Far enough for a pinch, even if a busy browser skips a step. */
const apart = [
  { x: -30, y: -90 },
  { x: 30, y: 90 },
]
/**
 * The fingers start at x = 50 and x = 350 and end at 180 and 220. Their horizontal distance thus
 * shrinks from 300 to 40 pixels without their paths crossing.
 */
const together = [
  { from: -150, x: 130, y: 0 },
  { from: 150, x: -130, y: 0 },
]

it('moves a zoomed page with one finger', async () => {
  // `isMobile` makes the browser treat the page as a phone does, which the zoom by two fingers
  // depends on.
  const context = await phone({ storageState: signedIn, isMobile: true })
  const page = await visit(context, '#/managementItem_3/goodsList/goodsList')
  await page.locator('.scroll-row').first().waitFor()
  const move = await fingersOn(page)
  // How far the visible part lies from the left and top edges of the page's viewport. Without
  // zoom, both values are 0.
  const corner = () => page.evaluate(() => [visualViewport!.offsetLeft, visualViewport!.offsetTop])
  await move(...apart)
  // The smaller of the two offsets must be above 0, so that there is room to move both to the left
  // and up. Otherwise the checks below could pass without any movement.
  await expect.poll(async () => Math.min(...(await corner()))).toBeGreaterThan(0)
  // Each call drags again, so polling it repeats the gesture until the edge is reached.
  const after = async (x: number, y: number) => {
    await move({ x, y })
    return corner()
  }
  // The list scrolls first, as far as it can.
  await expect.poll(() => after(0, 300)).toContain(0)
  // Dragging to the right brings the left edge into view. The vertical offset must stay at 0
  // meanwhile.
  await expect.poll(() => after(150, 0)).toEqual([0, 0])
  await context.close()
})

it.each([
  { on: 'a map', height: 844, opener: 'Location' },
  { on: 'a wheel', height: 560, opener: 'Campus' },
])('zooms the page out with two fingers on $on', async ({ height, opener }) => {
  const still = { viewport: { width: 390, height }, reducedMotion: 'reduce' } as const // opens the sheet at once
  const context = await phone({ storageState: signedIn, isMobile: true, ...still })
  const information = 'managementItem_2/setMachineMessage/setMachineMessage'
  const page = await visit(context, `#/${information}?machine_id=392&machine_type=10&machine_state=1`)
  const button = page.getByRole('button', { name: opener })
  await button.waitFor()
  const move = await fingersOn(page)
  const scale = () => page.evaluate(() => visualViewport!.scale)
  await move(...apart)
  await expect.poll(scale).toBeGreaterThan(1.2)
  // In the zoomed page the button may lie outside the visible part. A dispatched event needs no
  // position on the screen and doesn't move the view.
  await button.dispatchEvent('click')
  await page.locator('.map img, .wheel').first().waitFor()
  await move(...together)
  // Exactly 1, not just less than before: the user must get the whole page back although the
  // fingers are on the map or wheel.
  await expect.poll(scale).toBe(1)
  await context.close()
})

it("doesn't zoom the page on a pinch on a video", async () => {
  const context = await phone({ storageState: signedIn, isMobile: true })
  const page = await visit(context, '#/managementItem_11/sourceMaterial/sourceMaterial')
  await page.getByRole('button', { name: 'Video 1' }).click()
  await page.locator('.screen-view video').waitFor()
  const move = await fingersOn(page)
  await move(...apart)
  // The same movement takes the page beyond 1.2 in the test with the map and the wheel, so a scale
  // of 1 here isn't due to too small a pinch.
  expect(await page.evaluate(() => visualViewport!.scale)).toBe(1)
  await context.close()
})

it('signs in and opens pages on a phone that forbids storage', async () => {
  const context = await phone()
  await context.addInitScript(() => {
    for (const name of ['localStorage', 'sessionStorage'] as const)
      Object.defineProperty(window, name, {
        // The property itself throws, as in a browser that blocks storage. Code that guards only
        // `getItem` or `setItem` would fail already when it reads `localStorage`.
        get() {
          throw new DOMException('forbidden', 'SecurityError')
        },
      })
  })
  const page = await visit(context)
  await signIn(page)
  await page.getByText('Equipment grouping').click()
  await at(page, groups)
  await context.close()
})

it('leaves the app on a step back from the sign-in page of an expired session', async () => {
  const context = await phone({ storageState: signedIn })
  const page = await visit(context, '#/pages/index/index')
  // Set after the start, so home opens with a valid session. From then on each of these calls gets
  // the status on which the app shows the sign-in page.
  await context.route('**/nomall/**', route => route.fulfill({ json: { status: 1003 } }))
  await page.getByText('Equipment grouping').click()
  await page.getByRole('heading', { name: 'Sign in' }).waitFor()
  await page.goBack()
  // The blank page is the tab's first history entry, from before the visit. Reaching it in one
  // step shows that no page of the expired session is left behind the sign-in page.
  await page.waitForURL('about:blank')
  await context.close()
})

it('runs no foreign scripts', async () => {
  const context = await phone()
  const page = await visit(context)
  // Not awaited here: the promise resolves once both scripts have been reported.
  const refused = page.evaluate(
    address =>
      new Promise<string[]>(resolve => {
        const directives: string[] = []
        addEventListener('securitypolicyviolation', event => {
          // `push` returns the new length, so the second report ends the wait. The listener is
          // added before the scripts, or a report could be missed.
          if (directives.push(`${event.effectiveDirective} ${event.blockedURI}`) === 2) resolve(directives)
        })
        document.body.append(Object.assign(document.createElement('script'), { src: address }))
        document.body.append(Object.assign(document.createElement('script'), { textContent: 'window.foreign = true' }))
      }),
    'https://elsewhere.invalid/x.js',
  )
  // The two reports may come in either order, hence the sorting.
  expect((await refused).sort()).toEqual(['script-src-elem https://elsewhere.invalid/x.js', 'script-src-elem inline'])
  // A policy that only reports would send the same events, yet let the inline script run. This
  // check tells the two apart.
  expect(await page.evaluate(() => 'foreign' in window)).toBe(false)
  await context.close()
})

it('shows pictures from any https address', async () => {
  const context = await phone()
  const page = await visit(context)
  // Replaces only the network. A content policy that forbids the address would still stop the
  // picture, and `decode` would reject. The file's path is relative to the folder in which the
  // tests run.
  await context.route('https://elsewhere.invalid/*', route => route.fulfill({ path: 'public/icon-180.png' }))
  const width = page.evaluate(async () => {
    const picture = Object.assign(new Image(), { src: 'https://elsewhere.invalid/member.png' })
    await picture.decode()
    return picture.naturalWidth
  })
  // The width of the file served above, which shows that the picture was really decoded.
  expect(await width).toBe(180)
  await context.close()
})

it("doesn't run in another site's frame", async () => {
  // Port 0 lets the system choose a free port. This gives the outer page an origin other than the
  // app's.
  const another = createServer((_, response) => {
    response.setHeader('Content-Type', 'text/html').end(`<iframe src="${app.address}"></iframe>`)
  }).listen(0, '127.0.0.1')
  await once(another, 'listening')
  const context = await phone()
  const page = await context.newPage()
  await page.goto(`http://127.0.0.1:${(another.address() as AddressInfo).port}`)
  const frame = page.frameLocator('iframe')
  await frame.getByRole('link', { name: 'tolvo' }).waitFor()
  // The link has appeared by now, so the frame has finished its decision. With neither a script
  // element nor the app's root element left, nothing of the app is on show there.
  expect(await frame.locator('script, #app').count()).toBe(0)
  await context.close()
  another.close()
})

it('opens on every visit if the server redirects "/" to "/index.html"', async () => {
  // Redirects only the bare `/` and fetches everything else from the real server. `fetch` is given
  // the request's own path, query included.
  const another = createServer((request, response) => {
    if (request.url === '/') return response.writeHead(302, { Location: '/index.html' }).end()
    void fetch(app.address + request.url).then(async reply => {
      // The type must be passed on, because browsers refuse module scripts and service workers
      // that have no JavaScript type.
      response.setHeader('Content-Type', reply.headers.get('Content-Type') ?? '')
      response.end(Buffer.from(await reply.arrayBuffer()))
    })
  }).listen(0, 'localhost')
  await once(another, 'listening')
  const address = `http://localhost:${(another.address() as AddressInfo).port}`
  const context = await phone(keepsBuild)
  // The second visit is the one that matters, as it can come from the stored build. Browsers
  // reject a redirected response that a service worker returns for a navigation, so a start page
  // stored that way wouldn't open.
  for (let visits = 0; visits < 2; visits++) {
    const page = await context.newPage()
    await page.goto(address)
    await page.getByRole('heading', { name: 'Sign in' }).waitFor()
    await untilStored(page)
  }
  await context.close()
  another.close()
})

// Some of the following tests change the server's files, and the last one stops it.
it('stores a build that was incomplete at first, once it is complete', async () => {
  // The names of built files have a changing part, so the file is looked up by its beginning. If
  // none fits, the renaming below throws.
  const file = `${app.folder}/assets/${readdirSync(`${app.folder}/assets`).find(name => name.startsWith('drink-editor'))!}`
  renameSync(file, `${app.folder}/late`)
  const context = await phone(keepsBuild)
  const page = await visit(context)
  const isRegistered = () => page.evaluate(async () => Boolean(await navigator.serviceWorker.getRegistration()))
  // Waits for the registration first, since "not registered" is also true before the app has
  // tried. The browser drops a new registration if its first installation fails, which the missing
  // file causes.
  await expect.poll(isRegistered).toBe(true)
  await expect.poll(isRegistered).toBe(false)
  // Also needed by the tests after this one, which use the same folder.
  renameSync(`${app.folder}/late`, file)
  await untilStored(page)
  await context.close()
})

// These tests share one page and run in order. Each of them has to close its overlays, and the
// size of the window carries over to the next.
describe('at a computer', () => {
  const mouse: BrowserContextOptions = { hasTouch: false, reducedMotion: 'reduce' }
  const orders = 'managementItem_15/order/list'
  const contacts = 'managementItem_17/service/service'
  let context: BrowserContext
  let page: Page
  // Changes only the hash, so the app keeps running and the pages opened before may stay in the
  // document. `void` keeps the assigned text from being returned.
  const open = async (address: string) => {
    await page.evaluate(to => void (location.hash = to), `#/${address}`)
    await at(page, address)
  }
  // Covered pages can remain in the document but are inert. Without this filter a locator could
  // find the same text in a page below.
  const top = () => page.locator('.page:not([inert])')
  /** How far the top page has been scrolled. */
  const scrolled = (within = '.page:not([inert])') =>
    page.evaluate(
      on => Math.max(...[...document.querySelectorAll(`${on}, ${on} *`)].map(part => part.scrollTop)),
      within,
    )
  // The pointer rests near the left edge of a window 1366 pixels wide, so the wheel is turned away
  // from the middle of the window.
  async function wheelBeside() {
    await page.mouse.move(100, 200)
    await page.mouse.wheel(0, 100)
  }
  // Drags from just inside the left edge to just inside the right one, at half height, which
  // selects a text of one line completely. Returns the selected text.
  async function dragOver(text: Locator) {
    const { x, y, width, height } = (await text.boundingBox())!
    await page.mouse.move(x + 1, y + height / 2)
    await page.mouse.down()
    await page.mouse.move(x + width - 1, y + height / 2, { steps: 3 })
    await page.mouse.up()
    return page.evaluate(() => String(getSelection()))
  }

  // A press at the centre that slips 5 pixels to the right before it is released. The app must
  // still take this for a click.
  async function tapUnsteadily(on: Locator) {
    await on.hover() // waits until it stands still
    await page.mouse.down()
    const { x, y, width, height } = (await on.boundingBox())!
    await page.mouse.move(x + width / 2 + 5, y + height / 2)
    await page.mouse.up()
  }

  beforeAll(async () => {
    context = await phone({ storageState: signedIn, viewport: { width: 1366, height: 420 }, ...mouse })
    page = await visit(context, `#/${orders}`)
  })
  afterAll(() => context.close())

  it('scrolls pages and overlays by the mouse wheel from anywhere, and by keys without a click first', async () => {
    await top().getByText('DD0').first().waitFor()
    await wheelBeside()
    await expect.poll(() => scrolled()).toBeGreaterThan(50)
    await open('managementItem_2/machineList/machineList')
    await top().getByText('Central Station').first().waitFor()
    await page.keyboard.press('PageDown')
    await expect.poll(() => scrolled()).toBeGreaterThan(150)
    await page.keyboard.press('Home')
    await expect.poll(() => scrolled()).toBe(0)
    await page.mouse.click(390, 300) // after a click here, browser and app must not both scroll
    // Each key press must add exactly 40 pixels. If the browser scrolled as well, the sum would be
    // larger.
    for (const by of [40, 80, 120]) {
      await page.keyboard.press('ArrowDown')
      await expect.poll(() => scrolled()).toBe(by)
    }
    await page.keyboard.press('Home')
    await expect.poll(() => scrolled()).toBe(0)

    // Makes the window so low that the filter sheet doesn't fit and has something to scroll.
    await page.setViewportSize({ width: 1366, height: 300 })
    await top().locator('.filter-button').click()
    await page.getByRole('dialog').waitFor()
    await wheelBeside()
    await expect.poll(() => scrolled('.mask')).toBeGreaterThan(20)
    await page.keyboard.press('PageUp')
    await expect.poll(() => scrolled('.mask')).toBe(0)
    await page.keyboard.press('Escape')
    await page.locator('.mask').waitFor({ state: 'detached' })
    // The page below was at the top when the sheet opened, so wheel and keys must have moved the
    // sheet alone.
    expect(await scrolled()).toBe(0)
    await page.setViewportSize({ width: 1366, height: 768 })
  })

  it('selects a text by a drag without opening its row, but opens the row on an unsteady click', async () => {
    await open(orders)
    const card = top().locator('article').first()
    const [number, amount] = [card.getByText('DD0'), card.locator('dd').last()]
    for (const text of [number, amount]) expect(await dragOver(text)).toBe(await text.innerText())
    await open(contacts)
    expect(await dragOver(top().getByText('13900139000').first())).toBe('13900139000')
    // Neither another page nor a sheet has opened from the drag.
    expect([page.url(), await page.locator('.mask').count()]).toEqual([`${app.address}/#/${contacts}`, 0])
    await open('managementItem_3/cloudGoods/cloudGoods')
    await tapUnsteadily(top().locator('img[src*=drinks]').first())
    await top().locator('input:checked').waitFor()
    await open(orders)
    // Leaves a text selected on purpose. The click that follows must open the order even though
    // there is a selection from before.
    await dragOver(amount)
    await tapUnsteadily(amount)
    await at(page, 'managementItem_15/order/detail')
  })

  it('closes a sheet only if the press began on the backdrop', async () => {
    await open('managementItem_2/machineList/machineList')
    await top().getByText('Settings').first().click()
    const sheet = page.getByRole('dialog')
    // After a press on one element and a release on another, the browser sends the click to their
    // common ancestor. Such a click can look like one on the backdrop, though the user only
    // slipped off the sheet.
    await sheet.getByText('Edit information').hover()
    await page.mouse.down()
    await page.mouse.move(20, 20)
    await page.mouse.up()
    // Looks for an inert element around the sheet, because a mere search for the dialog would not
    // show whether it still takes input.
    expect(await sheet.evaluate(on => on.closest('[inert]'))).toBeNull()
    await page.mouse.click(20, 20)
    await sheet.waitFor({ state: 'detached' })
  })

  it('lets the user type into a popup that a double click has opened', async () => {
    await open(groups)
    // The second click comes when the popup may already be opening, and must not take the focus
    // away from its field.
    await top().locator('.page-foot button').dblclick()
    await page.waitForFunction(() => document.activeElement!.matches('[role=dialog] input'))
    await page.keyboard.press('Escape')
    await page.getByRole('dialog').waitFor({ state: 'detached' })
  })

  it('asks before a reload only if input would be lost', async () => {
    await open(contacts)
    let asked = 0
    // Once a listener exists, Playwright leaves the dialog to it, and the reload would hang
    // without an answer. Accepting means to leave the page and lose the input.
    page.on('dialog', dialog => {
      asked++
      void dialog.accept()
    })
    // The dialog appears during the reload, so a higher count afterwards means that this reload
    // asked.
    const asks = async () => {
      const before = asked
      await page.reload()
      return asked > before
    }
    // A search text is no input that could be lost, so it must not cause the question.
    await top().getByRole('searchbox').fill('Day')
    expect(await asks()).toBe(false)
    const edit = async () => {
      await top().getByText('Day support').click()
      await page.getByRole('button', { name: 'Edit' }).click()
    }
    await edit()
    const name = top().getByRole('textbox').first()
    // Waits for the saved name, so that the changes below start from the loaded record and not
    // from an empty field.
    await expect.poll(() => name.inputValue()).toBe('Day support')
    await name.fill('Day support 2')
    // Back to the saved value: what counts is a difference from the record, not that the user has
    // typed.
    await name.fill('Day support')
    expect(await asks()).toBe(false)
    await expect.poll(() => name.inputValue()).toBe('Day support')
    await name.fill('Day support 2')
    expect(await asks()).toBe(true)
    // The accepted reload has dropped the change, and the field shows the saved name again.
    await expect.poll(() => name.inputValue()).toBe('Day support')

    await open(groups)
    await top().getByRole('heading', { name: 'Equipment grouping' }).waitFor()
    await top().locator('.page-foot button').click()
    await page.getByRole('dialog').getByRole('textbox').fill('Hall')
    expect(await asks()).toBe(true)
  })

  it("doesn't ask before a phone call, but again before a reload after it", async () => {
    // A tab of its own, since it gets no more clicks: the browser asks which program should make the call.
    const tab = await visit(context, '#/managementItem_3/goodsAddNew/goodsAddNew')
    // Counts for this tab alone, as the listener of the test before belongs to the other page.
    let asked = 0
    tab.on('dialog', dialog => {
      asked++
      void dialog.accept()
    })
    await tab.getByRole('textbox').first().fill('Half filled')
    // Moves on within the app, so the half-filled form remains open below and its input could
    // still be lost.
    await tab.evaluate(() => void (location.hash = '#/managementItem_15/abnormalOrders/abnormalOrders'))
    await tab.locator('[href^=tel]').first().click()
    await tab.waitForFunction(() => onbeforeunload) // a tap on a phone number suspends the warning for a moment
    expect(asked).toBe(0)
    await tab.goBack()
    await tab.reload()
    // One question in total: the reload asked, the call and the step back did not.
    expect(asked).toBe(1)
    await tab.close()
  })
})

describe('a newer build on the server', () => {
  const newGoods = 'managementItem_3/goodsAddNew/goodsAddNew'

  it("doesn't replace the older build in open pages, but opens at the next start", async () => {
    const context = await phone(keepsBuild)
    const page = await visit(context)
    await signIn(page)
    await untilStored(page)
    // Read before the newer build arrives, for comparison with the page's script afterwards.
    const older = await startFile(page)
    await page.evaluate(address => void (location.hash = address), `#/${newGoods}`)
    await page.getByRole('textbox').first().fill('Half filled')
    // Listed before the newer build is deployed, so these are names of the older one. The text
    // files and the `.wasm` file are left out of the check.
    const files = readdirSync(`${app.folder}/assets`).filter(name => !/texts-|\.wasm$/.test(name))
    const build = deployNewerBuild(app.folder, 'whole')

    // Requests each file from within the page, where the service worker can answer from its store.
    // Files that arrive become empty lists, which `flat` removes, so only the names of missing
    // files remain.
    const gone = await page.evaluate(
      names =>
        Promise.all(names.map(async name => ((await fetch(`./assets/${name}`)).ok ? [] : name))).then(all =>
          all.flat(),
        ),
      files,
    )
    expect(gone).toEqual([])
    await untilStored(page)
    // The same start script and the text still in the field show that the open page was neither
    // replaced nor reloaded.
    expect([await startFile(page), await page.getByRole('textbox').first().inputValue()]).toEqual([
      older,
      'Half filled',
    ])
    // Opened while the older page is still there: a new start must not have to wait until all old
    // pages are closed.
    const next = await visit(context)
    expect(await startFile(next)).toContain(build)
    await context.close()
  })

  it('is offered on the sign-in page once a tap needs a deleted file, if the phone has stored no build', async () => {
    const context = await phone()
    const ahead = /\/pages-.*\.js/
    await context.route(ahead, () => undefined) // never answered
    // This wait and the one for the `update-` file begin before the visit, since both events can
    // occur during the start.
    const fetchesAhead = context.waitForEvent('request', request => ahead.test(request.url()))
    await context.addInitScript(() => {
      CacheStorage.prototype.match = () => Promise.reject(new DOMException('forbidden', 'SecurityError'))
    })
    const begun = context.waitForEvent('response', response => response.url().includes('/update-'))
    const page = await visit(context)
    // The app must have this file completely before the newer build replaces the files on the
    // server.
    await (await begun).finished()
    await fetchesAhead
    const build = deployNewerBuild(app.folder, 'whole')
    await page.getByText('English').click()
    await page.getByText('A new version is available').waitFor()
    await page.getByRole('button', { name: 'Confirm' }).click()
    // Confirming loads the page anew, so the script's address is polled until the new document is
    // there.
    await expect.poll(() => startFile(page)).toContain(build)
    await context.close()
  })

  it('is ignored until its upload is complete', async () => {
    const context = await phone(keepsBuild)
    const page = await visit(context)
    await untilStored(page)
    const older = await startFile(page)
    // With no page left open, nothing but the incomplete upload can keep the next start on the
    // older build.
    await page.close()
    const build = deployNewerBuild(app.folder, 'half')
    const next = await visit(context)
    // Goes on to use the app, not just its start page, so that files loaded later must fit the
    // older build too.
    await signIn(next)
    await next.getByText('Equipment grouping').click()
    await at(next, groups)
    expect(await startFile(next)).toBe(older)

    deployNewerBuild(app.folder, 'the rest')
    // Waits for the completed build to be stored, or the reload could still open the older one.
    await untilStored(next)
    await next.reload()
    expect(await startFile(next)).toContain(build)
    await context.close()
  })
})

it('opens the sign-in page offline, in the selected language', async () => {
  const context = await phone(keepsBuild)
  const page = await visit(context)
  await page.evaluate(() => navigator.serviceWorker.ready)
  await page.getByText('English').click()
  // Without `exact`, the text would also match longer ones that contain it, in any case of
  // letters.
  await page.getByText('Français', { exact: true }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await page.getByRole('heading', { name: 'Connexion' }).waitFor()
  /** Whether the phone has stored the start page and the French texts. */
  const holdsTexts = () =>
    page.evaluate(async () => {
      // Collects the stored requests from all caches, because the test doesn't rely on a cache's
      // name. `caches.match` searches all of them as well.
      const stores = await Promise.all((await caches.keys()).map(name => caches.open(name)))
      const kept = (await Promise.all(stores.map(store => store.keys()))).flat()
      return Boolean(await caches.match('./')) && kept.some(({ url }) => url.includes('texts-fr-'))
    })
  await expect.poll(holdsTexts).toBe(true)

  // Has to come after the check above, since nothing more can be stored once the server is gone.
  // The poll then waits until connections really fail, so the reload can't get an answer from the
  // network.
  app.stop()
  await expect
    .poll(() =>
      fetch(app.address).then(
        () => 'there',
        () => 'gone',
      ),
    )
    .toBe('gone')
  await page.reload() // in an automated browser, a new page may hang while a service worker takes over
  // The French heading proves both points: the start page came from the store, and so did the
  // texts of the selected language.
  await page.getByRole('heading', { name: 'Connexion' }).waitFor()
  await context.close()
})
