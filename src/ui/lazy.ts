import { defineComponent, h, shallowRef, type Component } from 'vue'
import { t } from '@/language'
import { requireExport } from '@/platform/requireExport'
import { toast } from './notice'

/** Loads a module that a tap needs. If that fails, tells the user and returns undefined. */
export async function loadOrToast<T>(load: () => Promise<{ default: T }>): Promise<T | undefined> {
  try {
    return requireExport((await load()).default)
  } catch {
    toast(t('own.request.notLoaded'))
    return undefined
  }
}

/**
 * A sheet or popup whose file is loaded when `show` first turns true. If that fails, tells the user and emits `close`. A template
 * ref doesn't reach the component.
 */
export function lazy<T extends Component>(load: () => Promise<{ default: T }>): T {
  const loaded = shallowRef<T>()
  return defineComponent({
    inheritAttrs: false,
    setup(_, { attrs, slots }) {
      let wanted = false
      async function fetch() {
        loaded.value = await loadOrToast(load)
        if (loaded.value) return
        wanted = false
        ;(attrs.onClose as (() => void) | undefined)?.()
      }
      return () => {
        if (attrs.show && !wanted) {
          wanted = true
          if (!loaded.value) void fetch()
        }
        return wanted && loaded.value ? h(loaded.value, attrs, slots) : undefined
      }
    },
  }) as unknown as T
}
