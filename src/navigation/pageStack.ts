// The open pages, one entry a position in the browser's history. Pages below the top one stay alive.
import {
  computed,
  inject,
  markRaw,
  nextTick,
  onBeforeUnmount,
  onMounted,
  ref,
  shallowReactive,
  watch,
  type Component,
  type InjectionKey,
  type Ref,
} from 'vue'
import { entryPage, homePage, pages, titleOf, type PageAddress, type PagePath } from './pages'
import { QueryReader, readQuery, writeQuery, type PageQuery } from './query'

export interface Entry {
  /** Unlike that of any other page that was ever opened here. */
  sid: number
  position: number
  address: PageAddress
  query: Record<string, string>
  component: Component
  title: Ref<string>
  shown: Set<() => void>
  hidden: Set<() => void>
  /** Tells whoever opened the page that it has closed. */
  settle: Settle
}
type Settle = (value?: unknown) => void

export const entryKey: InjectionKey<Entry> = Symbol('page')
/** The open pages, the one on screen last. */
export const entries = shallowReactive<Entry[]>([])

export interface Nav {
  /** Opens a page on top; resolves with what that page hands to `back`, or undefined. */
  open<T>(path: PagePath, query?: PageQuery): Promise<T | undefined>
  /** Puts a page in the place of the one on top. */
  redirect(path: PagePath, query?: PageQuery): Promise<void>
  back(value?: unknown): void
  /** Closes every page, in the browser's history too, and opens this one. */
  relaunch(path: PagePath, query?: PageQuery): Promise<void>
}

/** Set when the app starts; pages and the request layer move through it. */
export let nav: Nav

export type PageLoaders = Record<PageAddress, () => Promise<{ default: Component }>>

/** What the browser's history keeps beside an address. */
interface Place {
  position: number
  sid: number
}
const here = () => history.state as Place

/** Where the browser has one, the phone's way back and the Escape key close this, also above the first page of the history. */
declare const CloseWatcher: undefined | (new () => EventTarget & { destroy: () => void })

interface Overlay {
  close: () => void
  /** Outlives the page below it. */
  stays: boolean
  /** Had the focus before, and gets it back. */
  opener: Element | null
  watcher: InstanceType<NonNullable<typeof CloseWatcher>> | undefined
}
const overlays = shallowReactive<Overlay[]>([])
/** Whether something stands over the pages, so that neither a finger nor the keyboard gets to them. */
export const pagesCovered = computed(() => overlays.length > 0)
const closeOverlays = () => overlays.filter(overlay => !overlay.stays).forEach(overlay => drop(overlay).close())
const drop = (overlay: Overlay) => {
  const at = overlays.indexOf(overlay)
  if (at < 0) return overlay
  overlays.splice(at, 1)
  overlay.watcher?.destroy()
  void nextTick(() => {
    const next = overlays[at] // a dialog that a sheet led to: what opened the sheet has to wait for it
    if (next) next.opener = overlay.opener
    // A field would bring up the keyboard again.
    else if (overlay.opener instanceof HTMLElement && !overlay.opener.matches('input, textarea'))
      overlay.opener.focus({ preventScroll: true })
  })
  return overlay
}

