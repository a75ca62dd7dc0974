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
import { phrase, type TextKey } from '@/language'
import { tabMemory } from '@/platform/storage'
import { entryPage, homePage } from './firstPages'
import type { PageAddress, PagePath } from './pages'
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
  /** Run when another page covers this one, and when it closes. */
  hidden: Set<() => void>
  /** What the page that opened this one hands over, beside the address. */
  given: unknown
  /** Tells the page that opened this one that it has closed; missing when nobody did, as after a reload. */
  settle?: Settle
  /** So many pages below this one close with it on a step back. */
  below?: number
}
type Settle = (value?: unknown) => void

export const entryKey: InjectionKey<Entry> = Symbol('page')
/** The open pages, the one on screen last. */
export const entries = shallowReactive<Entry[]>([])

export interface Nav {
  /**
   * Opens a page on top; resolves with what that page hands to `back`, or undefined. `given` is for what has no place in an
   * address: the page reads it with `useAsker`.
   */
  open<T>(path: PagePath, query?: PageQuery, given?: unknown): Promise<T | undefined>
  /** Puts a page in the place of the one on top. */
  redirect(path: PagePath, query?: PageQuery): Promise<void>
  /**
   * Hands `value` to whoever opened the page. `to` closes more than this one: the pages above that address, where it is open, or
   * so many pages, of which the last can be home.
   */
  back(value?: unknown, to?: PageAddress | number): void
  /** Closes every page, in the browser's history too, and opens this one. */
  relaunch(path: PagePath, query?: PageQuery): Promise<void>
  /** Lays the sign-in page over the open ones, which stay as they are: they are neither hidden nor shown again. */
  cover(): Promise<void>
  /** Takes it away again. */
  uncover(): Promise<void>
}

/** Set when the app starts; pages and the request layer move through it. */
export let nav: Nav

interface PageFile {
  default: Component
}
/** What draws a page, and the text that its bar shows. */
export interface LoadedPage extends PageFile {
  title: TextKey | ''
}
export type PageLoaders = Record<PageAddress, () => Promise<PageFile>>

/** What the browser's history keeps beside an address. */
interface Place {
  position: number
  sid: number
}
const here = () => history.state as Place

/** Where the browser has one, the phone's way back closes this too, also above the first page of the history. */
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

