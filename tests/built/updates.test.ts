// How the app recovers from a server that sends incomplete, wrong or redirected files.
import { cpSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import type { ServerResponse } from 'node:http'
import { chromium, type Browser, type BrowserContext, type Page, type Worker } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest'
import { findBrowser, quietFlags } from '../../scripts/browser.mjs'
import { serveApp } from '../../scripts/serve.mjs'
import { hostApp, untilStored } from './host'
import { deployNewerBuild, hashOf } from './newerBuild'

let app: Awaited<ReturnType<typeof serveApp>>
let browser: Browser
let host: Awaited<ReturnType<typeof hostApp>>
let phone: BrowserContext

beforeAll(async () => {
  app = await serveApp()
  browser = await chromium.launch({ executablePath: findBrowser({ forTests: true }), args: quietFlags })
})
afterAll(async () => {
  await browser?.close()
  app?.stop()
})
beforeEach(async () => {
  host = await hostApp(app.folder, app.address)
  phone = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, reducedMotion: 'reduce' })
})
afterEach(async () => {
  await phone.close()
  host.close()
})

async function visit(address = host.address) {
  const page = await phone.newPage()
  await page.goto(address)
  return page
}
const opens = (page: Page) => page.getByRole('heading', { name: 'Sign in' }).waitFor()
async function triesToSignIn(page: Page) {
  await page.getByPlaceholder('Account').fill('demo')
  await page.getByPlaceholder('Password').fill('secret1')
  await page.getByRole('button', { name: 'Sign in' }).click()
}
async function signsIn(page: Page) {
  await triesToSignIn(page)
  await page.getByText('Equipment grouping').waitFor()
}
/** Repeats an action until the app asks this. If the server replies too late, the app shows an error instead. */
async function untilAsked(page: Page, question: string, act: () => Promise<void>) {
  const isAsked = () =>
    page
      .getByText(question)
      .waitFor({ timeout: 8000 })
      .then(
        () => true,
        () => false,
      )
  do await act()
  while (!(await isAsked()))
}
/** Deploys the service worker of a build in which only `index.html` has changed. `uploadPage` uploads that file. */
function deployChangedPage(): { uploadPage: () => void } {
  const read = (name: string) => readFileSync(`${host.folder}/${name}`, 'utf8')
  const older = read('index.html')
  const newer = older.replace('</body>', '<!-- newer --></body>')
  writeFileSync(`${host.folder}/sw.js`, read('sw.js').replace(hashOf(older), hashOf(newer)))
  return { uploadPage: () => writeFileSync(`${host.folder}/index.html`, newer) }
}
/** Waits until the newer service worker has taken over. Until then, a start may hang in an automated browser. */
const newerTakesOver = () => {
  const state = (worker: Worker) => worker.evaluate('serviceWorker.state').catch(() => 'gone')
  return expect.poll(() => Promise.all(phone.serviceWorkers().map(state))).not.toContain('installed')
}
/** For `answerInstead`, which returns true if it has answered. */
const yes = (response: ServerResponse) => Boolean(response)
/** Makes browsers cache a reply for a year. */
const lasting = { 'Cache-Control': 'max-age=31536000' }

