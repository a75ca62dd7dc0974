import { onBeforeUnmount, ref } from 'vue'

/** The mode in which a tap marks a row to be changed with others; it starts and ends without marks. */
export function useBatch(marks: { clear: () => void }) {
  const batch = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  /** After a moment: the second of two quick taps must not hit the button that comes in this one's place. */
  function turnBatch(on: boolean) {
    clearTimeout(timer)
    timer = setTimeout(() => {
      batch.value = on
      marks.clear()
    }, 150)
  }
  onBeforeUnmount(() => clearTimeout(timer))
  return { batch, turnBatch }
}
