import { computed, ref } from 'vue'

/** The search of a list. Bind `search` to `SearchBox`. `find` must search for `text`, and store it in `lastSearch`. */
export function useSearch(find: () => void) {
  const text = ref('')
  const lastSearch = ref('')
  return {
    text,
    lastSearch,
    search: computed(() => ({
      modelValue: text.value,
      'onUpdate:modelValue': (typed: string) => void (text.value = typed),
      lastSearch: lastSearch.value,
      onSearch: find,
    })),
  }
}
