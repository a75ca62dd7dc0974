// Opens the app as a user would see it, over stand-in data, and uses it by what is on the screen.
import { afterEach, beforeEach, expect, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createApp, h, reactive, type Component } from 'vue'
import { startApp } from '@/app/start'
import { setLocale, t, type Locale, type TextKey } from '@/language'
import { langOptions } from '@/language/options'
import { entries, nav } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import { usePhone, type Phone } from '@/platform/phone'
import { agent, setAgent } from '@/session/agent'
import { openCipher } from '@/session/cipher'
import { endSession } from '@/session/endSession'
import { store } from '@/session/store'
import { clearNotices } from '@/ui/notice'
import { quickTap } from '@/ui/overlay/lastTap'
import { createStandIn, isServerPath, type StandIn } from '../stand-in/standIn'
import type { Answers, Ask, Reply } from '../stand-in/answer'
import { accountOf, makeWorld, type World } from '../stand-in/world'

export interface Story {
  /** Who is signed in; null: nobody. */
  as?: string | null
  language?: Locale
  /** Replies in place of the stand-in's, by path. */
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
const held = new Map<string, Promise<Reply>>()
const complaints: string[] = []

/** What the app sent, as texts; files as they are. */
function fieldsOf(address: string, body: unknown): Record<string, string> {
  if (body instanceof FormData) return Object.fromEntries(body) as Record<string, string>
  if (typeof body !== 'string') return Object.fromEntries(new URL(address).searchParams)
  return body.startsWith('{')
    ? (JSON.parse(body) as Record<string, string>)
    : Object.fromEntries(new URLSearchParams(body))
}

const browserFetch = window.fetch
window.fetch = async (input, init) => {
  const request = new Request(input, init)
  const { pathname: path } = new URL(request.url)
  if (!isServerPath(path)) return browserFetch(input, init)
  const aborted = new Promise<never>((_, reject) =>
    request.signal.addEventListener('abort', () => reject(request.signal.reason as Error)),
  )
  aborted.catch(() => undefined) // nobody may be waiting any more
  log.push({ path, fields: fieldsOf(request.url, init?.body), token: request.headers.get('Authorization') })
  const late = held.get(path)
  held.delete(path)
  if (late)
    return Promise.race([late.then(reply => (reply instanceof Response ? reply : Response.json(reply))), aborted])
  pending++
  try {
    const reply = await Promise.race([standIn.handle(request), aborted])
    if (reply.status === 404) complaints.push(`the stand-in does not know ${path}`)
    return reply
  } finally {
    pending--
  }
}

const sendToStandIn: Phone['sendForm'] = async (address, body, { signal }) => {
  const reply = await fetch(address, { method: 'POST', body, signal })
  return { statusCode: reply.status, text: await reply.text() }
}

const frame = () => new Promise(resolve => requestAnimationFrame(resolve))
/** Until the page has drawn what the last step led to and no request is on its way. */
async function settled() {
  do await frame()
  while (pending)
  await frame()
}

const spoken = (text: string) => text.replace(/\s+/g, ' ').trim()
/** A text's key stands for the text in the story's language. */
const inLanguage = (text: string) => spoken(/^[a-z]\w*(\.\w+)+$/i.test(text) ? t(text as TextKey) : text)

/** What can be seen and touched: an open dialog or sheet first, then the notice, then the page on top. */
const layers = () =>
  [
    ...document.querySelectorAll('body > .mask, body > .scanner'),
    ...document.querySelectorAll('.notice, .page:not(.under)'),
  ]
    .filter(layer => !layer.matches('[class*="-leave-"]')) // one that closes has had its answer
    .reverse()
const height = (layer: Element) => Number(getComputedStyle(layer).zIndex)
const layersFromTop = () => {
  const all = layers()
  const masks = all.filter(layer => layer.matches('.mask, .scanner')).sort((one, other) => height(other) - height(one))
  return [...masks, ...all.filter(layer => !masks.includes(layer))]
}
const visible = (element: Element) => element.checkVisibility({ visibilityProperty: true, opacityProperty: false })
const names = (element: Element) =>
  [
    (element as HTMLElement).innerText,
    element.getAttribute('aria-label'),
    element.getAttribute('placeholder'),
    element.getAttribute('alt'),
    element instanceof HTMLInputElement ? element.value : null,
  ].map(name => spoken(name ?? ''))

const touchable = 'button, a, label, input, textarea, [role=button], [role=option], [role=tab]'

/** The field that an element is, holds or labels. */
const fieldOf = (element: HTMLElement) =>
  element.matches('input, textarea')
    ? element
    : (element.closest('label, .form-row') ?? element).querySelector('input, textarea')

function find(text: string, fits: (element: HTMLElement) => unknown = () => true): HTMLElement | undefined {
  const wanted = inLanguage(text)
  for (const layer of layersFromTop()) {
    const matches = [...layer.querySelectorAll<HTMLElement>('*')].filter(
      element => visible(element) && names(element).includes(wanted) && fits(element),
    )
    const deepest = matches.filter(element => !matches.some(other => other !== element && element.contains(other)))
    const found = deepest.find(element => element.closest(touchable)) ?? deepest[0]
    if (found) return found
  }
  return undefined
}

/** The rows of the list on top, as far as they are drawn, in their order; in a grid each tile is one. */
function rowsOnTop(): HTMLElement[] {
  for (const layer of layersFromTop())
    for (const kind of ['.goods-tile', '.scroll-row', '.list-row']) {
      const rows = [...layer.querySelectorAll<HTMLElement>(kind)].filter(visible)
      if (rows.length) return kind === '.scroll-row' ? rows.sort((a, b) => place(a) - place(b)) : rows
    }
  return []
}
const place = (row: HTMLElement) => Number(row.dataset.index)
const textsOf = (rows: HTMLElement[], part: RegExp) => rows.flatMap(row => part.exec(spoken(row.innerText))?.[0] ?? [])

const isChosen = (element: Element) =>
  element.matches(':checked, [aria-pressed=true], [aria-selected=true], [aria-checked=true]')
const choice = 'input:is([type=checkbox], [type=radio]), [aria-pressed], [aria-selected], [aria-checked]'
/** What is ticked or pressed when the user touches this element. */
const choiceOf = (element: HTMLElement) =>
  element.closest(choice) ?? element.closest('label, .scroll-row, .list-row')?.querySelector(choice)

const screenText = () =>
  spoken(
    layersFromTop()
      .map(layer => (layer as HTMLElement).innerText)
      .join(' '),
  )

const until = <T>(look: () => T, what: string) =>
  vi.waitFor(
    () => {
      const found = look()
      if (!found) throw new Error(`${what}\nOn the screen: ${screenText()}`)
      return found
    },
    { timeout: 10_000, interval: 20 },
  )

export const app = {
  /** Taps what shows or is named by this text. */
  async tap(text: string) {
    await userEvent.click(await until(() => find(text), `nothing to tap says "${inLanguage(text)}"`))
    await settled()
  },
  /** Types into the field that is named by its placeholder, its label or its content. */
  async fill(field: string, text: string) {
    const named = await until(() => find(field, fieldOf), `no field says "${inLanguage(field)}"`)
    await userEvent.fill(fieldOf(named)!, text)
    await settled()
  },
  /** What stands in the field that `fill` would find; undefined without such a field. */
  value: (field: string) => {
    const named = find(field, fieldOf)
    return named && (fieldOf(named) as HTMLInputElement).value
  },
  /** Whether something that says this reacts to a tap; false also when nothing says it. */
  canTap: (text: string) =>
    !!find(text, element => {
      const control = element.closest<HTMLElement>(touchable)
      return control && !(control.querySelector('input') ?? control).matches(':disabled, [aria-disabled=true]')
    }),
  /** The drawn rows or tiles of the list on top, in their order: their texts, or what the pattern finds in each. */
  rows: (part = /.*/) => textsOf(rowsOnTop(), part),
  /** Those of `rows` that are marked. */
  marked: (part = /.*/) =>
    textsOf(
      rowsOnTop().filter(row => [row, ...row.querySelectorAll(choice)].some(isChosen)),
      part,
    ),
  /** Whether the box, tile, tab or switch that says this is marked. */
  isMarked: (text: string) => {
    const named = find(text, choiceOf)
    return !!named && isChosen(choiceOf(named)!)
  },
  press: async (key: string) => {
    await userEvent.keyboard(`{${key}}`)
    await settled()
  },
  /** Waits until the text is on the screen. */
  see: (text: string) => until(() => screenText().includes(inLanguage(text)), `"${inLanguage(text)}" does not show`),
  /** Waits until the text is gone. */
  miss: (text: string) => until(() => !screenText().includes(inLanguage(text)), `"${inLanguage(text)}" still shows`),
  shows: (text: string) => screenText().includes(inLanguage(text)),
  /** Waits until this page is on top. */
  at: (address: string) =>
    until(() => entries.at(-1)?.address === address, `${address} is not on top, but ${entries.at(-1)?.address}`),
  /** The query of the page on top. */
  query: () => entries.at(-1)!.query,
  async back() {
    const left = entries.at(-1)
    nav.back()
    await until(() => entries.at(-1) !== left, 'the page stays')
    await settled()
  },
  /** Closes every page and opens this one, over what the story has done so far. */
  async relaunch(path: PagePath) {
    await nav.relaunch(path)
    // A page that leaves stays in the document for two frames.
    await until(() => document.querySelectorAll('.page').length === entries.length, 'an earlier page stays')
    await settled()
  },
  settled,
  /** The fields of the last request to a path; undefined when there was none. */
  sent: (path: string) => log.findLast(entry => entry.path === path)?.fields,
  /** All requests, or those to one path, in their order. */
  requests: (path?: string) => log.filter(entry => !path || entry.path === path),
  /** Holds back the reply to the next request to a path until it is given. */
  hold(path: string) {
    let reply!: (reply: Reply) => void
    let lose!: () => void
    const late = new Promise<Reply>((resolve, reject) => {
      reply = resolve
      lose = () => reject(new TypeError('connection lost'))
    })
    held.set(path, late)
    return { reply, lose }
  },
  /**
   * Leaves the page while the request that `send` leads to waits for its reply, and comes back: `open` does it the user's
   * way, else the same address is opened. Gives what `hold` gives.
   */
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
  /** Says that the app may complain about this once in the console. */
  expectComplaint(text: string) {
    const at = complaints.findIndex(complaint => complaint.includes(text))
    expect(at, `the console holds no "${text}"`).toBeGreaterThanOrEqual(0)
    complaints.splice(at, 1)
  },
}

/** Gives everything up that a story before this one left behind. */
async function reset({ as = 'demo', language = 'zh', replies = {}, phone = {} }: Story, world: Partial<World>) {
  await settled()
  log = []
  held.clear()
  localStorage.clear()
  endSession()
  await openCipher()
  clearNotices()
  standIn = createStandIn({ ...makeWorld(), ...structuredClone(world) }, replies)
  usePhone({ sendForm: sendToStandIn, ...phone })
  const record = standIn.world.accounts.find(account => account.record.username === as)?.record
  if (as && !record) throw new Error(`the stand-in has no account "${as}"`)
  store.setAccountLevel(record?.account_level ?? 1)
  store.pushRuleIds(record?.rule_id ?? [])
  agent.agent_info = record ? { ...record, token: 'story-token' } : {}
  if (record) {
    standIn.world.tokens['story-token'] = record.username
    setAgent({ ...agent.agent_info, sign_out: 1 })
  }
  agent.setLanguage(langOptions.find(option => option.key === language)!.value)
  await setLocale(language)
}

/** For a story about an account that may do only this. */
export const withRights = (...rule_id: number[]): Partial<World> => ({
  accounts: [accountOf('demo', '', { account_id: 2, account_level: 2, rule_id })],
})

let started = false

/** Opens a page as somebody who is signed in. Tables of the stand-in's world can be given by name. */
export async function openApp(
  path: PagePath,
  { as, language, replies, phone, ...world }: Story & Partial<World> = {},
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

/**
 * Shows one component alone. Its properties can be changed; `heard` holds its events in their order. A handler among
 * the properties does what the page would do then; one that is undefined says that the page does not listen.
 */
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
    if (handler in given && !page) continue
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

quickTap.within = 0 // a story taps faster than any finger

beforeEach(() => {
  complaints.length = 0
  for (const kind of ['error', 'warn'] as const)
    vi.spyOn(console, kind).mockImplementation((...said: unknown[]) => {
      const text = said.map(String).join(' ')
      // The browser's way of saying that a size will be told in the next frame.
      if (!text.includes('ResizeObserver loop')) complaints.push(text)
    })
})
afterEach(() => {
  parts.splice(0).forEach(end => end())
  vi.useRealTimers()
  expect(complaints, 'nobody expected these complaints').toEqual([])
})

export type { Ask }
