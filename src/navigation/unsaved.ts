import { getCurrentScope, onScopeDispose } from 'vue'

const kept = new Set<() => boolean>()
/** Tracks user input while its component is mounted. `isUnsaved` returns whether closing the window would lose any. */
export function trackUnsaved(isUnsaved: () => boolean): void {
  if (!getCurrentScope()) return
  kept.add(isUnsaved)
  onScopeDispose(() => kept.delete(isUnsaved))
}
export const hasUnsaved = (): boolean => [...kept].some(isUnsaved => isUnsaved())
