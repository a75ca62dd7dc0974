import { onBeforeUnmount, ref } from 'vue'
import { phrase, type TextKey } from '@/language'
import { speak } from '@/ui/speak'

/** Multi-selection: while `batch` is true, a tap selects a row. Screen readers announce `begins` at the start. */
export function useBatch(marks: { clear: () => void }, begins: TextKey = 'tips.plaeseSelect') {
  const batch = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  /** Delayed, so that a double tap doesn't hit the button that replaces the tapped one. */
  function toggleBatch(on: boolean) {
    clearTimeout(timer)
    timer = setTimeout(() => {
      batch.value = on
      marks.clear()
      if (on) void speak(phrase(begins))
    }, 150)
  }
  onBeforeUnmount(() => clearTimeout(timer))
  return { batch, toggleBatch }
}
