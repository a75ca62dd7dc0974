// The open pages, one entry a position in the browser's history. Pages below the top one stay alive.
import { computed, markRaw, ref, shallowReactive, type Component } from 'vue'
import { phrase, type TextKey } from '@/language'
import { tabMemory } from '@/platform/storage'
import { unlessEmpty } from '@/platform/unlessEmpty'
import { entryPage, homePage } from './firstPages'
import { entries, nav, pathOf, showAgain, type Entry, type Nav, type Settle, type Target } from './openPages'
import { keepFocus } from './focus'
import { closeOverlays, drop, overlays } from './overlays'
import type { PageAddress, PagePath } from './pages'
import { readQuery, writeQuery, type PageQuery } from './query'

export { entries, entryKey, nav, showAgain, type Entry } from './openPages'
export * from './pageHooks'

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

interface Asker {
  given?: unknown
  settle?: Settle
}
/** Joins the fields in the path with those beside it. Whether a page has the address shows when it is loaded. */
function target(path: string, fields: PageQuery = {}): Target {
  const [address = '', text = ''] = path.replace(/^\//, '').split(/\?(.*)/s)
  return { address: address as PageAddress, query: readQuery([text, writeQuery(fields)].join('&')) }
}
const signIn: Target = { address: entryPage, query: {} }
const home: Target = { address: homePage, query: {} }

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
  /** Pages that were opened before open at once. */
  const loaded = new Map<string, LoadedPage>()
  /** Until when a step back of the user's belongs to the one that a page has just taken by itself. */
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
      const page = loaded.get(to.address) ?? (await loadPage(to.address))
      if (page) {
        unlessEmpty(page.default)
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
  /** Shows a page at the history's place, which closes those that were open there and above. */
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

  async function go(to: Target, step: 0 | 1, asker?: Asker, below = 0): Promise<boolean> {
    const page = await load(to)
    if (!page) return false
    if (below) await walkTo(Math.max(base, position - below))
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
    const place = here()
    const steps = position - place.position
    if (steps < 0 && place.sid < Number(tabMemory.read('since'))) return walkTo(position) // "forward" into what a relaunch closed
    if (steps > 0 && !leftByItself && performance.now() < leftUntil) return walkTo(position)
    if (leftByItself) {
      leftUntil = Infinity // a slow phone tells of it only once it has drawn what was uncovered
      requestAnimationFrame(() => setTimeout(() => (leftUntil &&= performance.now() + 100)))
    }
    const overlay = steps > 0 && !leftByItself && overlays.at(-1)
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

  keepFocus()
  addEventListener('keydown', ({ key }) => {
    const overlay = overlays.at(-1)
    if (key === 'Escape' && overlay && !overlay.watcher) drop(overlay).close()
  })
  addEventListener('popstate', () => {
    // Somebody typed the address, perhaps while the app was on its way through the history.
    if (!history.state) history.replaceState({ position: position + 1, sid: ++sid }, '')
    const done = walked
    walked = undefined
    if (done) done()
    else void moved()
  })

  Object.assign(nav, {
    open<T>(path: PagePath, query?: PageQuery, given?: unknown): Promise<T | undefined> {
      return new Promise(resolve => {
        void go(target(path, query), 1, { given, settle: resolve as Settle }).then(
          opened => opened || resolve(undefined),
        )
      })
    },
    async redirect(path, query, below) {
      await go(target(path, query), 0, undefined, below)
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
        if (leaving) await nextMove(1000) // a page is on its way back: one more step could lead out of the app
        result = undefined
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
  } satisfies Nav)
  await arrive()
}
