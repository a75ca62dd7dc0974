import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { question as endable } from '@/api/request'
import { t } from '@/language'
import type { Face } from '@/ui/face'
import type { Filter, FilterRow } from '@/ui/filter/filterRows'
import { useFilter } from '@/ui/filter/useFilter'
import { toast } from '@/ui/notice'
import { keyOf, repetition, type IdOf } from './rowIds'

export interface PagedListOptions<T, Asked> {
  /** Asks for page n, counted from 1; `count` is the number of all rows, where the server tells it. */
  load: (page: number, asked: Asked) => Promise<Answer<readonly T[] | { rows: readonly T[]; count: number }>>
  /** What a last page looks like: no rows, fewer than so many rows, or as many rows loaded as `count` says. */
  endsOn: 'empty' | 'count' | number
  /** The server's id of a row: one that comes twice, since others moved down meanwhile, stands once. Some have none. */
  idOf?: IdOf<T>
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

/** After so many pages without a new row the server gives the same again and again. */
const mostBarren = 5

/** The rows without those that came before. */
function onceEach<T>(rows: readonly T[], idOf: IdOf<T>): readonly T[] {
  const known = new Set<unknown>()
  return rows.filter(row => {
    const key = keyOf(row, idOf)
    return !known.has(key) && known.add(key)
  })
}

/**
 * A list that the server gives page by page. Bind `scroll` to `ScrollList`, `search` to `SearchBox`, `tab` to `TabBar` and
 * `filter` to `FilterButton`. State 0 says that there is nothing; after any other refusal, and when no reply comes, the rows
 * stay and the list offers another try. Each reload asks for what the search box says.
 */
export function usePagedList<T, Asked = string>({
  load,
  endsOn,
  idOf,
  ask = text => text as Asked,
  filter: filterRows = () => [],
  matches,
  inTab,
  firstTab = 0,
}: PagedListOptions<T, Asked>) {
  const loaded = shallowRef<readonly T[]>([])
  const count = ref(0)
  /** The first page of the current question has come. */
  const isRead = ref(false)
  const loading = ref(false)
  const failed = ref(false)
  const finished = ref(false)
  const refresh = ref(false)
  const text = ref('')
  const tab = ref(firstTab)
  const sought = ref('')
  const top = ref(0)
  const filter = useFilter(computed(filterRows), () => void reload())
  const rows = computed(() =>
    loaded.value.filter(
      row =>
        (!inTab || inTab(row, tab.value)) &&
        (!matches || !sought.value || matches(row, sought.value, filter.filter.value)),
    ),
  )
  let asked: Asked
  /** The rows of the present reading. Those of the last one stay below until their pages have come: nobody loses his place. */
  let fresh: readonly T[] = []
  let isRepeated = repetition(idOf)
  let next = 1
  let barren = 0
  /** What shows no longer holds. */
  let isOld = false
  let end = () => {}
  let timer: ReturnType<typeof setTimeout> | undefined

  const question = () => ask(text.value, tab.value, filter.filter.value)
  const isAsked = () => JSON.stringify(question()) === JSON.stringify(asked)

  /** What is on its way is no longer wanted. */
  function stop() {
    clearTimeout(timer)
    end()
    end = () => {}
  }

  async function get(page: number): Promise<void> {
    loading.value = true
    failed.value = false
    const { answer: reply, end: give } = endable(() => load(page, asked))
    const mine = (end = give)
    const answer = await reply
    if (mine !== end) return // a later question has taken over
    const wasPulled = refresh.value
    loading.value = refresh.value = false
    if (!answer.ok && answer.state !== 0) {
      failed.value = true
      if (isOld) forget()
      if (wasPulled && isRead.value) toast(t('tips.loadFail'))
      return
    }
    const { rows: given, count: all } = !answer.ok
      ? { rows: [], count: 0 }
      : 'rows' in answer.value
        ? answer.value
        : { rows: answer.value, count: 0 }
    if (page === 1) isRepeated = repetition(idOf)
    const came = isRepeated(given) ? [] : given
    const before = page === 1 ? [] : fresh
    const joined = (rows: readonly T[]) => (idOf ? onceEach(rows, idOf) : rows)
    fresh = joined([...before, ...came])
    barren = fresh.length > before.length ? 0 : barren + 1
    if (page === 1) count.value = all
    isRead.value = true
    finished.value =
      !came.length ||
      barren > mostBarren ||
      (endsOn === 'count' ? fresh.length >= all : endsOn !== 'empty' && came.length < endsOn)
    next = page + 1
    const older = finished.value || wasPulled ? [] : loaded.value.slice(fresh.length)
    loaded.value = older.length ? joined([...fresh, ...older]) : fresh
    if (older.length) return get(next)
    isOld = false
  }

  function forget() {
    if (!isRead.value) return // nothing has shown yet
    isRead.value = false
    loaded.value = []
    count.value = 0
    top.value++
  }

  /**
   * Reads anew as many pages as were loaded. The rows stay meanwhile, unless they answer another question. `changed`: what they
   * say was changed since, so they go when nothing newer comes.
   */
  function reload({ changed = false } = {}): Promise<void> {
    stop()
    sought.value = text.value
    isOld ||= changed
    if (!isAsked()) forget()
    asked = question()
    finished.value = false
    next = 1
    return get(next)
  }
  /** Asks for what is chosen by now, unless the loaded rows only have to be narrowed to it. */
  function find(isByRows: boolean) {
    if (!isByRows || !isRead.value || failed.value || !isAsked()) return void reload()
    sought.value = text.value
    top.value++
  }
  /** Pulled down: reloads after a moment, so the indicator can be seen. */
  function pull() {
    stop()
    refresh.value = true
    loading.value = false
    timer = setTimeout(() => void reload(), 300)
  }
  function more() {
    if (loading.value || failed.value || finished.value || refresh.value || !isRead.value) return
    void get(next)
  }
  onBeforeUnmount(stop)

  /** Of the loaded rows none belongs to what is shown, but there are more to come. */
  const isSeeking = computed(() => loaded.value.length > 0 && !rows.value.length && !finished.value)
  const scroll = computed(() => ({
    face: (isRead.value && !isSeeking.value ? 'ready' : failed.value ? 'failed' : 'reading') as Face,
    loading: loading.value && next > 1,
    stopped: failed.value,
    finished: finished.value,
    refresh: refresh.value,
    top: top.value,
    narrowed: Boolean(sought.value) || filter.isActive.value,
    onRefresh: pull,
    onMore: more,
    onRetry: () => void (isRead.value && next > 1 ? get(next) : reload()),
    onClear() {
      text.value = ''
      filter.clear()
      find(Boolean(matches))
    },
  }))
  const search = computed(() => ({
    modelValue: text.value,
    'onUpdate:modelValue': (typed: string) => void (text.value = typed),
    onSearch: () => find(Boolean(matches)),
  }))
  return {
    /** The rows to show. */
    rows,
    /** Every row that was loaded. */
    all: loaded,
    /** How many there are in all, where the server tells it. */
    count,
    isRead,
    finished,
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
    pull,
  }
}
