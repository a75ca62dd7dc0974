import { computed, ref } from 'vue'
import type { Face } from '@/ui/face'
import type { Filter, FilterRow } from '@/ui/filter/filterRows'
import { useFilter } from '@/ui/filter/useFilter'
import { useSearch } from '@/ui/search/useSearch'
import { usePages, type PagesOptions } from './usePages'

export interface PagedListOptions<T, Asked> extends PagesOptions<T, Asked> {
  /** What the server is asked for, given the searched text, the tab and the choice in the filter. */
  ask?: (text: string, tab: number, chosen: Filter) => Asked
  /** The rows of the filter drawer; a list without them has none. */
  filter?: () => readonly FilterRow[]
  /** Whether a row holds the searched text, where `ask` leaves it out: the loaded rows are narrowed to it. */
  matches?: (row: T, text: string, chosen: Filter) => boolean
  /** Whether a row belongs to a tab, where `ask` leaves it out. */
  inTab?: (row: T, tab: number) => boolean
  /** The tab on which the page opens, where it isn't the first one. */
  firstTab?: number | undefined
}

/**
 * A list that the server gives page by page. Bind `scroll` to `ScrollList`, `search` to `SearchBox`, `tab` to `TabBar` and
 * `filter` to `FilterButton`. State 0 says that there is nothing; after any other refusal, and when no reply comes, the rows
 * stay and the list offers another try. Each reload asks for what the search box says.
 */
export function usePagedList<T, Asked = string>({
  ask = text => text as Asked,
  filter: filterRows = () => [],
  matches,
  inTab,
  firstTab = 0,
  ...reading
}: PagedListOptions<T, Asked>) {
  const { text, sought, search } = useSearch(() => find(Boolean(matches)))
  const tab = ref(firstTab)
  const filter = useFilter(computed(filterRows), () => void reload())
  const wanted = () => ask(text.value, tab.value, filter.filter.value)
  const pages = usePages<T, Asked>({
    ...reading,
    question() {
      sought.value = text.value
      return wanted()
    },
  })
  const { loaded, isRead, failed, finished, reload } = pages
  const rows = computed(() =>
    loaded.value.filter(
      row =>
        (!inTab || inTab(row, tab.value)) &&
        (!matches || !sought.value || matches(row, sought.value, filter.filter.value)),
    ),
  )

  /** Asks for what is chosen by now, unless the loaded rows only have to be narrowed to it. */
  function find(isByRows: boolean) {
    if (!isByRows || failed.value || !pages.isAsked(wanted())) return void reload()
    sought.value = text.value
    pages.toTop()
  }

  /** Of the loaded rows none belongs to what is shown, but there are more to come. */
  const isSeeking = computed(() => loaded.value.length > 0 && !rows.value.length && !finished.value)
  const scroll = computed(() => ({
    ...pages.scroll.value,
    face: (isRead.value && !isSeeking.value ? 'ready' : failed.value ? 'failed' : 'reading') as Face,
    narrowed: Boolean(sought.value) || filter.isActive.value,
    onClear() {
      text.value = ''
      filter.clear()
      find(Boolean(matches))
    },
  }))
  return {
    /** The rows to show. */
    rows,
    /** Every row that was loaded. */
    all: loaded,
    /** How many there are in all, where the server tells it. */
    count: pages.count,
    isRead,
    isPartlyOld: pages.isPartlyOld,
    /** The text that was searched for. */
    sought,
    /** What is chosen in the filter; another choice asks anew. */
    chosen: computed({ get: () => filter.filter.value, set: chosen => filter.choose(chosen) }),
    scroll,
    search,
    filter: filter.button,
    /** The current tab. */
    tab: computed({
      get: () => tab.value,
      set(chosen: number) {
        tab.value = chosen
        find(Boolean(inTab))
      },
    }),
    reload,
    pull: pages.pull,
    change: pages.change,
  }
}
