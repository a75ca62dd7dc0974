// Opens the app with the stand-in, and uses what is on the screen.
import { afterEach, beforeEach, expect, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createApp, h, reactive, watch, type Component } from 'vue'
import { startApp } from '@/app/start'
import { setLocale, type Locale } from '@/language'
import { langOptions } from '@/language/options'
import { entries, nav } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import { usePhone, type Phone } from '@/platform/phone'
import { tabMemory } from '@/platform/storage'
import { agent, setAgent } from '@/session/agent'
import { beginSession } from '@/session/beginSession'
import { openCipher } from '@/session/cipher'
import { endSession } from '@/session/endSession'
import { forgetSaves } from '@/shared/page/useSave'
import { forgetTries, pauses } from '@/shared/page/useUpToDate'
import { clearNotices, notice } from '@/ui/notice'
import { questions } from '@/ui/overlay/dialog'
import { tapLimits } from '@/ui/overlay/lastTap'
import { createStandIn, isServerPath, type StandIn } from '../stand-in/standIn'
import type { Answers, Context, Reply } from '../stand-in/answer'
import { accountOf, makeWorld, type World } from '../stand-in/world'
import { swipe, tap, type } from './finger'
import { frame, isDrawing } from './frames'
import { fieldOf, find, inLanguage, screen, screenText } from './screen'

export interface Setup {
  /** The signed-in user; null: nobody. */
  as?: string | null
  language?: Locale
  /** Replaces replies of the stand-in, by path. */
  replies?: Answers
  phone?: Partial<Phone>
}

interface Sent {
  path: string
  fields: Record<string, string>
  token: string | null
}

let standIn: StandIn
let log: Sent[] = []
let pending = 0
/** The replies that `hold` delays, by path. */
const held = new Map<string, { late: Promise<Reply | undefined>; where: Record<string, string | RegExp> }>()
/** Whether to lose the reply to the next change. */
let losesChange = false
/** Console errors and warnings, and requests that the stand-in doesn't know. A test fails if any are left. */
const complaints: string[] = []
/** The toasts since the last step. They may have closed before the test looks. */
let said = ''
watch(notice, now => void (said += now?.kind === 'toast' ? `${now.text}\n` : ''), { flush: 'sync' })

/** Files and JSON values stay as they are, despite the type. */
function fieldsOf(address: string, body: unknown): Record<string, string> {
  if (body instanceof FormData) return Object.fromEntries(body) as Record<string, string>
  if (typeof body !== 'string') return Object.fromEntries(new URL(address).searchParams)
  return body.startsWith('{')
    ? (JSON.parse(body) as Record<string, string>)
    : Object.fromEntries(new URLSearchParams(body))
}

const holds = (field: unknown, wanted: string | RegExp) =>
  wanted instanceof RegExp ? field !== undefined && wanted.test(String(field)) : field === wanted

async function countPending<T>(work: Promise<T>): Promise<T> {
  pending++
  try {
    return await work
  } finally {
    pending--
  }
}
/** Counts a request as in flight until the app has read its reply. */
function readable(reply: Response) {
  const [text, blob] = [reply.text.bind(reply), reply.blob.bind(reply)]
  return Object.assign(reply, { text: () => countPending(text()), blob: () => countPending(blob()) })
}

/** Counts a step through the browser's history as in flight until its `popstate` event. */
const go = history.go.bind(history)
history.go = steps => {
  void countPending(
    new Promise(resolve => {
      addEventListener('popstate', resolve, { once: true })
      setTimeout(resolve, 1000) // a step that leads nowhere has no event
    }),
  )
  go(steps)
}

const browserFetch = window.fetch
window.fetch = async (input, init) => {
  const request = new Request(input, init)
  const { pathname: path } = new URL(request.url)
  if (!isServerPath(path)) return browserFetch(input, init)
  const aborted = new Promise<never>((_, reject) =>
    request.signal.addEventListener('abort', () => reject(request.signal.reason as Error)),
  )
  aborted.catch(() => undefined) // avoids an unhandled rejection
  const fields = fieldsOf(request.url, init?.body)
  log.push({ path, fields, token: request.headers.get('Authorization') })
  const waiting = held.get(path)
  if (waiting && Object.entries(waiting.where).every(([name, value]) => holds(fields[name], value))) {
    held.delete(path)
    const reply = await Promise.race([waiting.late, aborted])
    if (reply) return readable(reply instanceof Response ? reply : Response.json(reply))
  }
  const before = losesChange && JSON.stringify(standIn.world)
  const reply = await countPending(Promise.race([standIn.handle(request), aborted]))
  if (before && before !== JSON.stringify(standIn.world)) {
    losesChange = false
    throw new TypeError('connection lost')
  }
  if (reply.status === 404) complaints.push(`the stand-in does not know ${path}`)
  // Browsers may resend this change, so a second one must change nothing more.
  const { again, reads } = (init ?? {}) as { again?: boolean; reads?: boolean }
  if (again && !reads) {
    const stored = () => JSON.stringify({ ...standIn.world, tokens: undefined }) // each sign-in adds a token
    const once = stored()
    const repeated = standIn.handle(new Request(input, { ...init, signal: null })).then(second => second.text())
    const isRefused = (text: string) => text.startsWith('{"state":0')
    const [first, second] = await countPending(Promise.all([reply.clone().text(), repeated]))
    if (stored() !== once) complaints.push(`${path} may be resent, but changes more each time`)
    else if (isRefused(second) && !isRefused(first))
      complaints.push(`${path} may be resent, but is refused the second time`)
  }
  return readable(reply)
}

