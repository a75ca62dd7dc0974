import { computed, shallowRef, type WritableComputedRef } from 'vue'
import { stored } from '@/platform/storage'

/** A setting, stored on the phone. Reactive, also to changes in other windows of the app. */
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