describe('an incomplete file', () => {
  it.each([
    [
      'arrived empty',
      (response: ServerResponse) => response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end(),
    ],
    ['arrived as a cacheable error', (response: ServerResponse) => response.writeHead(404, lasting).end('gone')],
  ])('that %s on the first visit is replaced once the server has the whole file', async (_, answer) => {
    const spoiled = [host.file('cipher'), host.file('home'), host.file('texts-en')]
    host.answerInstead = (path, response) => spoiled.some(file => file.test(path)) && yes(answer(response))
    await (await visit()).getByText('Could not load').first().waitFor()
    host.answerInstead = () => false
    const page = await visit()
    await untilStored(page)
    await page.close()
    await signsIn(await visit())
  })

  it('that arrived empty on the first visit is requested again by a restart', async () => {
    host.answerInstead = (path, response) =>
      /assets\/(?!start|texts)/.test(path) &&
      yes(response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end())
    const page = await visit()
    await untilAsked(page, 'This can only open after the app restarts', () => triesToSignIn(page))
    host.answerInstead = () => false
    const begunAnew = page.waitForEvent('load')
    await page.getByRole('alertdialog').getByRole('button', { name: 'Confirm' }).click()
    await begunAnew
    await signsIn(page)
    await untilStored(page)
  })

  it('that the phone has stored is replaced by the next build, even if the server leaves some requests unanswered', async () => {
    const page = await visit()
    await untilStored(page)
    await page.evaluate(async () => {
      for (const name of await caches.keys()) {
        const store = await caches.open(name)
        for (const { url } of await store.keys())
          if (/cipher|home/.test(url))
            await store.put(url, new Response('', { headers: { 'Content-Type': 'text/javascript' } }))
      }
    })
    const { uploadPage } = deployChangedPage()
    const worker = `${host.folder}/sw.js`
    writeFileSync(worker, readFileSync(worker, 'utf8').replace('seconds * 1000', '1000')) // a timeout of 1 s
    await (await phone.newCDPSession(page)).send('Network.clearBrowserCache')
    const unanswered = new Set<string>()
    host.answerInstead = (path, { req }) =>
      /sw\.js/.test(req.headers.referer ?? '') &&
      (path === '/' || host.file('home').test(path)) &&
      !unanswered.has(path) &&
      Boolean(unanswered.add(path))
    await page.evaluate(async () => {
      const kept = await navigator.serviceWorker.ready
      await kept.update()
      await new Promise(resolve => kept.installing!.addEventListener('statechange', resolve, { once: true }))
    })
    uploadPage()
    await untilStored(page)
    expect(unanswered.size).toBe(2)
    await page.close()
    await signsIn(await visit())
  })

  it('that a browser without a service worker has cached is replaced on the next try', async () => {
    const withoutWorker = await browser.newContext({ serviceWorkers: 'block' })
    const spoiled = [host.file('home'), host.file('texts-en')]
    host.answerInstead = (path, response) =>
      spoiled.some(file => file.test(path)) &&
      yes(response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end())
    const page = await withoutWorker.newPage()
    await page.goto(host.address)
    await page.getByText('Could not load').first().waitFor()
    spoiled.pop()
    await page.reload()
    await triesToSignIn(page)
    await page.getByText('Could not load').first().waitFor()
    host.answerInstead = () => false
    await page.getByRole('button', { name: 'Sign in' }).click()
    await page.getByText('Equipment grouping').waitFor()
    await withoutWorker.close()
  })
})

it('opens home within two starts after its file arrived empty, in a signed-in browser without a service worker', async () => {
  const withoutWorker = await browser.newContext({ serviceWorkers: 'block' })
  const start = async () => {
    const page = await withoutWorker.newPage()
    await page.goto(host.address)
    return page
  }
  await signsIn(await start())
  deployNewerBuild(host.folder, 'whole')
  host.answerInstead = (path, response) =>
    host.file('home').test(path) &&
    yes(response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end())
  await (await start()).getByText('Could not load').first().waitFor()
  let asked = 0
  host.answerInstead = path => host.file('home').test(path) && !++asked // only counts the requests
  const second = await start()
  // Usually, the browser has cached the empty file. If not, home opens at once.
  await second.getByText('Could not load').first().or(second.getByText('Equipment grouping')).waitFor()
  await expect.poll(() => asked).toBeGreaterThan(0)
  await (await start()).getByText('Equipment grouping').waitFor()
  await withoutWorker.close()
})

