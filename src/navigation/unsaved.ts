import { getCurrentScope, onScopeDispose } from 'vue'

const kept = new Set<() => boolean>()
/** Tracks user input while its component is mounted. `isUnsaved` tells whether closing the window would lose any. */
export function trackUnsaved(isUnsaved: () => boolean): void {
  if (!getCurrentScope()) return
  kept.add(isUnsaved)
  onScopeDispose(() => kept.delete(isUnsaved))
}
/** Whether there is unsaved input. */
export const hasUnsaved = (): boolean => [...kept].some(isUnsaved => isUnsaved())
