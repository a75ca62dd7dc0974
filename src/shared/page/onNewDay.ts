import { onBeforeUnmount } from 'vue'
import { formatDate } from '@/domain/dates'

/** Runs when the app is seen again and it is another day: a phone that wakes in the morning has yesterday's figures. */
export function onNewDay(run: () => void): void {
  const today = () => formatDate(new Date(), 'yyyy-MM-dd')
  let seen = today()
  function look() {
    if (document.hidden || seen === today()) return
    seen = today()
    run()
  }
  document.addEventListener('visibilitychange', look)
  onBeforeUnmount(() => document.removeEventListener('visibilitychange', look))
}
