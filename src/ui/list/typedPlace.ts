import { nextTick, watch } from 'vue'

/** What comes or goes above the field that the user is typing in leaves that where he sees it. `above` changes with it. */
export function keepTypedPlace(above: () => unknown): void {
  watch(above, () => {
    const field = document.activeElement
    const list = field?.closest('.scroll-list')
    if (!list || !field?.matches('input, textarea')) return
    const { top } = field.getBoundingClientRect()
    void nextTick(() => (list.scrollTop += field.getBoundingClientRect().top - top))
  })
}
