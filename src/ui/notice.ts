import { computed, inject, shallowReactive, shallowRef } from 'vue'
import { t } from '@/language'
import { entries, entryKey, type Entry } from '@/navigation/pageStack'

interface Toast {
  kind: 'toast'
  text: string
  icon?: 'success' | 'error'
}
/** Whether the page is blocked. With 'exceptBack', "Back", "Cancel" and dialogs still work. */
type Mask = boolean | 'exceptBack'
interface Indicator {
  kind: 'loading'
  text: string
  mask: Mask
  page: Entry | undefined
}

const said = shallowRef<Toast>()
const indicators = shallowReactive(new Set<Indicator>())

const ofPage = computed(() => [...indicators].filter(({ page }) => page === entries.at(-1)))
/** The visible notice: a toast, else the loading indicator of the page on screen. */
export const notice = computed<Toast | Indicator | undefined>(() => said.value ?? ofPage.value.at(-1))
/** Whether the page on screen is blocked. */
export const isMasked = computed(() => ofPage.value.some(({ mask }) => mask))
/** Whether "Back" works on the page on screen. */
export const isBackEnabled = computed(() => ofPage.value.every(({ mask }) => mask !== true))

let timer: ReturnType<typeof setTimeout> | undefined

/** Resets the state between tests. */
export function clearNotices(): void {
  endToast()
  indicators.clear()
}

/** Hides a toast early, such as one that is no longer true. */
export function endToast(): void {
  clearTimeout(timer)
  said.value = undefined
}

/** Shows a short message, which replaces an earlier one. */
export function toast(
  text: string,
  { icon, duration = 1500 }: { icon?: 'success' | 'error'; duration?: number } = {},
): void {
  endToast()
  said.value = { kind: 'toast', text, ...(icon && { icon }) }
  timer = setTimeout(endToast, duration)
}

/**
 * Returns a function that shows a loading indicator on `page`. That function returns another one, which hides the indicator. `mask`
 * blocks the page.
 */
export const loadingOf =
  (page: Entry | undefined) =>
  (text = t('own.loading'), { mask = false }: { mask?: Mask } = {}): (() => void) => {
    const mine: Indicator = { kind: 'loading', text, mask, page }
    indicators.add(mine)
    return () => void indicators.delete(mine)
  }
/** `loadingOf` for the page of the calling component. */
export const useLoading = () => loadingOf(inject(entryKey))