interface Target {
  address: PageAddress
  query: Record<string, string>
}
/** Joins the fields in the path with those beside it; undefined for an address that no page has. */
function target(path: string, fields: PageQuery = {}): Target | undefined {
  const [address = '', text = ''] = path.replace(/^\//, '').split(/\?(.*)/s)
  if (!Object.hasOwn(pages, address)) return undefined
  return { address: address as PageAddress, query: readQuery([text, writeQuery(fields)].join('&')) }
}
const pathOf = ({ address, query }: Target) => [`/${address}`, writeQuery(query)].filter(Boolean).join('?')

/**
 * Makes the stack and `nav`, and resolves once the page at the browser's address can be drawn. Each tab has one stack;
 * `failed` hears of a page that could not be loaded.
 */
export async function createPageStack(loaders: PageLoaders, failed: (path: string) => void): Promise<void> {
  let sid = Date.now() // unlike any number that an earlier load left in the history
  // A reload keeps the state, a new visit has none.
  const fresh = (history.state as Place | null)?.position === undefined
  if (fresh) history.replaceState({ position: history.length - 1, sid: ++sid }, '')
  if (fresh || !sessionStorage.basePos) sessionStorage.basePos = here().position
  const base = Number(sessionStorage.basePos)
  let position = here().position
  let result: unknown
  let leaving = false
  let relaunching: Promise<void> = Promise.resolve()
  let latest = 0
  let walked: (() => void) | undefined

  /** Moves in the browser's history and tells no page. */
  const walk = (steps: number) =>
    new Promise<void>(resolve => {
      walked = resolve
      history.go(steps)
    })

  /** Undefined when the file can't be had, or when the user has gone elsewhere meanwhile. */
  async function load(to: Target): Promise<Component | undefined> {
    const mine = ++latest
    try {
      const { default: component } = await loaders[to.address]()
      return mine === latest ? markRaw(component) : undefined
    } catch {
      if (mine !== latest) return undefined
      if (entries.length && here().position !== position) await walk(position - here().position)
      return void failed(pathOf(to))
    }
  }

  /** Shows a page at the history's place, which closes those that were open there and above. */
  function show(to: Target, component: Component, settle: Settle = () => undefined) {
    const place = here()
    position = place.position
    closeOverlays()
    const covered = entries.findIndex(entry => entry.position >= position)
    if (covered >= 0) entries.splice(covered).forEach(entry => entry.settle())
    entries.at(-1)?.hidden.forEach(run => run())
    const own = ref<string>()
    const title = computed({ get: () => own.value ?? titleOf(to.address), set: text => (own.value = text) })
    entries.push(markRaw({ ...place, ...to, component, title, shown: new Set(), hidden: new Set(), settle }))
  }

  async function go(to: Target, step: 0 | 1, settle?: Settle): Promise<boolean> {
    const component = await load(to)
    if (!component) return false
    const place: Place = { position: here().position + step, sid: ++sid }
    history[step ? 'pushState' : 'replaceState'](place, '', `#${pathOf(to)}`)
    show(to, component, settle)
    return true
  }

  /** Shows the page at the browser's address: at the start, after a step back or forward, and when it was typed. */
  async function arrive() {
    const to = target(location.hash.slice(1))
    if (!to) return void (await go({ address: entryPage, query: {} }, 0))
    const component = await load(to)
    if (component) show(to, component)
  }

  async function moved() {
    const value = result
    result = undefined
    leaving = false
    if (!history.state) history.replaceState({ position: position + 1, sid: ++sid }, '') // somebody typed the address
    const place = here()
    const steps = position - place.position
    if (steps < 0 && place.sid < Number(sessionStorage.since)) return walk(steps) // "forward" into what a relaunch closed
    const overlay = steps > 0 && overlays.at(-1)
    if (overlay) {
      drop(overlay)
      await walk(steps)
      return overlay.close() // whoever hears of it may move on
    }
    // The way back from the sign-in page leads out of the app, whatever was open below it.
    if (steps > 0 && entries.at(-1)?.address === entryPage) {
      if (place.position > base) await walk(base - place.position)
      return history.back()
    }
    const at = entries.findIndex(entry => entry.sid === place.sid)
    if (at < 0) return arrive()
    latest++
    position = place.position
    if (at === entries.length - 1) return
    entries.splice(at + 1).forEach((entry, i) => entry.settle(i ? undefined : value))
    entries[at]!.shown.forEach(run => run())
  }

  addEventListener('popstate', () => {
    const done = walked
    walked = undefined
    if (done) done()
    else void moved()
  })

  nav = {
    open<T>(path: PagePath, query?: PageQuery): Promise<T | undefined> {
      return new Promise(resolve => {
        const to = target(path, query)
        if (!to) return resolve(undefined)
        void go(to, 1, resolve as Settle).then(opened => opened || resolve(undefined))
      })
    },
    async redirect(path, query) {
      const to = target(path, query)
      if (to) await go(to, 0)
    },
    back(value) {
      if (leaving) return // a second tap
      closeOverlays()
      if (here().position <= base) return void nav.redirect(homePage)
      result = value
      leaving = true
      history.back()
    },
    relaunch: (path, query) =>
      (relaunching = relaunching.then(async () => {
        leaving = true // whoever asked something and now hears "no" must not go back by himself
        closeOverlays()
        const steps = base - here().position
        if (steps < 0) await walk(steps)
        position = here().position
        sessionStorage.since = ++sid
        await nav.redirect(path, query)
        leaving = false
      })),
  }
  await arrive()
}

const thisPage = (): Entry => inject(entryKey)!

/** Runs each time the page is shown: when it opens and on every return from another page. */
export function onPageShow(run: () => void): void {
  const page = thisPage()
  onMounted(run)
  page.shown.add(run)
  onBeforeUnmount(() => page.shown.delete(run))
}

/** Runs when another page covers this one, and when it closes. */
export function onPageHide(run: () => void): void {
  thisPage().hidden.add(run)
  onBeforeUnmount(run)
}

/** The fields of the page's own address. */
export const usePageQuery = (): QueryReader => new QueryReader(thisPage().query)

/** Whether this page is the one on screen. */
export function useOnTop(): () => boolean {
  const page = thisPage()
  return () => entries.at(-1) === page
}

/** The way back for a timer or a late reply: does nothing once this page is no longer on top. */
export function useBack(): (value?: unknown) => void {
  const onTop = useOnTop()
  return value => {
    if (onTop()) nav.back(value)
  }
}

/**
 * For what covers the pages: a step back closes this instead of the page, and so does leaving the page, unless it
 * `stays`. Returns its end.
 */
export function addOverlay(close: () => void, stays = false): () => void {
  const watcher = typeof CloseWatcher === 'undefined' ? undefined : new CloseWatcher()
  const overlay = { close, stays, opener: document.activeElement, watcher }
  watcher?.addEventListener('close', () => drop(overlay).close())
  overlays.push(overlay)
  return () => void drop(overlay)
}

/** Lets a step back close this sheet or drawer instead of the page. */
export function backCloses(show: Ref<boolean>, close: () => void = () => void (show.value = false)): void {
  let end: (() => void) | undefined
  watch(
    show,
    open => {
      end?.()
      end = open ? addOverlay(close) : undefined
    },
    { flush: 'sync', immediate: true },
  )
  onBeforeUnmount(() => end?.())
}
