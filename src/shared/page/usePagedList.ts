import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { question as endable } from '@/api/request'
import { t } from '@/language'
import type { Face } from '@/ui/face'
import type { Filter, FilterRow } from '@/ui/filter/filterRows'
import { useFilter } from '@/ui/filter/useFilter'
import { toast } from '@/ui/notice'
import { atOnce } from './readAll'
import { contentOf, keyOf, type IdOf } from './rowIds'
import { afterPull } from './useRefresh'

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
  /** Further pages come by themselves: the page sorts the rows, and each may hold what stands first. */
  readsOn?: boolean
}

/** After so many pages without a new row the server gives the same again and again. */
const mostBarren = 5

/** As it came. When the list is read anew, each page is old until it has come again. */
interface Page<T> {
  rows: readonly T[]
  content: string | undefined
  isOld: boolean
}

/** The rows of all pages. One that stands on two, since others have moved it meanwhile, shows once: as it came last. */
function onceEach<T>(pages: readonly Page<T>[], idOf: IdOf<T> | undefined): readonly T[] {
  const all = pages.flatMap(({ rows }) => rows)
  if (!idOf) return all
  const shown = new Map<unknown, T>()
  for (const isOld of [false, true])
    for (const page of pages)
      if (page.isOld === isOld)
        for (const row of page.rows) {
          const key = keyOf(row, idOf)
          if (!shown.has(key)) shown.set(key, row)
        }
  return all.filter(row => {
    const key = keyOf(row, idOf)
    return shown.get(key) === row && shown.delete(key)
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
  readsOn = false,
}: PagedListOptions<T, Asked>) {
  const pages = shallowRef<readonly Page<T>[]>([])
  const loaded = computed(() => onceEach(pages.value, idOf))
  const count = ref(0)
  /** The first page of the current question has come. */
  const isRead = ref(false)
  /** A further page is on its way. */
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
  let barren = 0
  /** What shows was changed since. */
  let isChanged = false
  /** The first row that the user sees. */
  let sight: unknown
  /** The pages that are on their way, by those that were asked for together, with what gives them up. */
  const coming = new Map<readonly number[], () => void>()
  let timer: ReturnType<typeof setTimeout> | undefined

  const question = () => ask(text.value, tab.value, filter.filter.value)
  const isAsked = () => JSON.stringify(question()) === JSON.stringify(asked)

  /** What is on its way is no longer wanted. */
  function stop() {
    clearTimeout(timer)
    coming.forEach(end => end())
    coming.clear()
    loading.value = false
  }

  /** Beside the first page nothing stays of what was loaded before. */
  const startsOver = () => !pages.value.length || refresh.value || (readsOn && pages.value[0]!.isOld)

  /**
   * The pages that come without being asked for: first those around what is in sight, so that rows which others have moved to
   * the next page stay there, then what lies below them, then what lies above.
   */
  function due(): number[] {
    const count = pages.value.length
    const first = Math.max(0, pages.value.findIndex(({ rows }) => rows.includes(sight as T)) - 1)
    const below = (page: number) => (page - 1 - first + count) % count
    const old = pages.value.flatMap(({ isOld }, above) => (isOld ? [above + 1] : []))
    const further = readsOn && !finished.value ? Array.from({ length: atOnce }, (_, more) => count + 1 + more) : []
    const next = startsOver() ? [1] : old.length ? old.sort((a, b) => below(a) - below(b)) : further
    const known = [...coming.keys()].flat()
    return next.filter(page => !known.includes(page)).slice(0, atOnce)
  }

  /** Puts a page in its place; false when it could not be read. */
  function place(page: number, answer: Awaited<ReturnType<typeof load>>): boolean {
    if (!answer.ok && answer.state !== 0) return false
    const { rows: given, count: all } = !answer.ok
      ? { rows: [], count: 0 }
      : 'rows' in answer.value
        ? answer.value
        : { rows: answer.value, count: 0 }
    const others = startsOver() ? [] : pages.value
    if (page > 1 && page > others.length + Number(!finished.value)) return true // the list has ended before it
    const above = others.slice(0, page - 1)
    const below = others.slice(page)
    const content = contentOf(given, idOf)
    const isRepeated = (other: Page<T>) => !other.isOld && content !== undefined && other.content === content
    const rows = above.some(isRepeated) ? [] : given
    const upToHere = above.reduce((sum, { rows }) => sum + rows.length, rows.length)
    const isLast = !rows.length || (endsOn === 'count' ? upToHere >= all : endsOn !== 'empty' && rows.length < endsOn)
    const before = page === 1 ? 0 : loaded.value.length
    pages.value = [...above, { rows, content, isOld: false }, ...(isLast || below.some(isRepeated) ? [] : below)]
    if (page > others.length) barren = loaded.value.length > before ? 0 : barren + 1
    if (page === pages.value.length) finished.value = isLast || barren > mostBarren
    if (page === 1) count.value = all
    return (isRead.value = true)
  }

  /** Reads these pages; false when one could not be read. */
  async function get(numbers: readonly number[]): Promise<boolean> {
    const isFurther = isRead.value && numbers.at(-1)! > pages.value.length
    loading.value ||= isFurther
    const { answer, end } = endable(() => Promise.all(numbers.map(page => load(page, asked))))
    coming.set(numbers, end)
    const answers = await answer
    if (!coming.delete(numbers)) return false // a later question has taken over
    if (isFurther) loading.value = false
    const isWhole = answers.map((answer, at) => place(numbers[at]!, answer)).every(Boolean)
    const wasPulled = refresh.value
    refresh.value = false
    if (isWhole) {
      isChanged &&= pages.value.some(({ isOld }) => isOld)
      return true
    }
    failed.value = true
    if (isChanged && !isFurther) {
      stop()
      forget()
    }
    if ((wasPulled || readsOn) && isRead.value) toast(t('tips.loadFail'))
    return false
  }
  /** Ends when what is in sight has come; the others follow. */
  async function readOn(): Promise<void> {
    const next = due()
    if (next.length && (await get(next))) void readOn()
  }

  function forget() {
    if (!isRead.value) return // nothing has shown yet
    isRead.value = finished.value = false
    pages.value = []
    count.value = 0
    top.value++
  }

  /**
   * Reads anew as many pages as were loaded. The rows stay meanwhile, unless they answer another question. `changed`: what they
   * say was changed since, so they go when nothing newer comes.
   */
  function reload({ changed = false } = {}): Promise<void> {
    stop()
    failed.value = false
    sought.value = text.value
    isChanged ||= changed
    if (!isAsked()) forget()
    asked = question()
    for (const page of pages.value) page.isOld = true
    return readOn()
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
    timer = setTimeout(() => void reload(), afterPull)
  }
  function more() {
    if (readsOn || loading.value || failed.value || finished.value || refresh.value || !isRead.value) return
    void get([pages.value.length + 1])
  }
  function retry() {
    if (!isRead.value) return void reload()
    failed.value = false
    if (due().length) void readOn()
    else more()
  }
  onBeforeUnmount(stop)

  /** Of the loaded rows none belongs to what is shown, but there are more to come. */
  const isSeeking = computed(() => loaded.value.length > 0 && !rows.value.length && !finished.value)
  const scroll = computed(() => ({
    face: (isRead.value && !isSeeking.value ? 'ready' : failed.value ? 'failed' : 'reading') as Face,
    loading: loading.value,
    stopped: failed.value,
    finished: finished.value,
    refresh: refresh.value,
    top: top.value,
    narrowed: Boolean(sought.value) || filter.isActive.value,
    onRefresh: pull,
    onMore: more,
    onRetry: retry,
    onSight: (first: unknown) => void (sight = first),
    keyOf: (row: unknown) => keyOf(row as T, idOf),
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
    /** Puts into the rows what is known of them without reading them anew. */
    change: (to: (row: T) => T) => void (pages.value = pages.value.map(page => ({ ...page, rows: page.rows.map(to) }))),
  }
}
