const listeners = new Set<() => void>()

/** Calls `run` whenever the user cancels a popup. Returns a function that stops these calls. */
export function onPopupCancel(run: () => void): () => void {
  listeners.add(run)
  return () => void listeners.delete(run)
}
export const popupCancelled = (): void => listeners.forEach(run => run())
