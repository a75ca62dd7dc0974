import { computed, ref } from 'vue'
import type { LoadState } from '@/ui/loadState'
import type { Filter, FilterRow } from '@/ui/filter/filterRows'
import { useFilter } from '@/ui/filter/useFilter'
import { useSearch } from '@/ui/search/useSearch'
import { usePages, type PagesOptions } from './usePages'

export interface PagedListOptions<T, Asked> extends PagesOptions<T, Asked> {
  /** Returns what `load` receives as `asked`: by default the search text. */
  ask?: (text: string, tab: number, chosen: Filter) => Asked
  /** The rows of the filter drawer, if there is one. */
  filter?: () => readonly FilterRow[]
  /** Whether a row matches the search text. Without it, the server searches. */
  matches?: (row: T, text: string, chosen: Filter) => boolean
  /** Whether a row belongs to a tab. Without it, the server filters by tab. */
  inTab?: (row: T, tab: number) => boolean
  /** The tab on which the page opens. */
  firstTab?: number | undefined
}

/**
 * A list that the server returns page by page. Bind `scroll` to `ScrollList`, `search` to `SearchBox`, `tab` to `TabBar` and
 * `filter` to `FilterButton`. If a load fails, the list offers a retry. Each reload uses the text in the search box, even if the
 * user hasn't searched for it yet.
 */
export function usePagedList<T, Asked = string>({
  ask = text => text as Asked,
  filter: filterRows = () => [],
  matches,
  inTab,
  firstTab = 0,
  ...reading
}: PagedListOptions<T, Asked>) {
  const { text, lastSearch, search } = useSearch(() => find(Boolean(matches)))
  const tab = ref(firstTab)
  const filter = useFilter(computed(filterRows), () => void reload())
  const wanted = () => ask(text.value, tab.value, filter.filter.value)
  const pages = usePages<T, Asked>({
    ...reading,
    currentAsked() {
      lastSearch.value = text.value
      return wanted()
    },
  })
  const { loaded, isRead, failed, finished, reload } = pages
  const rows = computed(() =>
    loaded.value.filter(
      row =>
        (!inTab || inTab(row, tab.value)) &&
        (!matches || !lastSearch.value || matches(row, lastSearch.value, filter.filter.value)),
    ),
  )

  /** Applies a new search text or tab. `isLocal`: the app can filter the loaded rows itself. */
  function find(isLocal: boolean) {
    if (!isLocal || failed.value || !pages.isAsked(wanted())) return void reload()
    lastSearch.value = text.value
    pages.toTop()
  }

  /** No loaded row matches yet, so the list loads further pages. */
  const isSeeking = computed(() => loaded.value.length > 0 && !rows.value.length && !finished.value)
  const scroll = computed(() => ({
    ...pages.scroll.value,
    status: (isRead.value && !isSeeking.value ? 'ready' : failed.value ? 'failed' : 'loading') as LoadState,
    narrowed: Boolean(lastSearch.value) || filter.isActive.value,
    onClear() {
      text.value = ''
      filter.clear()
      find(Boolean(matches))
    },
  }))
  return {
    /** The rows to show. */
    rows,
    /** Every loaded row. */
    all: loaded,
    /** The total, if the server sends it. */
    count: pages.count,
    isRead,
    isStale: pages.isStale,
    lastSearch,
    /** The filter's choice. Setting it reloads the list. */
    chosen: computed({ get: () => filter.filter.value, set: chosen => filter.choose(chosen) }),
    scroll,
    search,
    filter: filter.button,
    tab: computed({
      get: () => tab.value,
      set(chosen: number) {
        tab.value = chosen
        find(Boolean(inTab))
      },
    }),
    reload,
    change: pages.change,
  }
}
