import { computed, ref } from 'vue'
import type { Answer } from '@/api/operation'
import { usePagedList } from './usePagedList'

interface WholeListOptions<T> {
  load: () => Promise<Answer<readonly T[]>>
  /** Whether a row holds the text that was searched for. */
  matches?: (row: T, text: string) => boolean
  /** Whether a row belongs to a tab. */
  inTab?: (row: T, tab: number) => boolean
}

/**
 * A list that comes whole: tabs and search choose among the loaded rows. Bind `scroll` to `ScrollList`, `search` to
 * `SearchBox` and `tab` to `TabBar`.
 */
export function useWholeList<T>({ load, matches = () => true, inTab = () => true }: WholeListOptions<T>) {
  const text = ref('')
  const sought = ref('')
  const top = ref(0)
  const tab = ref(0)
  const list = usePagedList<T, undefined>({
    ask: () => undefined,
    load,
    endsOn: Infinity, // every first page is the last
  })
  const rows = computed(() =>
    list.rows.value.filter(row => inTab(row, tab.value) && (!sought.value || matches(row, sought.value))),
  )
  function find() {
    sought.value = text.value
    top.value++
  }

  return {
    ...list,
    /** The rows that show. */
    rows,
    /** Every row of the last load. */
    all: list.rows,
    tab,
    sought,
    scroll: computed(() => ({
      ...list.scroll.value,
      top: top.value,
      narrowed: Boolean(sought.value),
      onClear() {
        text.value = ''
        find()
      },
    })),
    search: computed(() => ({
      modelValue: text.value,
      'onUpdate:modelValue': (typed: string) => void (text.value = typed),
      onSearch: find,
    })),
    reload() {
      sought.value = text.value
      return list.reload()
    },
  }
}
