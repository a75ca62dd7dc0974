import { computed, ref } from 'vue'

/** The search of a list. Bind `search` to `SearchBox`. `find` searches for `text` and stores it in `sought`. */
export function useSearch(find: () => void) {
  const text = ref('')
  const sought = ref('')
  return {
    /** The text in the box. */
    text,
    /** The text of the last search. */
    sought,
    search: computed(() => ({
      modelValue: text.value,
      'onUpdate:modelValue': (typed: string) => void (text.value = typed),
      sought: sought.value,
      onSearch: find,
    })),
  }
}
