import { onBeforeUnmount } from 'vue'

/** Runs when the user is back in the app, from another one or from his pocket. */
export function onSeenAgain(run: () => void): void {
  const look = () => document.hidden || run()
  document.addEventListener('visibilitychange', look)
  onBeforeUnmount(() => document.removeEventListener('visibilitychange', look))
}
