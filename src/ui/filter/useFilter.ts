import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { isInForce, type Filter, type FilterRow, type OptionRow } from './filterRows'

/**
 * The filter of a list page: what is in force, and its drawer. Bind `drawer` to `FilterDrawer`, `isActive` to the button that
 * calls `open`.
 */
export function useFilter(rows: Ref<readonly FilterRow[]>, changed: () => void) {
  const filter = shallowRef<Filter>({})
  const isActive = computed(() => isInForce(filter.value))
  /** Ten thousand machines make a long row: there is none before somebody wants to see it. */
  const isWanted = ref(false)
  // What has been deleted meanwhile can't be chosen any more. A row without options has not been read.
  const inForce = computed(() => (isActive.value ? rows.value : []))
  watch(inForce, now => {
    const gone = now.flatMap(row => {
      const value = 'options' in row && row.options.length ? filter.value[row.key] : undefined
      return value === undefined || (row as OptionRow).options.some(option => option.value === value)
        ? []
        : [(row as OptionRow).key]
    })
    if (gone.length)
      filter.value = Object.fromEntries(Object.entries(filter.value).filter(([key]) => !gone.includes(key)))
  })
  const show = ref(false)
  const close = () => void (show.value = false)
  const open = () => void (isWanted.value = show.value = true)

  return {
    filter,
    isActive,
    open,
    /** Takes every choice back, without a word to the page. */
    clear: () => void (filter.value = {}),
    drawer: computed(() => ({
      show: show.value,
      rows: isWanted.value ? rows.value : [],
      filter: filter.value,
      onClose: close,
      onConfirm(next: Filter) {
        close()
        filter.value = next
        changed()
      },
    })),
  }
}
