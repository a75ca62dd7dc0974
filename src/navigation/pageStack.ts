// The page stack stands on vue-router: one entry a history position, each page with its own frozen route.
import {
  inject,
  markRaw,
  onBeforeUnmount,
  onMounted,
  ref,
  shallowReactive,
  watch,
  type Component,
  type InjectionKey,
  type Ref,
} from 'vue'
import { createRouter, createWebHashHistory, type RouteLocationNormalizedLoaded, type Router } from 'vue-router'
import { entryPage, homePage, pages, type PageAddress, type PagePath } from './pages'
import { QueryReader, readQuery, writeQuery, type PageQuery } from './query'

export interface Entry {
  sid: number
  pos: number
  address: PageAddress
  route: RouteLocationNormalizedLoaded
  component: Component
  title: Ref<string>
  shown: Set<() => void>
  hidden: Set<() => void>
  settle?: ((value: unknown) => void) | undefined
}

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

interface Position {
  position: number
  sid?: number
}
const here = () => history.state as Position

interface Overlay {
  close: () => void
  /** Outlives the page below it. */
  stays: boolean
}
const overlays: Overlay[] = []
const closeOverlays = () => overlays.filter(overlay => !overlay.stays).forEach(overlay => drop(overlay).close())
const drop = (overlay: Overlay) => {
  const at = overlays.indexOf(overlay)
  if (at >= 0) overlays.splice(at, 1)
  return overlay
}

const known = (address: string): address is PageAddress => Object.hasOwn(pages, address)

/** Joins the fields in the path with those beside it; undefined for an address that no page has. */
function target(path: PagePath, query: PageQuery, sid: number) {
  const [address = '', text = ''] = path.replace(/^\//, '').split(/\?(.*)/s)
  if (!known(address)) return undefined
  const fields = readQuery([text, writeQuery(query)].join('&'))
  return { path: `/${address}`, query: fields, force: true, state: { sid } }
}

/** Makes the stack and `nav`. Each tab has one; `failed` hears of a page that could not be loaded. */
export function createPageStack(loaders: PageLoaders, failed: (address: string) => void): Router {
  const fresh = (history.state as Position | null)?.position === undefined // a reload keeps the state, a new visit has none
  const router = createRouter({
    history: createWebHashHistory(),
    parseQuery: readQuery,
    stringifyQuery: writeQuery,
    // One route for all: a route for each page takes a cheap phone longer than the rest of this function.
    routes: [{ path: '/:page(.*)*', component: {} }],
  })
  const components = new Map<PageAddress, Component>()
  if (fresh || !sessionStorage.basePos) sessionStorage.basePos = here().position
  const base = Number(sessionStorage.basePos)
  let sid = Date.now() // unlike any number that an earlier load left in the history
  let pos = here().position
  let settle: Entry['settle']
  let result: unknown
  let leaving = false
  let relaunching: Promise<void> = Promise.resolve()

  // A step back closes the topmost sheet or dialog first; vue-router then puts the address back.
  router.beforeEach(() => {
    const { position, sid: of = 0 } = here()
    if (position > pos && of < Number(sessionStorage.since)) return false // "forward" into what a relaunch closed
    if (position >= pos || !overlays.length) return true
    const overlay = drop(overlays.at(-1)!)
    // Only then may whoever hears of it move on.
    addEventListener('popstate', () => overlay.close(), { once: true })
    return false
  })

  router.beforeResolve(async to => {
    const address = to.path.slice(1)
    if (!known(address)) return { path: `/${entryPage}`, replace: true }
    components.set(address, markRaw((await loaders[address]()).default))
    return true
  })

  router.afterEach((to, _from, failure) => {
    leaving = false
    if (failure) return
    const state = here()
    pos = state.position
    const mine = settle
    const value = result
    settle = result = undefined
    const at = entries.findIndex(entry => entry.sid === state.sid && entry.pos === pos)
    if (at >= 0) {
      if (at === entries.length - 1) return
      entries.splice(at + 1).forEach((entry, i) => entry.settle?.(i ? undefined : value))
      entries[at]!.shown.forEach(run => run())
      return
    }
    closeOverlays()
    const covered = entries.findIndex(entry => entry.pos >= pos) // replaced, relaunched, or walked behind a reload
    if (covered >= 0) entries.splice(covered).forEach(entry => entry.settle?.(undefined))
    const address = to.path.slice(1) as PageAddress
    const entry: Entry = {
      sid: state.sid ?? ++sid,
      pos,
      address,
      route: markRaw({ ...to }) as RouteLocationNormalizedLoaded,
      component: components.get(address)!,
      title: ref(pages[address]),
      shown: new Set(),
      hidden: new Set(),
      settle: mine,
    }
    if (state.sid === undefined) history.replaceState({ ...state, sid: entry.sid }, '')
    entries.at(-1)?.hidden.forEach(run => run())
    entries.push(markRaw(entry))
  })

  router.onError((_, to) => failed(to.fullPath))

  nav = {
    open<T>(path: PagePath, query: PageQuery = {}): Promise<T | undefined> {
      return new Promise(resolve => {
        const to = target(path, query, ++sid)
        if (!to) return resolve(undefined)
        const mine = (settle = resolve as Entry['settle'])
        const nowhere = () => {
          if (settle === mine) settle = undefined
          resolve(undefined)
        }
        router.push(to).then(failure => failure && nowhere(), nowhere)
      })
    },
    async redirect(path, query = {}) {
      const to = target(path, query, ++sid)
      if (to) await router.replace(to).catch(() => undefined) // `failed` has heard of it
    },
    back(value) {
      if (leaving) return // a second tap
      closeOverlays()
      if (here().position <= base) return void nav.redirect(homePage)
      result = value
      leaving = true
      router.back()
    },
    relaunch: (path, query = {}) =>
      (relaunching = relaunching.then(async () => {
        leaving = true // whoever asked something and now hears "no" must not go back by himself
        closeOverlays()
        const steps = here().position - base
        if (steps > 0)
          await new Promise(resolve => {
            addEventListener('popstate', resolve, { once: true })
            router.options.history.go(-steps, false) // false: vue-router takes note but does not navigate
          })
        pos = here().position
        sessionStorage.since = ++sid
        await nav.redirect(path, query)
        leaving = false
      })),
  }
  return router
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
export const usePageQuery = (): QueryReader => new QueryReader(thisPage().route.query)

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

/** A step back closes this instead of the page; so does leaving the page, unless it `stays`. Returns its end. */
export function addOverlay(close: () => void, stays = false): () => void {
  const overlay = { close, stays }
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
