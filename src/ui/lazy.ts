import { defineAsyncComponent, defineComponent, h, type Component } from 'vue'

/**
 * A sheet or popup whose file is fetched when its `show` first turns true, so it does not weigh on the page's start. A page
 * that calls or reads it by reference imports it directly: a reference does not reach through here.
 */
export function lazy<T extends Component>(load: () => Promise<{ default: T }>): T {
  const Inner = defineAsyncComponent(load)
  return defineComponent({
    inheritAttrs: false,
    setup(_, { attrs, slots }) {
      let wanted = false
      return () => {
        wanted ||= Boolean(attrs.show)
        return wanted ? h(Inner, attrs, slots) : undefined
      }
    },
  }) as unknown as T
}
