const listeners = new Set<() => void>()

/** Calls `run` whenever the user closes a popup, by "Cancel" or a step back. Returns a function that stops these calls. */
export function onPopupCancel(run: () => void): () => void {
  listeners.add(run)
  return () => void listeners.delete(run)
}
export const popupCancelled = (): void => listeners.forEach(run => run())
