import { computed, inject, shallowReactive, shallowRef } from 'vue'
import { t } from '@/language'
import { entries, entryKey, type Entry } from '@/navigation/pageStack'

interface Toast {
  kind: 'toast'
  text: string
  icon?: 'success' | 'error'
}
/** Whether nothing can be touched; with `reads` the way back, "Cancel" and dialogs answer all the same. */
type Mask = boolean | 'reads'
interface Indicator {
  kind: 'loading'
  text: string
  mask: Mask
  page: Entry | undefined
}

const said = shallowRef<Toast>()
const indicators = shallowReactive(new Set<Indicator>())

const ofPage = computed(() => [...indicators].filter(({ page }) => page === entries.at(-1)))
/** What the one notice of the app shows: a toast for its time, else the loading indicator of the page on screen. */
export const notice = computed<Toast | Indicator | undefined>(() => said.value ?? ofPage.value.at(-1))
/** Nothing can be touched. */
export const isMasked = computed(() => ofPage.value.some(({ mask }) => mask))
/** The way back answers all the same. */
export const isBackEnabled = computed(() => ofPage.value.every(({ mask }) => mask !== true))

let timer: ReturnType<typeof setTimeout> | undefined

/** For a story that begins: whatever an earlier one said or waited for is gone. */
export function clearNotices(): void {
  endToast()
  indicators.clear()
}

/** Takes a toast away before its time, where it would cover what the user has to read now, or no longer holds. */
export function endToast(): void {
  clearTimeout(timer)
  said.value = undefined
}

/** Says something in passing, in the place of an earlier toast. */
export function toast(
  text: string,
  { icon, duration = 1500 }: { icon?: 'success' | 'error'; duration?: number } = {},
): void {
  endToast()
  said.value = { kind: 'toast', text, ...(icon && { icon }) }
  timer = setTimeout(endToast, duration)
}

/**
 * Shows the loading indicator of a page until the returned end is called, while that page is on screen; with `mask` nothing can
 * be touched meanwhile. The end closes only this indicator, so it is safe to call late or twice.
 */
export const loadingOf =
  (page: Entry | undefined) =>
  (text = t('own.loading'), { mask = false }: { mask?: Mask } = {}): (() => void) => {
    const mine: Indicator = { kind: 'loading', text, mask, page }
    indicators.add(mine)
    return () => void indicators.delete(mine)
  }
/** The loading indicator of this page: once the user has left, what it still does shows none on the page that he is on. */
export const useLoading = () => loadingOf(inject(entryKey))
