import { watch } from 'vue'

/** Accepts one answer per opening: the second tap of a double tap still hits an overlay that fades out. */
export function useFirstAnswer(show: () => boolean): (tell: () => void) => void {
  let isOpen = show()
  watch(show, now => (isOpen = now), { flush: 'sync' })
  return tell => {
    if (!isOpen) return
    isOpen = false
    tell()
  }
}