interface Asker {
  given?: unknown
  settle?: Settle
}
interface Target {
  address: PageAddress
  query: Record<string, string>
}
/** Joins the fields in the path with those beside it. Whether a page has the address shows when it is loaded. */
function target(path: string, fields: PageQuery = {}): Target {
  const [address = '', text = ''] = path.replace(/^\//, '').split(/\?(.*)/s)
  return { address: address as PageAddress, query: readQuery([text, writeQuery(fields)].join('&')) }
}
const signIn: Target = { address: entryPage, query: {} }
const home: Target = { address: homePage, query: {} }
const pathOf = ({ address, query }: Target) => [`/${address}`, writeQuery(query)].filter(Boolean).join('?')

/**
 * Makes the stack and `nav`, and resolves once the page at the browser's address can be drawn. Each tab has one stack;
 * `loadPage` gives undefined for an address that no page has, `failed` hears of a page that could not be loaded. Who isn't signed in gets no other page than that for it.
 */
export async function createPageStack(
  loadPage: (address: string) => Promise<LoadedPage | undefined>,
  failed: (path: string) => void,
  isSignedIn: () => boolean,
): Promise<void> {
  let sid = Date.now() // unlike any number that an earlier load left in the history
  // A reload keeps the state, a new visit has none.
  const fresh = (history.state as Place | null)?.position === undefined
  if (fresh) history.replaceState({ position: history.length - 1, sid: ++sid }, '')
  if (fresh || !tabMemory.read('basePos')) tabMemory.write('basePos', here().position)
  const base = Number(tabMemory.read('basePos'))
  let position = here().position
  let result: unknown
  let leaving = false
  let relaunching: Promise<void> = Promise.resolve()
  let latest = 0
  /** Hears of the next move in the browser's history, in the place of the pages. */
  let walked: (() => void) | undefined
  /** Until when a step back belongs to the one that a page has just taken by itself. */
  let leftUntil = 0

  const nextMove = (patience: number) =>
    new Promise<boolean>(resolve => {
      const timer = setTimeout(end, patience, false)
      function end(moved: boolean) {
        clearTimeout(timer)
        walked = undefined
        resolve(moved)
      }
      walked = () => end(true)
    })
  /** Moves to a place in the browser's history and tells no page. The user may be stepping back at the same time. */
  async function walkTo(target: number) {
    for (let tries = 0; here().position !== target && tries < 5; tries++) {
      history.go(target - here().position)
      await nextMove(1000)
      if (here().position !== target) while (await nextMove(60)); // those steps come first
    }
  }

  /**
   * Null when there is no such page; undefined when its file can't be had, when the user has gone elsewhere meanwhile, or has to
   * sign in first.
   */
  async function load(to: Target): Promise<LoadedPage | null | undefined> {
    if (to.address !== entryPage && !isSignedIn()) return undefined
    const mine = ++latest
    try {
      const page = await loadPage(to.address)
      return mine === latest ? (page ?? null) : undefined
    } catch {
      if (mine !== latest) return undefined
      if (entries.length) await walkTo(position)
      return void failed(pathOf(to))
    }
  }

  const hide = (entry: Entry | undefined) => entry?.hidden.forEach(run => run())
  /** Closes the pages from this one up; `value` is for whoever opened it. */
  function close(from: number, value?: unknown) {
    const closed = entries.splice(from)
    closed.forEach(hide)
    closed.forEach((entry, i) => entry.settle?.(i ? undefined : value))
  }

  function add(place: Place, to: Target, { default: component, title: key }: LoadedPage, asker: Asker = {}) {
    const own = ref<string>()
    const title = computed({ get: () => own.value ?? (key && phrase(key)), set: text => (own.value = text) })
    entries.push(
      markRaw({ ...place, ...to, component, title, shown: new Set(), hidden: new Set(), given: asker.given, ...asker }),
    )
  }
  /** Shows a page at the history's place, which closes those that were open there and above. */
  function show(to: Target, page: LoadedPage, asker?: Asker) {
    const place = here()
    position = place.position
    closeOverlays()
    const covered = entries.findIndex(entry => entry.position >= position)
    if (covered >= 0) close(covered)
    hide(entries.at(-1))
    add(place, to, page, asker)
  }

  async function go(to: Target, step: 0 | 1, asker?: Asker): Promise<boolean> {
    const page = await load(to)
    if (!page) return false
    const place: Place = { position: here().position + step, sid: ++sid }
    history[step ? 'pushState' : 'replaceState'](place, '', `#${pathOf(to)}`)
    show(to, page, asker)
    return true
  }

  /** Shows the page at the browser's address: at the start, after a step back or forward, and when it was typed. */
  async function arrive() {
    if (!isSignedIn() && entries.length) return walkTo(position)
    const to = target(location.hash.slice(1))
    const page = to.address && isSignedIn() ? await load(to) : null
    if (page) show(to, page)
    else if (page === null) await go(signIn, 0)
  }

  /** Goes on to where so many more pages are closed; gives false when that was home, which had to be opened. */
  async function goFurther(pages: number): Promise<boolean> {
    const wanted = here().position - pages
    leaving = true
    await walkTo(Math.max(base, wanted))
    leaving = false
    return wanted >= base || target(location.hash.slice(1)).address === homePage || !(await go(home, 0))
  }

  async function moved() {
    const value = result
    const leftByItself = leaving
    result = undefined
    leaving = false
    if (!history.state) history.replaceState({ position: position + 1, sid: ++sid }, '') // somebody typed the address
    const place = here()
    const steps = position - place.position
    if (steps < 0 && place.sid < Number(tabMemory.read('since'))) return walkTo(position) // "forward" into what a relaunch closed
    if (steps > 0 && performance.now() < leftUntil) return walkTo(position)
    if (leftByItself) leftUntil = performance.now() + 100
    const overlay = steps > 0 && overlays.at(-1)
    if (overlay) {
      drop(overlay)
      await walkTo(position)
      return overlay.close() // whoever hears of it may move on
    }
    // The way back from the sign-in page leads out of the app, whatever was open below it.
    if (steps > 0 && entries.at(-1)?.address === entryPage) {
      await walkTo(base)
      return history.back()
    }
    const below = steps > 0 ? (entries.at(-1)?.below ?? 0) + 1 - steps : 0
    if (below > 0 && !(await goFurther(below))) return
    const at = entries.findIndex(entry => entry.sid === here().sid)
    if (at < 0) return arrive()
    latest++
    position = here().position
    if (at === entries.length - 1) return
    close(at + 1, value)
    showAgain()
  }

  addEventListener('keydown', ({ key }) => {
    const overlay = overlays.at(-1)
    if (key === 'Escape' && overlay && !overlay.watcher) drop(overlay).close()
  })
  addEventListener('popstate', () => {
    const done = walked
    walked = undefined
    if (done) done()
    else void moved()
  })

  nav = {
    open<T>(path: PagePath, query?: PageQuery, given?: unknown): Promise<T | undefined> {
      return new Promise(resolve => {
        void go(target(path, query), 1, { given, settle: resolve as Settle }).then(
          opened => opened || resolve(undefined),
        )
      })
    },
    async redirect(path, query) {
      await go(target(path, query), 0)
    },
    back(value, to) {
      if (leaving) return // a second tap
      closeOverlays()
      if (here().position <= base) return void nav.redirect(homePage)
      result = value
      leaving = true
      const target = entries.slice(0, -1).findLast(({ address }) => address === to)
      if (typeof to === 'number') entries.at(-1)!.below = to - 1
      history.go(target ? target.position - here().position : -1)
    },
    relaunch: (path, query) =>
      (relaunching = relaunching.then(async () => {
        leaving = true // whoever asked something and now hears "no" must not go back by himself
        closeOverlays()
        if (here().position > base) await walkTo(base)
        position = here().position
        tabMemory.write('since', ++sid)
        await nav.redirect(path, query)
        leaving = false
      })),
    async cover() {
      const page = await load(signIn)
      if (!page) return
      add({ position, sid: ++sid }, signIn, page)
      closeOverlays() // those that ask something; what else belongs to a page hides with it
    },
    uncover() {
      close(entries.length - 1)
      position = entries.at(-1)!.position
      return walkTo(position) // the user may have tried to leave
    },
  }
  await arrive()
}

const thisPage = (): Entry => inject(entryKey)!

/** Has the page on top read anew what it shows, as after a return: something that it shows has changed meanwhile. */
export const showAgain = (): void =>
  entries.findLast(({ address }) => address !== entryPage)?.shown.forEach(run => run())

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
}

