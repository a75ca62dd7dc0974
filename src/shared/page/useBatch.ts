import { onBeforeUnmount, ref } from 'vue'
import { phrase, type TextKey } from '@/language'
import { speak } from '@/ui/speak'

/** The mode in which a tap marks a row to be changed with others; it starts and ends without marks. Who can't see hears `begins`. */
export function useBatch(marks: { clear: () => void }, begins: TextKey = 'tips.plaeseSelect') {
  const batch = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  /** After a moment: the second of two quick taps must not hit the button that comes in this one's place. */
  function turnBatch(on: boolean) {
    clearTimeout(timer)
    timer = setTimeout(() => {
      batch.value = on
      marks.clear()
      if (on) void speak(phrase(begins))
    }, 150)
  }
  onBeforeUnmount(() => clearTimeout(timer))
  return { batch, turnBatch }
}
