import { defineComponent, h, shallowRef, type Component } from 'vue'
import { t } from '@/language'
import { unlessEmpty } from '@/platform/unlessEmpty'
import { toast } from './notice'

/** What a tap needs, from a file of its own; undefined when that can't be had, which the user hears. */
export async function fetched<T>(load: () => Promise<{ default: T }>): Promise<T | undefined> {
  try {
    return unlessEmpty((await load()).default)
  } catch {
    toast(t('own.request.notLoaded'))
    return undefined
  }
}

/**
 * A sheet or popup whose file is fetched when its `show` first turns true, so it does not weigh on the page's start. When the
 * file can't be had the user hears it, and the page that it has closed. A page that reads it by reference imports it
 * directly: a reference does not reach through here.
 */
export function lazy<T extends Component>(load: () => Promise<{ default: T }>): T {
  const loaded = shallowRef<T>()
  return defineComponent({
    inheritAttrs: false,
    setup(_, { attrs, slots }) {
      let wanted = false
      async function fetch() {
        loaded.value = await fetched(load)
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
