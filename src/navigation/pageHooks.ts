// What a page asks of the stack that it lies on.
import { inject, onBeforeUnmount, onMounted } from 'vue'
import { entries, entryKey, nav, pathOf, type Entry, type Nav } from './openPages'
import { QueryReader } from './query'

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
