import { shallowRef } from 'vue'

/** What the one notice of the app shows: a toast or the loading indicator, never both. */
export type Notice =
  { kind: 'toast'; text: string; icon?: 'success' | 'error' } | { kind: 'loading'; text: string; mask: boolean }

export const notice = shallowRef<Notice>()

let timer: ReturnType<typeof setTimeout> | undefined

function show(next: Notice | undefined) {
  clearTimeout(timer)
  notice.value = next
}

/** Says something in passing; it takes the place of whatever the notice showed. */
export function toast(
  text: string,
  { icon, duration = 1500 }: { icon?: 'success' | 'error'; duration?: number } = {},
): void {
  show({ kind: 'toast', text, ...(icon && { icon }) })
  timer = setTimeout(() => (notice.value = undefined), duration)
}

/** Takes a toast away before its time, where it would cover what the user has to read now. */
export function endToast(): void {
  if (notice.value?.kind === 'toast') show(undefined)
}

/**
 * Shows the loading indicator until the returned end is called; with `mask` nothing can be touched meanwhile. The end
 * closes only this indicator, so it is safe to call late or twice.
 */
export function loading(text?: string, { mask = false } = {}): () => void {
  const mine: Notice = { kind: 'loading', text: text ?? (mask ? 'Loading...' : 'loading...'), mask }
  show(mine)
  return () => {
    if (notice.value === mine) show(undefined)
  }
}