describe('a build that the server sends with wrong headers', () => {
  const wrong = { 'Content-Type': 'text/plain', 'Content-Security-Policy': "default-src 'none'" }

  it('opens once the phone has stored it', async () => {
    const page = await visit()
    await untilStored(page)
    const build = deployNewerBuild(host.folder, 'whole')
    host.answerInstead = (path, response) =>
      /^\/(assets\/.*)?$/.test(path) &&
      yes(response.writeHead(200, wrong).end(readFileSync(`${host.folder}${path.replace(/\/$/, '/index.html')}`)))
    await untilStored(page)
    await page.close()
    const next = await visit()
    await signsIn(next)
    expect(await next.locator('script[type=module]').first().getAttribute('src')).toContain(build)
  })

  it('opens even if the phone has stored the wrong headers', async () => {
    const page = await visit()
    await untilStored(page)
    await page.evaluate(async headers => {
      for (const name of await caches.keys()) {
        const store = await caches.open(name)
        for (const { url } of await store.keys())
          await store.put(url, new Response(await (await store.match(url))!.blob(), { headers }))
      }
    }, wrong)
    await page.close()
    await signsIn(await visit())
  })
})

it("in a browser without a service worker, says that home can't load, and restarts only once", async () => {
  const withoutWorker = await browser.newContext({ serviceWorkers: 'block' })
  const page = await withoutWorker.newPage()
  await page.goto(host.address)
  const refused = { 'Content-Type': 'text/plain', 'X-Content-Type-Options': 'nosniff' }
  host.answerInstead = (path, response) =>
    host.file('home').test(path) && yes(response.writeHead(200, refused).end(readFileSync(host.folder + path)))
  let starts = 0
  page.on('load', () => starts++)
  const said = page.getByText('Could not load').first()
  await triesToSignIn(page)
  await said.waitFor()
  const begunAnew = page.waitForEvent('load')
  await page.getByRole('button', { name: 'Sign in' }).click()
  await begunAnew
  await said.waitFor()
  await triesToSignIn(page)
  await said.waitFor()
  expect(starts).toBe(1)
  await withoutWorker.close()
})

describe('a style sheet', () => {
  const sendPart = (path: string, name: RegExp, share: number, response: ServerResponse) => {
    if (!name.test(path)) return false
    const body = readFileSync(host.folder + path)
    return yes(
      response.writeHead(200, { 'Content-Type': 'text/css', ...lasting }).end(body.subarray(0, body.length * share)),
    )
  }

  it('for the whole app is replaced if it has arrived empty', async () => {
    let requests = 0
    host.answerInstead = (path, response) =>
      !requests && sendPart(path, /start-.*css/, 0, response) && Boolean(++requests)
    const page = await visit()
    await expect
      .poll(() => page.evaluate(() => getComputedStyle(document.querySelector('.btn') ?? document.body).color))
      .toBe('rgb(255, 255, 255)')
  })

  it.each([
    ['empty', 0],
    ['incomplete', 0.5],
  ])('is replaced before its page shows if it has arrived %s, even without a service worker', async (_, share) => {
    const withoutWorker = await browser.newContext({ serviceWorkers: 'block' })
    host.answerInstead = (path, response) => sendPart(path, /home-.*css/, share, response)
    const page = await withoutWorker.newPage()
    await page.goto(host.address)
    await triesToSignIn(page)
    await page.getByText('Could not load').first().waitFor()
    host.answerInstead = () => false
    const display = () => page.locator('.home-header .account').evaluate(account => getComputedStyle(account).display)
    await page.getByRole('button', { name: 'Sign in' }).click()
    expect(await display()).toBe('flex')
    await page.reload()
    expect(await display()).toBe('flex')
    await withoutWorker.close()
  })
})

it('replaces incomplete texts on the second visit', async () => {
  host.answerInstead = (path, response) => {
    if (!host.file('texts-en').test(path)) return false
    const body = readFileSync(host.folder + path)
    return yes(response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end(body.subarray(0, 20_000)))
  }
  const page = await visit()
  await page.getByText('Could not load').first().waitFor()
  await page.close()
  host.answerInstead = () => false
  await opens(await visit())
})

