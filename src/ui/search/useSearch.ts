import { computed, ref } from 'vue'

/** What a list is searched for. Bind `search` to `SearchBox`; `find` searches for `text` and says so in `sought`. */
export function useSearch(find: () => void) {
  const text = ref('')
  const sought = ref('')
  return {
    /** What the box says. */
    text,
    /** What was searched for. */
    sought,
    search: computed(() => ({
      modelValue: text.value,
      'onUpdate:modelValue': (typed: string) => void (text.value = typed),
      sought: sought.value,
      onSearch: find,
    })),
  }
}
