import { nextTick, watch } from 'vue'

/** Keeps the field that the user is typing in in place, when something above it appears or goes. `above` changes with that. */
export function keepTypedPlace(above: () => unknown): void {
  watch(above, () => {
    const field = document.activeElement
    const list = field?.closest('.scroll-list')
    if (!list || !field?.matches('input, textarea')) return
    const { top } = field.getBoundingClientRect()
    void nextTick(() => (list.scrollTop += field.getBoundingClientRect().top - top))
  })
}