it("opens on a phone that has lost a part of the stored build, or can't read it", async () => {
  const page = await visit()
  await untilStored(page)
  await page.evaluate(async () => {
    for (const name of await caches.keys()) {
      const store = await caches.open(name)
      for (const { url } of await store.keys())
        if (/start-.*js/.test(url))
          await store.put(url, new Response('', { headers: { 'Content-Type': 'text/javascript' } }))
    }
  })
  await page.close()
  const next = await visit()
  await opens(next)
  await phone.serviceWorkers()[0]!.evaluate(() => {
    const refuse = () => Promise.reject(new Error('out of order'))
    Object.assign(CacheStorage.prototype, { open: refuse, match: refuse })
  })
  await next.reload()
  await opens(next)
})

describe('a failed start', () => {
  it('due to an incomplete script or a missing style sheet says so, and offers a retry', async () => {
    const another = await browser.newContext()
    const unstyled = await another.newPage()
    await unstyled.route(/start-.*css/, route => route.abort())
    await unstyled.goto(host.address)
    host.answerInstead = (path, response) => {
      if (!host.file('start').test(path)) return false
      const body = readFileSync(host.folder + path)
      response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end(body.subarray(0, body.length / 2))
      return true
    }
    const page = await visit()
    const again = page.getByRole('link', { name: 'Try again' })
    expect(await again.isVisible()).toBe(false) // shows late, since most starts are faster
    await page.getByText('Приложение не открылось').waitFor()
    await unstyled.getByText('Приложение не открылось').waitFor()
    host.answerInstead = () => false
    await again.click()
    await opens(page)
    await unstyled.unrouteAll()
    await unstyled.getByRole('link', { name: 'Try again' }).click()
    await opens(unstyled)
    await another.close()
  })

  describe('is followed by one that', () => {
    beforeEach(async () => {
      const page = await visit()
      await untilStored(page)
      // As after a start that failed, or was closed too early.
      await page.evaluate(async () => (await caches.open(`${location.origin}/ newest`)).put('./?begun', new Response()))
      await page.close()
    })

    it.each([
      ['the English texts', /texts-en-/],
      ["the home page's style sheet", /home-.*css/],
    ])('opens the stored build if the server lacks a file of a newer build: %s', async (_, file) => {
      deployNewerBuild(host.folder, 'whole')
      host.answerInstead = (path, response) => file.test(path) && yes(response.writeHead(404).end())
      const page = await visit()
      expect(await page.locator('script[type=module]').first().getAttribute('src')).not.toContain('newer')
      await opens(page)
    })

    it("tries the server's newer build. If that crashes, the next start opens the stored build", async () => {
      const build = deployNewerBuild(host.folder, 'crashing')
      host.answerInstead = (path, response) => path === '/sw.js' && yes(response.writeHead(404).end())
      const page = await visit()
      expect(await page.locator('script[type=module]').first().getAttribute('src')).toContain(build)
      await page.close()
      await opens(await visit())
    })
  })

  it('due to a crashing build is not repeated once the server has a fixed one', async () => {
    const page = await visit()
    await untilStored(page)
    deployNewerBuild(host.folder, 'crashing')
    await untilStored(page)
    await page.close()
    const crashed = await visit()
    await crashed.close()
    rmSync(`${host.folder}/assets`, { recursive: true })
    cpSync(app.folder, host.folder, { recursive: true })
    deployNewerBuild(host.folder, 'whole')
    await opens(await visit())
  })
})

