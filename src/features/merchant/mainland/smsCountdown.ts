import { readonly, ref } from 'vue'

const wait = 60
const left = ref(0)
let timer: ReturnType<typeof setInterval> | undefined

/** Seconds until an SMS code should have arrived; 0: none is awaited. */
export const secondsLeft = readonly(left)

export function awaitCode(): void {
  const end = Date.now() + wait * 1000
  clearInterval(timer)
  left.value = wait
  timer = setInterval(() => {
    left.value = Math.max(0, Math.ceil((end - Date.now()) / 1000))
    if (!left.value) clearInterval(timer)
  }, 1000)
}