const sendToStandIn: Phone['sendForm'] = (address, body, { signal }) => fetch(address, { method: 'POST', body, signal })

/** Waits until no request is in flight, and the page has rendered the result. */
async function settled() {
  let sent
  let frames = 0 // endless animations aren't waited for
  do {
    sent = log.length
    await frame()
  } while (pending || log.length !== sent || (isDrawing() && frames++ < 10))
}

function found<T>(it: T, what: string) {
  if (!it) throw new Error(`${what}\nOn the screen: ${screenText()}`)
  return it
}
/** Waits until `look` finds something. Reads the screen's text, which takes long, only for the final error. */
async function until<T>(look: () => T, what: string) {
  let last: T
  const isThere = () => {
    if (!(last = look())) throw new Error(what)
  }
  await vi.waitFor(isThere, { timeout: 30_000, interval: 20 }).catch(() => undefined)
  return found(last!, what)
}

export const app = {
  ...screen,
  /** Taps the control with this text or name. */
  async tap(text: string) {
    said = ''
    await tap(() => found(find(text), `nothing to tap says "${inLanguage(text)}"`)!)
    await settled()
  },
  /** Types into the field with this placeholder, label or value. */
  async fill(field: string, text: string) {
    said = ''
    await type(() => fieldOf(found(find(field, fieldOf), `no field says "${inLanguage(field)}"`)!)!, text)
    await settled()
  },
  /** Opens a question as if that had happened 11 s ago. Confirming it then reloads the data. */
  async askLongAgo(text: string, asks: string) {
    const earlier = performance.now() - 11_000
    const clock = vi.spyOn(performance, 'now').mockReturnValue(earlier)
    await app.tap(text)
    await app.see(asks)
    clock.mockRestore()
  },
  /** Scrolls the top list down until the text shows. */
  scrollTo: (text: string) =>
    until(
      () => {
        app.list().scrollBy({ top: 2000 })
        return app.shows(text)
      },
      `the list has no "${inLanguage(text)}"`,
    ),
  /** Swipes over the top list by so many px, by default down. */
  async drag(x = 0, y = 200) {
    await swipe(app.list, [{ from: { x: -90, y: -150 }, by: { x, y } }]) // not from the middle, which may be covered
    await settled()
  },
  press: async (key: string) => {
    said = ''
    await userEvent.keyboard(`{${key}}`)
    await settled()
  },
  /** Waits until the text shows, or has shown in a toast since the last step. */
  see: (text: string) =>
    until(() => (screenText() + said).includes(inLanguage(text)), `"${inLanguage(text)}" does not show`),
  /** Waits until the text is gone. */
  miss: (text: string) => until(() => !screenText().includes(inLanguage(text)), `"${inLanguage(text)}" still shows`),
  /** Waits until this page is the top one. */
  at: (address: string) =>
    until(() => entries.at(-1)?.address === address, `${address} is not on top, but ${entries.at(-1)?.address}`),
  query: () => entries.at(-1)!.query,
  async back() {
    const left = entries.at(-1)
    said = ''
    nav.back()
    await until(() => entries.at(-1) !== left, 'the page stays')
    await settled()
  },
  /** Closes all pages and opens this one. The stand-in's data stays. */
  async relaunch(path: PagePath) {
    await nav.relaunch(path)
    // A closed page stays in the document for two frames.
    const isAlone = () => document.querySelectorAll('.page').length === entries.length
    for (let frames = 0; frames < 5 && !isAlone(); frames++) await frame()
    await until(isAlone, 'an earlier page stays')
    await settled()
  },
  settled,
  /** The fields of the last request to a path. */
  sent: (path: string) => log.findLast(entry => entry.path === path)?.fields,
  requests: (path?: string) => log.filter(entry => !path || entry.path === path),
  /**
   * Holds the next request to a path, or the next one with these fields. Then `reply()` passes it to the stand-in, `reply(other)`
   * sends this reply instead, and `lose()` none.
   */
  hold(path: string, where: Record<string, string | RegExp> = {}) {
    let reply!: (reply?: Reply) => void
    let lose!: () => void
    const late = new Promise<Reply | undefined>((resolve, reject) => {
      reply = resolve
      lose = () => reject(new TypeError('connection lost'))
    })
    late.catch(() => undefined) // avoids an unhandled rejection
    held.set(path, { late, where })
    return { reply, lose }
  },
  /** Lets the stand-in make the next change, but loses its reply. */
  loseNextReply: () => void (losesChange = true),
  /** Leaves and reopens the page while the request that `send` causes is in flight. Returns the same as `hold`. */
  async comeBackDuring(path: string, send: () => Promise<unknown>, open?: () => Promise<unknown>) {
    const late = app.hold(path)
    await send()
    await until(() => !held.has(path), `nothing was sent to ${path}`)
    const { address, query } = entries.at(-1)!
    await app.back()
    if (open) await open()
    else void nav.open(`/${address}`, query)
    await app.at(address)
    await settled()
    return late
  },
  get world() {
    return standIn.world
  },
  /** Expects a console error with this text, which then doesn't fail the test. */
  expectComplaint(text: string) {
    const at = complaints.findIndex(complaint => complaint.includes(text))
    expect(at, `the console holds no "${text}"`).toBeGreaterThanOrEqual(0)
    complaints.splice(at, 1)
  },
}

