// The open pages, and `nav`. `pageStack.ts` fills both, `pageHooks.ts` reads them.
import { shallowReactive, type Component, type InjectionKey, type Ref } from 'vue'
import { entryPage } from './firstPages'
import type { PageAddress, PagePath } from './pages'
import { writeQuery, type PageQuery } from './query'

export interface Target {
  address: PageAddress
  query: Record<string, string>
}
export const pathOf = ({ address, query }: Target) => [`/${address}`, writeQuery(query)].filter(Boolean).join('?')

export interface Entry extends Target {
  /** Unique, even among closed pages. */
  sid: number
  /** The position in the browser's history. */
  position: number
  component: Component
  title: Ref<string>
  /** The callbacks of `onPageShow` and `onPageHide`. */
  shown: Set<() => void>
  hidden: Set<() => void>
  /** Functions that retry failed reloads. While there are any, the page shows stale data. */
  outdated: Set<() => unknown>
  /** Tells the user that the data is stale. */
  outdatedNote?: Component
  /** The data `given` to the `nav.open` that opened this page. */
  given: unknown
  /** Resolves the `nav.open` that opened this page. Missing if no page waits for it, as after a reload. */
  settle?: Settle
  /** A step back from this page also closes this many pages below it. */
  below?: number
}
export type Settle = (value?: unknown) => void

export const entryKey: InjectionKey<Entry> = Symbol('page')
/** The open pages, the top one last. */
export const entries = shallowReactive<Entry[]>([])

/** Runs the `onPageShow` callbacks of the top page or, if that is the sign-in page, of the one below. */
export const refreshTopPage = (): void =>
  entries.findLast(({ address }) => address !== entryPage)?.shown.forEach(run => run())

export interface Nav {
  /**
   * Opens a page on top. Resolves with the value that it passes to `back`, or undefined. `given`: data that doesn't fit into an
   * address, for the page's `usePicking`.
   */
  open<T>(path: PagePath, query?: PageQuery, given?: unknown): Promise<T | undefined>
  /** Replaces the top page, and this number of pages `below` it. */
  redirect(path: PagePath, query?: PageQuery, below?: number): Promise<void>
  /**
   * Closes the top page, and passes `value` to the page that opened it. `to` closes more: all pages above this address, or this
   * number of pages. If none would remain, home opens.
   */
  back(value?: unknown, to?: PageAddress | number): void
  /** Closes all pages, also in the browser's history, and opens this one. */
  relaunch(path: PagePath, query?: PageQuery): Promise<void>
  /** Opens the sign-in page over the others, without running their hooks. */
  coverWithSignIn(): Promise<void>
  /** Closes the sign-in page that covers the others. */
  uncover(): Promise<void>
}

/** Filled by `createPageStack` when the app starts. */
export const nav = {} as Nav
