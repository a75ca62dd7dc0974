import { nextTick, watch } from 'vue'

/** Keeps the focused field in place when the content above it changes. `above` must change with that content. */
export function keepFocusedFieldInPlace(above: () => unknown): void {
  watch(above, () => {
    const field = document.activeElement
    const list = field?.closest('.scroll-list')
    if (!list || !field?.matches('input, textarea')) return
    const { top } = field.getBoundingClientRect()
    void nextTick(() => (list.scrollTop += field.getBoundingClientRect().top - top))
  })
}
