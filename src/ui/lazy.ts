import { defineComponent, h, shallowRef, type Component } from 'vue'
import { t } from '@/language'
import { toast } from './notice'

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
        try {
          loaded.value = (await load()).default
        } catch {
          wanted = false
          toast(t('own.request.failed'))
          ;(attrs.onClose as (() => void) | undefined)?.()
        }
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
