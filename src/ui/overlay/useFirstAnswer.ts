import { watch } from 'vue'

/**
 * Lets through one answer each time something opens: the second of two quick taps finds it still there, on its way out.
 */
export function useFirstAnswer(show: () => boolean): (tell: () => void) => void {
  let isOpen = show()
  watch(show, now => (isOpen = now), { flush: 'sync' })
  return tell => {
    if (!isOpen) return
    isOpen = false
    tell()
  }
}
