import { getCurrentScope, onScopeDispose } from 'vue'

const kept = new Set<() => boolean>()
/** For what the user types into: `isUnsaved` tells, for as long as it is open, whether something would be lost with the window. */
export function trackUnsaved(isUnsaved: () => boolean): void {
  if (!getCurrentScope()) return
  kept.add(isUnsaved)
  onScopeDispose(() => kept.delete(isUnsaved))
}
/** Whether something was typed that isn't saved. */
export const hasUnsaved = (): boolean => [...kept].some(isUnsaved => isUnsaved())