describe('a phone without room for a newer build', () => {
  const startFile = (page: Page) => page.locator('script[type=module]').first().getAttribute('src')
  const nothing = (_: string, response: ServerResponse) => yes(response.destroy())
  const portal = (_: string, response: ServerResponse) =>
    yes(response.writeHead(200, { 'Content-Type': 'text/html' }).end('<h1>Welcome to our hotel</h1>'))

  /** Opens the app, leaves it no more storage, and deploys a newer build. */
  async function fillPhone() {
    const page = await visit()
    await untilStored(page)
    const devtools = await phone.newCDPSession(page)
    const { origin } = new URL(host.address)
    await devtools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
    const older = await startFile(page)
    const build = deployNewerBuild(host.folder, 'whole')
    await expect
      .poll(() =>
        page.evaluate(async () => {
          document.dispatchEvent(new Event('visibilitychange'))
          return Boolean(await caches.match('./'))
        }),
      )
      .toBe(false)
    return { page, older, build, devtools }
  }

  it('loads it at each start, opens the older one if that fails, and stores the newer one once there is room', async () => {
    const { page, older, build, devtools } = await fillPhone()
    host.answerInstead = (path, response) => host.file('home').test(path) && yes(response.writeHead(404).end())
    await page.reload()
    await opens(page)
    expect(await startFile(page)).toBe(older)
    for (const answer of [nothing, portal]) {
      host.answerInstead = answer
      await page.goto('about:blank')
      await newerTakesOver()
      await page.goto(host.address)
      await opens(page)
      expect(await startFile(page)).toBe(older)
      host.answerInstead = () => false
      await page.reload()
      expect(await startFile(page)).toContain(build)
    }
    await devtools.detach() // also ends the storage limit
    await untilStored(page)
    host.answerInstead = nothing
    await page.reload()
    await opens(page)
    expect(await startFile(page)).toContain(build)
  })
})

describe('a redirected address', () => {
  let other: typeof host
  beforeEach(async () => {
    other = await hostApp(app.folder, app.address)
  })
  afterEach(() => other.close())

  /** Redirects all requests. `workerStatus` is for the service worker's file: 410 if the redirect is permanent, otherwise 302. */
  const leadAway = (workerStatus: number) => {
    host.answerInstead = (path, response) =>
      yes(response.writeHead(path === '/sw.js' ? workerStatus : 302, { Location: other.address + path }).end())
  }
  /** The stored time at which the app's address first returned something other than the app. */
  const missedSince = (page: Page) => page.evaluate(async () => (await caches.match('./?missed'))?.text())
  const missSinceYesterday = (page: Page) =>
    page.evaluate(async () => {
      const starts = await caches.open(`${location.origin}/ newest`)
      await starts.put('./?missed', new Response(String(Date.now() - 25 * 3_600_000)))
    })
  /** Opens the app and returns its origin. `thenHolds` waits until the phone has stored the start page (true) or deleted it. */
  async function openAndClose({ thenHolds }: { thenHolds?: boolean } = {}) {
    const page = await visit()
    await opens(page)
    const { origin } = new URL(page.url())
    if (thenHolds !== undefined)
      await expect.poll(() => page.evaluate(async () => Boolean(await caches.match('./')))).toBe(thenHolds)
    await page.close()
    return origin
  }

  it('is followed at the second start if it is permanent, and nothing stays stored', async () => {
    await untilStored(await visit())
    await phone.pages()[0]!.close()
    leadAway(410)
    expect(await openAndClose({ thenHolds: false })).toBe(host.address)
    expect(await openAndClose()).toBe(other.address)
    const page = await visit(`${host.address}/icon.svg`)
    const left = () =>
      page.evaluate(async () => [await caches.keys(), await navigator.serviceWorker.getRegistrations()])
    host.answerInstead = () => false
    await page.goto(`${host.address}/icon.svg`)
    await expect.poll(left).toEqual([[], []])
  })

  it('is followed even to another folder of the same host, if it is permanent', async () => {
    cpSync(app.folder, `${host.folder}/new`, { recursive: true })
    const page = await visit()
    await untilStored(page)
    await page.close()
    host.answerInstead = (path, response) =>
      !path.startsWith('/new/') &&
      yes(response.writeHead(path === '/sw.js' ? 410 : 302, { Location: `/new${path}` }).end())
    await openAndClose({ thenHolds: false })
    const next = await visit()
    await opens(next)
    expect(next.url()).toContain('/new/')
  })

  it("is ignored if it is temporary, as in a hotel's network, but followed after a day", async () => {
    const page = await visit()
    await untilStored(page)
    leadAway(302)
    expect(await openAndClose()).toBe(host.address)
    await expect.poll(() => missedSince(page)).toBeTruthy()
    expect(await openAndClose()).toBe(host.address)
    await missSinceYesterday(page)
    expect(await openAndClose({ thenHolds: false })).toBe(host.address)
    expect(await openAndClose()).toBe(other.address)
  })

  it('is forgotten once the app reaches its server again, even after a day', async () => {
    const page = await visit()
    await untilStored(page)
    leadAway(302)
    await page.reload()
    await expect.poll(() => missedSince(page)).toBeTruthy()
    host.answerInstead = () => false
    await untilStored(page)
    await expect.poll(() => missedSince(page)).toBeUndefined()

    await missSinceYesterday(page)
    leadAway(302)
    await page.reload()
    await expect.poll(() => page.evaluate(async () => Boolean(await caches.match('./')))).toBe(false)
    host.answerInstead = () => false
    await untilStored(page) // the open app stores the build again
  })
})

