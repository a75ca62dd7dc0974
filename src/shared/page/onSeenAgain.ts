import { onBeforeUnmount } from 'vue'

/** Calls `run` when the app becomes visible again. */
export function onSeenAgain(run: () => void): void {
  const look = () => document.hidden || run()
  document.addEventListener('visibilitychange', look)
  onBeforeUnmount(() => document.removeEventListener('visibilitychange', look))
}