/** Advances the clock between tests, since the app ignores the browser's "back" for a moment after closing a page. */
let between = 0
const sinceStart = performance.now.bind(performance)
performance.now = () => sinceStart() + between

/** Clears what the previous test has left behind, and signs in. */
async function reset({ as = 'demo', language = 'zh', replies = {}, phone = {} }: Setup, world: Partial<World>) {
  await settled()
  between += 1000
  log = []
  held.clear()
  losesChange = false
  localStorage.clear()
  dispatchEvent(new Event('storage')) // browsers send it only to other windows
  tabMemory.write('account', '')
  endSession()
  await openCipher()
  clearNotices()
  said = ''
  forgetSaves()
  forgetTries()
  while (questions.length) questions[0]!.answer(false)
  standIn = createStandIn({ ...makeWorld(), ...structuredClone(world) }, replies)
  usePhone({ sendForm: sendToStandIn, sendChange: (...change) => fetch(...change), ...phone })
  const record = standIn.world.accounts.find(account => account.record.username === as)?.record
  if (as && !record) throw new Error(`the stand-in has no account "${as}"`)
  agent.agent_info = {}
  if (record) {
    beginSession({ ...record, token: 'test-token' })
    standIn.world.tokens['test-token'] = record.username
    setAgent({ ...agent.agent_info, sign_out: 1 })
  }
  agent.setLanguage(langOptions.find(option => option.key === language)!.value)
  await setLocale(language)
}

/** For `openApp`: signs in with only these rights. */
export const withRights = (...rule_id: number[]): Partial<World> => ({
  accounts: [accountOf('demo', '', { account_id: 2, account_level: 2, rule_id })],
})

let started = false

/** Opens a page, by default signed in. `world` replaces tables of the stand-in. */
export async function openApp(
  path: PagePath,
  { as, language, replies, phone, ...world }: Setup & Partial<World> = {},
): Promise<typeof app> {
  await reset({ as, language, replies, phone }, world)
  if (!started) {
    history.replaceState(null, '', '#/pages/management/management')
    await startApp(document.body.appendChild(document.createElement('div')))
    document.querySelector('body > div:last-of-type')!.id = 'app'
    started = true
    log = []
  }
  await app.relaunch(path)
  return app
}

/** Renders one component alone. Tests can change the returned `props`. `heard` records its events in order. */
export async function showPart<Props extends object>(
  part: Component,
  given: Props,
  slots: Record<string, () => unknown> = {},
) {
  await until(() => !document.querySelector('body > .mask'), 'an earlier sheet stays')
  await reset({}, {})
  const heard: [name: string, ...payload: unknown[]][] = []
  const props = reactive(given) as Props
  const emits = (part as { emits?: string[] | object }).emits ?? []
  const listeners: Record<string, unknown> = {}
  for (const name of Array.isArray(emits) ? (emits as string[]) : Object.keys(emits)) {
    const handler = `on${name[0]!.toUpperCase()}${name.slice(1)}`
    const page = (given as Record<string, ((...payload: unknown[]) => void) | undefined>)[handler]
    if (handler in given && !page) continue // the test wants no listener for this event
    listeners[handler] = (...payload: unknown[]) => {
      heard.push([name, ...payload])
      page?.(...payload)
    }
  }
  const place = document.body.appendChild(Object.assign(document.createElement('div'), { className: 'page' }))
  let shown: unknown
  const view = createApp(() => h(part, { ...props, ...listeners, ref: (it: unknown) => (shown = it) }, slots))
  parts.push(() => {
    view.unmount()
    place.remove()
  })
  view.mount(place)
  await settled()
  return { ...app, heard, props, part: () => shown as Record<string, () => void> }
}
const parts: (() => void)[] = []

Object.assign(tapLimits, { within: -Infinity, unseen: NaN, unread: -Infinity }) // tests tap faster than any finger
pauses.first = 1e8 // or the app might retry before the test looks

beforeEach(() => {
  complaints.length = 0
  for (const kind of ['error', 'warn'] as const)
    vi.spyOn(console, kind).mockImplementation((...said: unknown[]) => {
      const text = said.map(String).join(' ')
      // Harmless: the browser reports a size one frame later.
      if (!text.includes('ResizeObserver loop')) complaints.push(text)
    })
})
afterEach(() => {
  parts.splice(0).forEach(end => end())
  vi.useRealTimers()
  expect(complaints, 'nobody expected these complaints').toEqual([])
})

export { liftFingers, swipe, touch } from './finger'
export type { Context }
