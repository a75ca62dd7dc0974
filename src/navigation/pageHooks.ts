import { inject, onBeforeUnmount, onMounted } from 'vue'
import { entries, entryKey, nav, pathOf, type Entry, type Nav } from './openPages'
import { QueryReader } from './query'

const thisPage = (): Entry => inject(entryKey)!

/** Runs when the page opens, on return from another page, and when `refreshTopPage` reloads it. */
export function onPageShow(run: () => void): void {
  const page = thisPage()
  onMounted(run)
  page.shown.add(run)
  onBeforeUnmount(() => page.shown.delete(run))
}

/** Runs when another page covers this one, and when this one closes. */
export function onPageHide(run: () => void): void {
  thisPage().hidden.add(run)
}

/**
 * For a page on which the user picks something for the page below. `given` is data from there. `answer` closes this page and
 * returns the choice. `answer` is missing after a reload, when no page waits.
 */
export function usePicking<Given, Chosen>(): {
  given: Given | undefined
  answer: ((chosen: Chosen) => void) | undefined
} {
  const page = thisPage()
  const back = useBack()
  return { given: page.given as Given | undefined, answer: page.settle && (chosen => back(chosen)) }
}

/** The query of the page's own address. */
export const usePageQuery = (): QueryReader => new QueryReader(thisPage().query)

/** The page's own address, with its query. */
export const usePagePath = (): string => pathOf(thisPage())

/** Whether this page is on top. */
export function useOnTop(): () => boolean {
  const page = thisPage()
  return () => entries.at(-1) === page
}

/** Whether this page is still open, on top or below others. */
export function useIsOpen(): () => boolean {
  const page = thisPage()
  return () => entries.includes(page)
}

/** `nav.back` for timers and late replies. Does nothing unless this page is on top. */
export function useBack(): Nav['back'] {
  const onTop = useOnTop()
  return (...where) => {
    if (onTop()) nav.back(...where)
  }
}

/** A step back from this page also closes this many pages below it. */
export function closeBelow(pages: number): void {
  thisPage().below = pages
}
