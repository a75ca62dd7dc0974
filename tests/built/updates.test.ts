// How the app arrives on a phone while its server does odd things, and how a phone finds out of them again.
import { cpSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import type { ServerResponse } from 'node:http'
import { chromium, type Browser, type BrowserContext, type Page, type Worker } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest'
import { findBrowser, quietFlags } from '../../scripts/browser.mjs'
import { serveApp } from '../../scripts/serve.mjs'
import { hostApp, isKept } from './host'
import { deployNewerBuild, sumOf } from './newerBuild'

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
/** Another build of which only the page has changed: its files have the names of before. The page may come last. */
function deployLikeBefore(): { comesPage: () => void } {
  const read = (name: string) => readFileSync(`${host.folder}/${name}`, 'utf8')
  const older = read('index.html')
  const newer = older.replace('</body>', '<!-- newer --></body>')
  writeFileSync(`${host.folder}/sw.js`, read('sw.js').replace(sumOf(older), sumOf(newer)))
  return { comesPage: () => writeFileSync(`${host.folder}/index.html`, newer) }
}
/**
 * With the last window the older worker goes. A start amid that change may never be answered while a test's browser is watched,
 * since each worker then begins by waiting for whoever watches.
 */
const newerTakesOver = () => {
  const state = (worker: Worker) => worker.evaluate('serviceWorker.state').catch(() => 'gone')
  return expect.poll(() => Promise.all(phone.serviceWorkers().map(state))).not.toContain('installed')
}
const yes = (response: ServerResponse) => Boolean(response)
const lasting = { 'Cache-Control': 'max-age=31536000' }

describe('a file that an upload has written in part', () => {
  it.each([
    [
      'came empty',
      (response: ServerResponse) => response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end(),
    ],
    ['came as an error that may be kept', (response: ServerResponse) => response.writeHead(404, lasting).end('gone')],
  ])("and %s on the first visit stands in nobody's way once it is whole", async (_, answer) => {
    const spoiled = [host.file('cipher'), host.file('home'), host.file('texts-en')]
    host.badly = (path, response) => spoiled.some(file => file.test(path)) && yes(answer(response))
    await (await visit()).getByText('Could not load').first().waitFor()
    host.badly = () => false
    const page = await visit()
    await isKept(page)
    await page.close()
    await signsIn(await visit())
  })

  it('and came empty on the first visit is asked for again by a new start, whichever it is', async () => {
    host.badly = (path, response) =>
      /assets\/(?!start|texts)/.test(path) &&
      yes(response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end())
    const page = await visit()
    await triesToSignIn(page)
    const offer = page.getByText('This can only open after the app restarts')
    const isOffered = () =>
      offer.waitFor({ timeout: 8000 }).then(
        () => true,
        () => false,
      )
    // A busy server may not say in time which build it has: then the user taps again.
    while (!(await isOffered())) await page.getByRole('button', { name: 'Sign in' }).click()
    host.badly = () => false
    const begunAnew = page.waitForEvent('load')
    await page.getByRole('alertdialog').getByRole('button', { name: 'Confirm' }).click()
    await begunAnew
    await signsIn(page)
    await isKept(page)
  })

  it('and that a phone holds from before is replaced with the next build, whose worker may come before its page and be left without a reply', async () => {
    const page = await visit()
    await isKept(page)
    await page.evaluate(async () => {
      for (const name of await caches.keys()) {
        const store = await caches.open(name)
        for (const { url } of await store.keys())
          if (/cipher|home/.test(url))
            await store.put(url, new Response('', { headers: { 'Content-Type': 'text/javascript' } }))
      }
    })
    const { comesPage } = deployLikeBefore()
    const worker = `${host.folder}/sw.js`
    writeFileSync(worker, readFileSync(worker, 'utf8').replace('seconds * 1000', '1000'))
    await (await phone.newCDPSession(page)).send('Network.clearBrowserCache')
    const unanswered = new Set<string>()
    host.badly = (path, { req }) =>
      /sw\.js/.test(req.headers.referer ?? '') &&
      (path === '/' || host.file('home').test(path)) &&
      !unanswered.has(path) &&
      Boolean(unanswered.add(path))
    await page.evaluate(async () => {
      const kept = await navigator.serviceWorker.ready
      await kept.update()
      await new Promise(resolve => kept.installing!.addEventListener('statechange', resolve, { once: true }))
    })
    comesPage()
    await isKept(page)
    expect(unanswered.size).toBe(2)
    await page.close()
    await signsIn(await visit())
  })

  it('and that a browser without a worker may keep for a year is replaced when it is asked for again', async () => {
    const inApp = await browser.newContext({ serviceWorkers: 'block' })
    const spoiled = [host.file('home'), host.file('texts-en')]
    host.badly = (path, response) =>
      spoiled.some(file => file.test(path)) &&
      yes(response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end())
    const page = await inApp.newPage()
    await page.goto(host.address)
    await page.getByText('Could not load').first().waitFor()
    spoiled.pop()
    await page.reload()
    await triesToSignIn(page)
    await page.getByText('Could not load').first().waitFor()
    host.badly = () => false
    await page.getByRole('button', { name: 'Sign in' }).click()
    await page.getByText('Equipment grouping').waitFor()
    await inApp.close()
  })
})

it('a signed-in browser without a worker, for which home came empty, opens it again by itself', async () => {
  const inApp = await browser.newContext({ serviceWorkers: 'block' })
  const start = async () => {
    const page = await inApp.newPage()
    await page.goto(host.address)
    return page
  }
  await signsIn(await start())
  deployNewerBuild(host.folder, 'whole')
  host.badly = (path, response) =>
    host.file('home').test(path) &&
    yes(response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end())
  await (await start()).getByText('Could not load').first().waitFor()
  let asked = 0
  host.badly = path => host.file('home').test(path) && !++asked
  const second = await start()
  // A busy browser may not have kept the empty file yet, and asks for it again at once.
  await second.getByText('Could not load').first().or(second.getByText('Equipment grouping')).waitFor()
  await expect.poll(() => asked).toBeGreaterThan(0)
  await (await start()).getByText('Equipment grouping').waitFor()
  await inApp.close()
})

describe('a build that the server sends with wrong headers', () => {
  const wrong = { 'Content-Type': 'text/plain', 'Content-Security-Policy': "default-src 'none'" }

  it('for a while opens on a phone that has fetched it meanwhile', async () => {
    const page = await visit()
    await isKept(page)
    const build = deployNewerBuild(host.folder, 'whole')
    host.badly = (path, response) =>
      /^\/(assets\/.*)?$/.test(path) &&
      yes(response.writeHead(200, wrong).end(readFileSync(`${host.folder}${path.replace(/\/$/, '/index.html')}`)))
    await isKept(page)
    await page.close()
    const next = await visit()
    await signsIn(next)
    expect(await next.locator('script[type=module]').first().getAttribute('src')).toContain(build)
  })

  it('opens also where the phone holds these', async () => {
    const page = await visit()
    await isKept(page)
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

it('a signed-in browser without a worker, in which home can never open, says so and does not begin anew for ever', async () => {
  const inApp = await browser.newContext({ serviceWorkers: 'block' })
  const page = await inApp.newPage()
  await page.goto(host.address)
  const refused = { 'Content-Type': 'text/plain', 'X-Content-Type-Options': 'nosniff' }
  host.badly = (path, response) =>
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
  await inApp.close()
})

describe('a style that came', () => {
  const came = (path: string, name: RegExp, share: number, response: ServerResponse) => {
    if (!name.test(path)) return false
    const body = readFileSync(host.folder + path)
    return yes(
      response.writeHead(200, { 'Content-Type': 'text/css', ...lasting }).end(body.subarray(0, body.length * share)),
    )
  }

  it("empty, the app's own, is there as soon as the server has it", async () => {
    let requests = 0
    host.badly = (path, response) => !requests && came(path, /start-.*css/, 0, response) && Boolean(++requests)
    const page = await visit()
    await expect
      .poll(() => page.evaluate(() => getComputedStyle(document.querySelector('.btn') ?? document.body).color))
      .toBe('rgb(255, 255, 255)')
  })

  it.each([
    ['empty', 0],
    ['half', 0.5],
  ])("%s, a page's, is replaced before the page shows, also without a worker", async (_, share) => {
    const inApp = await browser.newContext({ serviceWorkers: 'block' })
    host.badly = (path, response) => came(path, /home-.*css/, share, response)
    const page = await inApp.newPage()
    await page.goto(host.address)
    await triesToSignIn(page)
    await page.getByText('Could not load').first().waitFor()
    host.badly = () => false
    const display = () => page.locator('.home-header .avatar').evaluate(picture => getComputedStyle(picture).display)
    await page.getByRole('button', { name: 'Sign in' }).click()
    expect(await display()).toBe('grid')
    await page.reload()
    expect(await display()).toBe('grid')
    await inApp.close()
  })
})

it('texts that came half on the first visit are whole on the second one', async () => {
  host.badly = (path, response) => {
    if (!host.file('texts-en').test(path)) return false
    const body = readFileSync(host.folder + path)
    return yes(response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end(body.subarray(0, 20_000)))
  }
  const page = await visit()
  await page.getByText('Could not load').first().waitFor()
  await page.close()
  host.badly = () => false
  await opens(await visit())
})

it('a phone that has lost a part of the build, or can read none of it, still opens the app', async () => {
  const page = await visit()
  await isKept(page)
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

describe('a start that comes to nothing', () => {
  it('because its script is there only in part, or its style never comes, says so, and works once it is whole', async () => {
    const another = await browser.newContext()
    const unstyled = await another.newPage()
    await unstyled.route(/start-.*css/, route => route.abort())
    await unstyled.goto(host.address)
    host.badly = (path, response) => {
      if (!host.file('start').test(path)) return false
      const body = readFileSync(host.folder + path)
      response.writeHead(200, { 'Content-Type': 'text/javascript', ...lasting }).end(body.subarray(0, body.length / 2))
      return true
    }
    const page = await visit()
    const again = page.getByRole('link', { name: 'Try again' })
    expect(await again.isVisible()).toBe(false) // on most lines the app is faster
    await page.getByText('Приложение не открылось').waitFor()
    await unstyled.getByText('Приложение не открылось').waitFor()
    host.badly = () => false
    await again.click()
    await opens(page)
    await unstyled.unrouteAll()
    await unstyled.getByRole('link', { name: 'Try again' }).click()
    await opens(unstyled)
    await another.close()
  })

  describe('or was closed too soon', () => {
    beforeEach(async () => {
      const page = await visit()
      await isKept(page)
      await page.evaluate(async () => (await caches.open(`${location.origin}/ newest`)).put('./?begun', new Response()))
      await page.close()
    })

    it.each([
      ['texts', /texts-en-/],
      ['style of home', /home-.*css/],
    ])(
      'is followed by one with the build that the phone has, where the server lacks the %s of a newer one',
      async (_, file) => {
        deployNewerBuild(host.folder, 'whole')
        host.badly = (path, response) => file.test(path) && yes(response.writeHead(404).end())
        const page = await visit()
        expect(await page.locator('script[type=module]').first().getAttribute('src')).not.toContain('newer')
        await opens(page)
      },
    )

    it("and by one that comes to nothing, too, with the server's build, opens that of the phone again", async () => {
      const build = deployNewerBuild(host.folder, 'crashing')
      host.badly = (path, response) => path === '/sw.js' && yes(response.writeHead(404).end())
      const page = await visit()
      expect(await page.locator('script[type=module]').first().getAttribute('src')).toContain(build)
      await page.close()
      await opens(await visit())
    })
  })

  it('because the build crashes is over at the next start after the server has a mended one', async () => {
    const page = await visit()
    await isKept(page)
    deployNewerBuild(host.folder, 'crashing')
    await isKept(page)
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

  const none = () => 1
  const halfABuild = (usage: number) => usage + 700_000
  /** Opens the app, then leaves it only so much room, given what it takes; `leave` does so again. */
  async function isFull(quota: (usage: number) => number) {
    const page = await visit()
    await isKept(page)
    const devtools = await phone.newCDPSession(page)
    const { origin } = new URL(host.address)
    async function leave(quota: (usage: number) => number) {
      const { usage } = await devtools.send('Storage.getUsageAndQuota', { origin })
      await devtools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: quota(usage) })
    }
    await leave(quota)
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
    return { page, older, build, leave, devtools }
  }

  it('has it from the network, the older one without or while the upload lasts, and keeps it once there is room', async () => {
    const { page, older, build, devtools } = await isFull(none)
    host.badly = (path, response) => host.file('home').test(path) && yes(response.writeHead(404).end())
    await page.reload()
    await opens(page)
    expect(await startFile(page)).toBe(older)
    for (const answer of [nothing, portal]) {
      host.badly = answer
      await page.goto('about:blank')
      await newerTakesOver()
      await page.goto(host.address)
      await opens(page)
      expect(await startFile(page)).toBe(older)
      host.badly = () => false
      await page.reload()
      expect(await startFile(page)).toContain(build)
    }
    await devtools.detach() // and with it what filled the phone
    await isKept(page)
    host.badly = nothing
    await page.reload()
    await opens(page)
    expect(await startFile(page)).toContain(build)
  })

  it('but for one and a half keeps it in the place of the older one, once no window needs that and it finds room; it may go off amid that', async () => {
    const { page, older, build, leave } = await isFull(halfABuild)
    const works = (script: string) => phone.serviceWorkers()[0]!.evaluate(script)
    /** What the app has its worker do whenever it is seen again. */
    const looks = () => works("appRuns('looked').catch(() => undefined)")
    /** From the moment in which the older build goes nothing more is kept, as when the phone goes off. */
    const goesOff = `({ put, delete: remove } = Cache.prototype)
      Cache.prototype.delete = function (file) {
        if (/start-/.test(file.url)) Cache.prototype.put = () => Promise.reject(new Error('off'))
        return remove.call(this, file)
      }`
    const begins = async () => {
      const next = await visit()
      // Who is signed in sees the sign-in page in passing at most.
      await next.getByRole('heading', { name: 'Sign in' }).or(next.getByText('Equipment grouping')).first().waitFor()
      return next
    }
    await page.goto('about:blank')
    await newerTakesOver()

    host.badly = nothing
    const inOlder = await begins()
    host.badly = () => false
    const inNewer = await begins()
    expect([await startFile(inOlder), await startFile(inNewer)]).toEqual([older, expect.stringContaining(build)])
    await looks()
    await signsIn(inOlder)
    await inOlder.close()
    await inNewer.close()

    for (const [room, opened, meanwhile] of [
      [none, older, ''], // other apps have taken the rest
      [halfABuild, build, goesOff],
    ] as const) {
      await leave(room)
      await works(meanwhile)
      host.badly = () => false
      const online = await begins()
      await looks()
      await online.close()
      host.badly = nothing
      const offline = await begins()
      expect(await startFile(offline)).toContain(opened)
      await offline.close()
    }
    host.badly = () => false
    await works('Object.assign(Cache.prototype, { put, delete: remove })')
    await isKept(await begins())
  })
})

describe('an address that leads to another one', () => {
  let other: typeof host
  beforeEach(async () => {
    other = await hostApp(app.folder, app.address)
  })
  afterEach(() => other.close())

  const leadAway = (worker: number) => {
    host.badly = (path, response) =>
      yes(response.writeHead(path === '/sw.js' ? worker : 302, { Location: other.address + path }).end())
  }
  const missedSince = (page: Page) => page.evaluate(async () => (await caches.match('./?missed'))?.text())
  const missSinceYesterday = (page: Page) =>
    page.evaluate(async () => {
      const starts = await caches.open(`${location.origin}/ newest`)
      await starts.put('./?missed', new Response(String(Date.now() - 25 * 3_600_000)))
    })
  /** Opens the app and says where; closes it once the phone holds the start page, or no longer does. */
  async function begins({ thenHolds }: { thenHolds?: boolean } = {}) {
    const page = await visit()
    await opens(page)
    const { origin } = new URL(page.url())
    if (thenHolds !== undefined)
      await expect.poll(() => page.evaluate(async () => Boolean(await caches.match('./')))).toBe(thenHolds)
    await page.close()
    return origin
  }

  it('for good lets the phone go: the app opens once more, then the browser follows, and nothing stays behind', async () => {
    await isKept(await visit())
    await phone.pages()[0]!.close()
    leadAway(410)
    expect(await begins({ thenHolds: false })).toBe(host.address)
    expect(await begins()).toBe(other.address)
    const page = await visit(`${host.address}/icon.svg`)
    const left = () =>
      page.evaluate(async () => [await caches.keys(), await navigator.serviceWorker.getRegistrations()])
    host.badly = () => false
    await page.goto(`${host.address}/icon.svg`)
    await expect.poll(left).toEqual([[], []])
  })

  it('for good lets the phone go also where it leads to another folder of the same host', async () => {
    cpSync(app.folder, `${host.folder}/new`, { recursive: true })
    const page = await visit()
    await isKept(page)
    await page.close()
    host.badly = (path, response) =>
      !path.startsWith('/new/') &&
      yes(response.writeHead(path === '/sw.js' ? 410 : 302, { Location: `/new${path}` }).end())
    await begins({ thenHolds: false })
    const next = await visit()
    await opens(next)
    expect(next.url()).toContain('/new/')
  })

  it('for a while, as a portal does, stays with the phone; after a day it has moved', async () => {
    const page = await visit()
    await isKept(page)
    leadAway(302)
    expect(await begins()).toBe(host.address)
    await expect.poll(() => missedSince(page)).toBeTruthy()
    expect(await begins()).toBe(host.address)
    await missSinceYesterday(page)
    expect(await begins({ thenHolds: false })).toBe(host.address)
    expect(await begins()).toBe(other.address)
  })

  it('for a while, on two days, stays with the phone when the app has reached its server in between', async () => {
    const page = await visit()
    await isKept(page)
    leadAway(302)
    await page.reload()
    await expect.poll(() => missedSince(page)).toBeTruthy()
    host.badly = () => false
    await isKept(page)
    await expect.poll(() => missedSince(page)).toBeUndefined()

    await missSinceYesterday(page)
    leadAway(302)
    await page.reload()
    await expect.poll(() => page.evaluate(async () => Boolean(await caches.match('./')))).toBe(false)
    host.badly = () => false
    await isKept(page) // the open app fills its store again
  })
})

it('"update the app?" starts anew once the newer build is whole, and says what is lost', async () => {
  const page = await visit()
  await isKept(page)
  await page.getByPlaceholder('Account').fill('demo')
  const build = deployNewerBuild(host.folder, 'half')
  await page.getByText('English').click()
  await page.getByText('Français', { exact: true }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await page.getByText('Anything unsaved will be lost').waitFor()
  await page.getByRole('button', { name: 'Confirm' }).last().click()
  await page.getByText('Loading').first().waitFor()
  expect(await page.getByPlaceholder('Account').inputValue()).toBe('demo')
  deployNewerBuild(host.folder, 'the rest')
  await page.waitForEvent('load')
  expect(await page.locator('script[type=module]').first().getAttribute('src')).toContain(build)
})

it('"update the app?" says what is lost also where something was only chosen; without a worker it waits until home, too, is there whole', async () => {
  const inApp = await browser.newContext({ serviceWorkers: 'block', reducedMotion: 'reduce' })
  const page = await inApp.newPage()
  await page.goto(host.address)
  await signsIn(page)
  await page.evaluate(() => void (location.hash = '#/managementItem_3/goodsAddNew/goodsAddNew'))
  await page.getByRole('button', { name: 'Category' }).click()
  await page.getByRole('listbox').press('ArrowDown')
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm' }).click()
  const build = deployNewerBuild(host.folder, 'whole')
  let wanted = 0
  host.badly = (path, response) => /home-.*css/.test(path) && yes(response.writeHead(404).end(String(++wanted)))
  await page.getByText('Click to edit').first().click()
  await page.getByText('Anything unsaved will be lost').waitFor()
  await page.getByRole('button', { name: 'Confirm' }).last().click()
  await expect.poll(() => wanted).toBeGreaterThan(0)
  expect(await page.getByText('Click to edit').first().isVisible()).toBe(true)
  host.badly = () => false
  await page.waitForEvent('load')
  expect(await page.locator('script[type=module]').first().getAttribute('src')).toContain(build)
  await inApp.close()
})

it('signing in tells a server without the platform from a phone without a connection', async () => {
  const page = await visit()
  host.badly = (path, response) => path.startsWith('/nomall/') && yes(response.writeHead(405).end('<h1>Not allowed'))
  await page.getByPlaceholder('Account').fill('demo')
  await page.getByPlaceholder('Password').fill('secret1')
  const signIn = page.getByRole('button', { name: 'Sign in' })
  await signIn.click()
  await page.getByText("The server isn't answering as it should").first().waitFor()
  await phone.setOffline(true)
  await signIn.click()
  await page.getByText('No connection').first().waitFor()
})
