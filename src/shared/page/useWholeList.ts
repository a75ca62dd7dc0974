import { computed, ref } from 'vue'
import type { Answer } from '@/api/operation'
import { usePagedList } from './usePagedList'

interface WholeListOptions<T> {
  load: () => Promise<Answer<T[]>>
  /** Whether a row holds the text that was searched for. */
  matches?: (row: T, text: string) => boolean
  /** Whether a row belongs to a tab. */
  inTab?: (row: T, tab: number) => boolean
}

/**
 * A list that comes whole: tabs and search choose among the loaded rows. A search starts when it is confirmed; clearing its
 * text loads the list anew. Bind `scroll` to `ScrollList`.
 */
export function useWholeList<T>({ load, matches = () => true, inTab = () => true }: WholeListOptions<T>) {
  const sought = ref('')
  const tab = ref(0)
  const list = usePagedList<T>({
    load: async () => {
      const answer = await load()
      if (!answer.lost) sought.value = ''
      return answer
    },
    endsOn: Infinity, // every first page is the last
  })
  const all = list.rows
  const scroll_top = ref(0)
  const toTop = () => void scroll_top.value-- // a list moves only when its position changes, and stops at the top
  const rows = computed(() =>
    all.value.filter(row => inTab(row, tab.value) && (!sought.value || matches(row, sought.value))),
  )

  return {
    ...list,
    scroll: computed(() => ({ ...list.scroll.value, scroll_top: scroll_top.value })),
    /** The rows that show. */
    rows,
    /** Every row of the last load. */
    all,
    tab,
    search(text: string) {
      sought.value = text
      toTop()
    },
    /** Hears every change of the search box. */
    typed(text: string) {
      if (text) return
      toTop()
      void list.reload()
    },
  }
}
