import { onBeforeUnmount, ref, type Ref } from 'vue'
import { dayOf } from '@/domain/dates'
import { onSeenAgain } from './onSeenAgain'

/** Calls `run` at midnight, or when the app becomes visible again on another day: timers stop while a phone sleeps. */
export function onNewDay(run: () => void): void {
  let seen = dayOf()
  let timer: ReturnType<typeof setTimeout> | undefined
  function look() {
    clearTimeout(timer)
    const now = new Date()
    timer = setTimeout(look, new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1).getTime() - now.getTime())
    if (document.hidden || seen === dayOf()) return
    seen = dayOf()
    run()
  }
  look()
  onSeenAgain(look)
  onBeforeUnmount(() => clearTimeout(timer))
}

/** Today's date, which changes at midnight. */
export function useToday(): Readonly<Ref<string>> {
  const today = ref(dayOf())
  onNewDay(() => (today.value = dayOf()))
  return today
}
