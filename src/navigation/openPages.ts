// The open pages and the way between them: what the page stack fills, and the page hooks read.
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
  /** Unlike that of any other page that was ever opened here. */
  sid: number
  position: number
  component: Component
  title: Ref<string>
  shown: Set<() => void>
  /** Run when another page covers this one, and when it closes. */
  hidden: Set<() => void>
  /** What reads anew what shows here and is old, since that was tried and nothing newer came. */
  outdated: Set<() => unknown>
  /** What says so in the page's bar; given by whoever finds something old. */
  note?: Component
  /** What the page that opened this one hands over, beside the address. */
  given: unknown
  /** Tells the page that opened this one that it has closed; missing when nobody did, as after a reload. */
  settle?: Settle
  /** So many pages below this one close with it on a step back. */
  below?: number
}
export type Settle = (value?: unknown) => void

export const entryKey: InjectionKey<Entry> = Symbol('page')
/** The open pages, the one on screen last. */
export const entries = shallowReactive<Entry[]>([])

/** Has the page on top read anew what it shows, as after a return: something that it shows has changed meanwhile. */
export const refreshTopPage = (): void =>
  entries.findLast(({ address }) => address !== entryPage)?.shown.forEach(run => run())

export interface Nav {
  /**
   * Opens a page on top; resolves with what that page hands to `back`, or undefined. `given` is for what has no place in an
   * address: the page reads it with `useAsker`.
   */
  open<T>(path: PagePath, query?: PageQuery, given?: unknown): Promise<T | undefined>
  /** Puts a page in the place of the one on top, and of so many `below` it. */
  redirect(path: PagePath, query?: PageQuery, below?: number): Promise<void>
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

/** Filled when the app starts; pages and the request layer move through it. */
export const nav = {} as Nav
