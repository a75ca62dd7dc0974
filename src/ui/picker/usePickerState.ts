import { ref, watch, type Ref } from 'vue'

/** What every picker keeps: whether it is open, and a selection that follows the page's value whenever that changes. */
export function usePickerState<T>(show: () => boolean, value: () => T): { open: Ref<boolean>; selected: Ref<T> } {
  const open = ref(show())
  const selected = ref(value()) as Ref<T>
  watch(show, now => (open.value = now))
  watch(value, now => (selected.value = now))
  return { open, selected }
}
