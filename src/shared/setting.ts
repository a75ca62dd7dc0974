import { computed, shallowRef, type WritableComputedRef } from 'vue'
import { stored } from '@/platform/storage'

/** What the user has chosen for this phone. All that shows it follows at once, in other windows of the app, too. */
export function setting<T>(key: string): WritableComputedRef<T | undefined, T> {
  const entry = stored<T>(key)
  const value = shallowRef(entry.read())
  addEventListener('storage', () => (value.value = entry.read()))
  return computed({
    get: () => value.value,
    set(chosen) {
      entry.write(chosen)
      value.value = chosen
    },
  })
}
