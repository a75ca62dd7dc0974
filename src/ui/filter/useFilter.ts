import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { isFilterActive, type Filter, type FilterRow, type OptionRow } from './filterRows'

const optionRows = (rows: readonly FilterRow[]) => rows.filter((row): row is OptionRow => 'key' in row)

/** The filter of a page. Bind `button` to `FilterButton`. `changed` runs after each change. */
export function useFilter(rows: Ref<readonly FilterRow[]>, changed: () => void) {
  const filter = shallowRef<Filter>({})
  const isActive = computed(() => isFilterActive(filter.value))
  /** Whether the drawer was ever opened. Until then it gets no rows: they may list ten thousand machines. */
  const isWanted = ref(false)
  // Deselects options that no longer exist.
  const activeRows = computed(() => (isActive.value ? optionRows(rows.value) : []))
  watch(activeRows, now => {
    const gone = now.flatMap(({ key, options }) => {
      const value = filter.value[key]
      return value === undefined || !options || options.some(option => option.value === value) ? [] : [key]
    })
    if (gone.length) choose(Object.fromEntries(Object.entries(filter.value).filter(([key]) => !gone.includes(key))))
  })
  const show = ref(false)
  const close = () => void (show.value = false)
  function open() {
    isWanted.value = show.value = true
    const unread = optionRows(rows.value).flatMap(({ options, read }) => (!options && read) || [])
    for (const read of new Set(unread)) read()
  }

  function choose(next: Filter) {
    filter.value = next
    changed()
  }

  return {
    filter,
    isActive,
    choose,
    /** Clears the filter without calling `changed`. */
    clear: () => void (filter.value = {}),
    button: computed(() => ({
      active: isActive.value,
      onOpen: open,
      drawer: {
        show: show.value,
        rows: isWanted.value ? rows.value : [],
        filter: filter.value,
        onClose: close,
        onConfirm(next: Filter) {
          close()
          choose(next)
        },
      },
    })),
  }
}
export type FilterBinding = ReturnType<typeof useFilter>['button']['value']
