// The page stack: the open pages, with their positions in the browser's history. Pages below the top one stay mounted.
import { computed, markRaw, ref, shallowReactive, type Component } from 'vue'
import { phrase, type TextKey } from '@/language'
import { tabMemory } from '@/platform/storage'
import { requireExport } from '@/platform/requireExport'
import { entryPage, homePage } from './firstPages'
import { entries, nav, pathOf, refreshTopPage, type Entry, type Nav, type Settle, type Target } from './openPages'
import { keepFocus } from './focus'
import { closeOverlays, removeOverlay, overlays } from './overlays'
import type { PageAddress, PagePath } from './pages'
import { readQuery, writeQuery, type PageQuery } from './query'

export { entries, entryKey, nav, refreshTopPage, type Entry } from './openPages'
export * from './pageHooks'

interface PageFile {
  default: Component
}
export interface LoadedPage extends PageFile {
  title: TextKey | ''
}
export type PageLoaders = Record<PageAddress, () => Promise<PageFile>>

/** The state that the browser's history keeps for each page, with a unique `sid`. */
interface Place {
  position: number
  sid: number
}
const here = () => history.state as Place

/** The fields of an `Entry` that `nav.open` sets. */
interface Asker {
  given?: unknown
  settle?: Settle
}
/** Parses a path, and adds these fields to its query. The page may not exist. */
function parsePath(path: string, fields: PageQuery = {}): Target {
  const [address = '', text = ''] = path.replace(/^\//, '').split(/\?(.*)/s)
  return { address: address as PageAddress, query: readQuery([text, writeQuery(fields)].join('&')) }
}
const signIn: Target = { address: entryPage, query: {} }
const home: Target = { address: homePage, query: {} }

/**
 * Fills `entries` and `nav`. Resolves once the page at the browser's address can be rendered. `failed` receives the path of a page
 * that failed to load.
 */
export async function createPageStack(
  loadPage: (address: string) => Promise<LoadedPage | undefined>,
  failed: (path: string) => void,
  isSignedIn: () => boolean,
): Promise<void> {
  let sid = Date.now() // greater than any in the browser's history
  // A reload keeps the state, a new visit has none.
  const fresh = (history.state as Place | null)?.position === undefined
  if (fresh) history.replaceState({ position: history.length - 1, sid: ++sid }, '')
  if (fresh || !tabMemory.read('basePos')) tabMemory.write('basePos', here().position)
  /** The position of the app's first page. A step back from there leaves the app. */
  const base = Number(tabMemory.read('basePos'))
  let position = here().position
  /** The value that `nav.back` is passing to the page below. */
  let result: unknown
  /** The app, not the user, is moving back in the browser's history. */
  let isGoingBack = false
  let relaunching: Promise<void> = Promise.resolve()
  /** Counts navigations. A page doesn't open if another navigation has begun while it was loading. */
  let latest = 0
  /** If set, the next move in the browser's history calls this instead of updating the pages. */
  let onNextMove: (() => void) | undefined
  const loaded = new Map<string, LoadedPage>()
  /** Until this time, a step back by the user is ignored: he meant the page that the app has just closed. */
  let leftUntil = 0

  /** Whether the browser's history moves within `patience` ms. */
  const nextMove = (patience: number) =>
    new Promise<boolean>(resolve => {
      const timer = setTimeout(end, patience, false)
      function end(moved: boolean) {
        clearTimeout(timer)
        onNextMove = undefined
        resolve(moved)
      }
      onNextMove = () => end(true)
    })
  /** Moves to a position in the browser's history, without changing the pages. The user may be stepping back meanwhile. */
  async function walkTo(wanted: number) {
    for (let tries = 0; here().position !== wanted && tries < 5; tries++) {
      history.go(wanted - here().position)
      await nextMove(1000)
      if (here().position !== wanted) while (await nextMove(60)); // until the user has stopped stepping
    }
  }

  /** Loads a page. Null: there is none. Undefined: it failed to load, or the user has moved on or has to sign in first. */
  async function load(to: Target): Promise<LoadedPage | null | undefined> {
    if (to.address !== entryPage && !isSignedIn()) return undefined
    const mine = ++latest
    try {
      const page = loaded.get(to.address) ?? (await loadPage(to.address))
      if (page) {
        requireExport(page.default)
        loaded.set(to.address, page)
      }
      return mine === latest ? (page ?? null) : undefined
    } catch {
      if (mine !== latest) return undefined
      if (entries.length) await walkTo(position)
      return void failed(pathOf(to))
    }
  }

  const hide = (entry: Entry | undefined) => entry?.hidden.forEach(run => run())
  /** Closes the pages from this index up. `value` is for the page that opened the lowest of them. */
  function close(from: number, value?: unknown) {
    const closed = entries.splice(from)
    closed.forEach(hide)
    closed.forEach((entry, i) => entry.settle?.(i ? undefined : value))
  }

  function add(place: Place, to: Target, { default: component, title: key }: LoadedPage, asker: Asker = {}) {
    const own = ref<string>()
    const title = computed({ get: () => own.value ?? (key && phrase(key)), set: text => (own.value = text) })
    entries.push(
      markRaw({
        ...place,
        ...to,
        component,
        title,
        shown: new Set(),
        hidden: new Set(),
        outdated: shallowReactive(new Set()),
        given: asker.given,
        ...asker,
      }),
    )
  }
  /** Shows a page at the current position, and closes the pages from there up. */
  function show(to: Target, page: LoadedPage, asker?: Asker) {
    const place = here()
    position = place.position
    leftUntil = 0
    closeOverlays()
    const covered = entries.findIndex(entry => entry.position >= position)
    if (covered >= 0) close(covered)
    hide(entries.at(-1))
    add(place, to, page, asker)
  }

  /** Opens a page on top (`step` 1), or replaces the top one and this number of pages `below` it (`step` 0). False on failure. */
  async function go(to: Target, step: 0 | 1, asker?: Asker, below = 0): Promise<boolean> {
    const page = await load(to)
    if (!page) return false
    if (below) await walkTo(Math.max(base, position - below))
    const place: Place = { position: here().position + step, sid: ++sid }
    history[step ? 'pushState' : 'replaceState'](place, '', `#${pathOf(to)}`)
    show(to, page, asker)
    return true
  }

  /** Shows the page at the browser's address: on start, after a step back or forward, or when the user has typed an address. */
  async function arrive() {
    if (!isSignedIn() && entries.length) return walkTo(position)
    const to = parsePath(location.hash.slice(1))
    const page = to.address && isSignedIn() ? await load(to) : null
    if (page) show(to, page)
    else if (page === null) await go(signIn, 0)
  }

  /** Steps back over this many more pages. False if it has opened home, since there are fewer. */
  async function goFurther(pages: number): Promise<boolean> {
    const wanted = here().position - pages
    isGoingBack = true
    await walkTo(Math.max(base, wanted))
    isGoingBack = false
    return wanted >= base || parsePath(location.hash.slice(1)).address === homePage || !(await go(home, 0))
  }

  /** Updates the pages after a move in the browser's history. */
  async function moved() {
    const value = result
    const closedByApp = isGoingBack
    result = undefined
    isGoingBack = false
    const place = here()
    const steps = position - place.position
    if (steps < 0 && place.sid < Number(tabMemory.read('since'))) return walkTo(position) // forward to a page closed by a relaunch
    if (steps > 0 && !closedByApp && performance.now() < leftUntil) return walkTo(position)
    if (closedByApp) {
      leftUntil = Infinity // a slow phone reports the user's step back only after rendering
      requestAnimationFrame(() => setTimeout(() => (leftUntil &&= performance.now() + 100)))
    }
    const overlay = steps > 0 && !closedByApp && overlays.at(-1)
    if (overlay) {
      removeOverlay(overlay)
      await walkTo(position)
      return overlay.close() // only now, since it may navigate
    }
    // A step back from the sign-in page leaves the app, whatever is open below.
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
    refreshTopPage()
  }

  keepFocus()
  addEventListener('keydown', ({ key }) => {
    const overlay = overlays.at(-1)
    if (key === 'Escape' && overlay && !overlay.watcher) removeOverlay(overlay).close()
  })
  addEventListener('popstate', () => {
    // The user has typed the address, perhaps during a move through the history.
    if (!history.state) history.replaceState({ position: position + 1, sid: ++sid }, '')
    const done = onNextMove
    onNextMove = undefined
    if (done) done()
    else void moved()
  })

  Object.assign(nav, {
    open<T>(path: PagePath, query?: PageQuery, given?: unknown): Promise<T | undefined> {
      return new Promise(resolve => {
        void go(parsePath(path, query), 1, { given, settle: resolve as Settle }).then(
          opened => opened || resolve(undefined),
        )
      })
    },
    async redirect(path, query, below) {
      await go(parsePath(path, query), 0, undefined, below)
    },
    back(value, to) {
      if (isGoingBack) return // a double tap
      closeOverlays()
      if (here().position <= base) return void nav.redirect(homePage)
      result = value
      isGoingBack = true
      const found = entries.slice(0, -1).findLast(({ address }) => address === to)
      if (typeof to === 'number') entries.at(-1)!.below = to - 1
      history.go(found ? found.position - here().position : -1)
    },
    relaunch: (path, query) =>
      (relaunching = relaunching.then(async () => {
        if (isGoingBack) await nextMove(1000) // a page is closing: one more step could leave the app
        result = undefined
        isGoingBack = true // disables `nav.back`, which a page may call when `closeOverlays` closes its dialog
        closeOverlays()
        if (here().position > base) await walkTo(base)
        position = here().position
        tabMemory.write('since', ++sid)
        await nav.redirect(path, query)
        isGoingBack = false
      })),
    async coverWithSignIn() {
      const page = await load(signIn)
      if (!page) return
      add({ position, sid: ++sid }, signIn, page)
      closeOverlays() // not sheets, drawers and popups: those have hidden themselves, and return after sign-in
    },
    uncover() {
      close(entries.length - 1)
      position = entries.at(-1)!.position
      return walkTo(position) // the user may have tried to leave
    },
  } satisfies Nav)
  await arrive()
}
