import { getCurrentScope, onScopeDispose } from 'vue'

const checks = new Set<() => boolean>()
/** Tracks user input until the calling component unmounts. `isUnsaved` returns whether closing the window would lose any. */
export function trackUnsaved(isUnsaved: () => boolean): void {
  if (!getCurrentScope()) return
  checks.add(isUnsaved)
  onScopeDispose(() => checks.delete(isUnsaved))
}
export const hasUnsaved = (): boolean => [...checks].some(isUnsaved => isUnsaved())