it('warns of lost input before an update, and restarts once the newer build is complete', async () => {
  const page = await visit()
  await untilStored(page)
  await page.getByPlaceholder('Account').fill('demo')
  const build = deployNewerBuild(host.folder, 'half')
  await untilAsked(page, 'Anything unsaved will be lost', async () => {
    await page.getByText('English').click()
    await page.getByText('Français', { exact: true }).click()
    await page.getByRole('button', { name: 'Confirm' }).click()
  })
  await page.getByRole('button', { name: 'Confirm' }).last().click()
  await page.getByText('Loading').first().waitFor()
  expect(await page.getByPlaceholder('Account').inputValue()).toBe('demo')
  deployNewerBuild(host.folder, 'the rest')
  await page.waitForEvent('load')
  expect(await page.locator('script[type=module]').first().getAttribute('src')).toContain(build)
})

it('warns of a lost selection before an update and, without a service worker, restarts only when home can load', async () => {
  const withoutWorker = await browser.newContext({ serviceWorkers: 'block', reducedMotion: 'reduce' })
  const page = await withoutWorker.newPage()
  await page.goto(host.address)
  await signsIn(page)
  await page.evaluate(() => void (location.hash = '#/managementItem_3/goodsAddNew/goodsAddNew'))
  await page.getByRole('button', { name: 'Category' }).click()
  await page.getByRole('option').nth(1).waitFor() // until the categories have loaded
  await page.getByRole('listbox').press('ArrowDown')
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click()
  const build = deployNewerBuild(host.folder, 'whole')
  let wanted = 0
  host.answerInstead = (path, response) => /home-.*css/.test(path) && yes(response.writeHead(404).end(String(++wanted)))
  await untilAsked(page, 'Anything unsaved will be lost', () => page.getByText('Click to edit').first().click())
  await page.getByRole('button', { name: 'Confirm' }).last().click()
  await expect.poll(() => wanted).toBeGreaterThan(0)
  expect(await page.getByText('Click to edit').first().isVisible()).toBe(true)
  host.answerInstead = () => false
  await page.waitForEvent('load')
  expect(await page.locator('script[type=module]').first().getAttribute('src')).toContain(build)
  await withoutWorker.close()
})

it('distinguishes a wrong server from a missing connection when the user signs in', async () => {
  const page = await visit()
  host.answerInstead = (path, response) =>
    path.startsWith('/nomall/') && yes(response.writeHead(405).end('<h1>Not allowed'))
  await page.getByPlaceholder('Account').fill('demo')
  await page.getByPlaceholder('Password').fill('secret1')
  const signIn = page.getByRole('button', { name: 'Sign in' })
  await signIn.click()
  await page.getByText("The server isn't answering as it should").first().waitFor()
  await phone.setOffline(true)
  await signIn.click()
  await page.getByText('No connection').first().waitFor()
})