/**
 * For a page that chooses something for the one that opened it: what it was given, and the way to answer. `answer` is
 * missing when nobody waits, as after a reload.
 */
export function useAsker<Given, Chosen>(): {
  given: Given | undefined
  answer: ((chosen: Chosen) => void) | undefined
} {
  const page = thisPage()
  const back = useBack()
  return { given: page.given as Given | undefined, answer: page.settle && (chosen => back(chosen)) }
}

/** The fields of the page's own address. */
export const usePageQuery = (): QueryReader => new QueryReader(thisPage().query)

/** The page's own address, with its query. */
export const usePagePath = (): string => pathOf(thisPage())

/** Whether this page is the one on screen. */
export function useOnTop(): () => boolean {
  const page = thisPage()
  return () => entries.at(-1) === page
}

/** Whether this page is still open, on screen or below others. */
export function useIsOpen(): () => boolean {
  const page = thisPage()
  return () => entries.includes(page)
}

/** The way back for a timer or a late reply: does nothing once this page is no longer on top. */
export function useBack(): Nav['back'] {
  const onTop = useOnTop()
  return (...where) => {
    if (onTop()) nav.back(...where)
  }
}

/** Has a step back from this page, however it is taken, close so many pages below it, too. */
export function closeBelow(pages: number): void {
  thisPage().below = pages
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
