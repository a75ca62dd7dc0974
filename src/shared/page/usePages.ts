import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { abortable } from '@/api/request'
import { t } from '@/language'
import { toast } from '@/ui/notice'
import { joinPages, type Joined } from './joinPages'
import { atOnce } from './readAll'
import { keyOf } from './rowIds'
import { useRefresh } from './useRefresh'
import { useUpToDate } from './useUpToDate'

export interface PagesOptions<T, Asked> extends Joined<T> {
  /** Requests a page, counted from 1. `asked`: the search and filter. `count`: the total, if the server sends it. */
  load: (page: number, asked: Asked) => Promise<Answer<readonly T[] | { rows: readonly T[]; count: number }>>
  /** Loads all pages without scrolling, for a list that the app sorts. */
  loadsAll?: boolean
  /** Whether a pull reloads all pages, since the user has selected rows on them. */
  keepsAll?: () => boolean
}

/**
 * After more than so many successive pages without a new row, the list ends: a server without paging returns the same rows for
 * every page. A few such pages are normal, since rows added meanwhile push known ones to the next page.
 */
const mostBarren = 5

const firstPages = (many: number) => Array.from({ length: many }, (_, at) => at + 1)

/**
 * Loads the pages of a list from a queue. A reload queues all loaded pages, those around the visible rows first; scrolling adds the
 * next. The old rows stay until new ones arrive, unless `currentAsked` returns another search or filter.
 */
export function usePages<T, Asked>({
  load,
  endsOn,
  idOf,
  loadsAll = false,
  keepsAll = () => false,
  currentAsked,
}: PagesOptions<T, Asked> & { currentAsked: () => Asked }) {
  const pages = shallowRef<readonly { rows: readonly T[]; count: number }[]>([])
  /** The joined pages, up to the first one that is missing. */
  const list = computed(() => {
    const { rows, add } = joinPages({ endsOn, idOf }, mostBarren)
    let length = 0
    let finished = false
    for (let page; !finished && (page = pages.value[length]); length++) finished = add(page.rows, page.count)
    return { rows, length, finished }
  })
  /** The numbers of the pages to load. */
  const queue = ref(new Set<number>())
  /** Whether some rows are older than the last reload. */
  const isStale = () => [...queue.value].some(number => number <= list.value.length)
  /** Whether the first page for the current search and filter has loaded. */
  const isRead = computed(() => list.value.length > 0)
  const failed = ref(false)
  /** Each change of this number scrolls the list to its top. */
  const top = ref(0)
  /** The last result of `currentAsked`. */
  let asked: Asked
  /** Whether the user has changed the data, see `reload`. */
  let isChanged = false
  let lastVisible: T | undefined
  const visiblePage = () => pages.value.findIndex(({ rows }) => rows.includes(lastVisible!)) + 1
  /** The pages in flight, by the function that aborts their load. */
  const loads = new Map<() => void, readonly number[]>()

  const upToDate = useUpToDate(retry)
  const { refresh, onRefresh } = useRefresh(pull, () => failed.value && isRead.value)
  const isAsked = (now: Asked) => JSON.stringify(now) === JSON.stringify(asked)

  function stop() {
    for (const abort of loads.keys()) abort()
    loads.clear()
  }
  function forget() {
    if (!pages.value.length) return // a new empty list would render the opening page twice
    if (isRead.value) top.value++
    pages.value = []
  }

  /** Loads these pages, and replaces their old rows. False if another load has replaced this one. */
  async function loadPages(numbers: readonly number[], byItself = false): Promise<boolean> {
    upToDate.begin(isStale, byItself)
    const { answer, end } = abortable(() => Promise.all(numbers.map(number => load(number, asked))))
    loads.set(end, numbers)
    const answers = await answer
    if (!loads.delete(end)) return false

    const hasRows = (answer: Answer<unknown>) => answer.ok || answer.state === 0 // 0: none
    const loaded = pages.value.slice(0, list.value.length)
    for (const [at, answer] of answers.entries()) {
      const number = numbers[at]!
      if (!hasRows(answer) || number > loaded.length + 1) continue
      const value = answer.ok ? answer.value : []
      loaded[number - 1] = 'rows' in value ? value : { rows: value, count: 0 }
      queue.value.delete(number)
    }
    if (answers.some(hasRows)) pages.value = loaded
    const { length, finished } = list.value
    if (finished) queue.value = new Set([...queue.value].filter(number => number <= length))

    const missing = numbers.filter(number => queue.value.has(number))
    const fault = answers[numbers.indexOf(missing[0]!)]
    if (isChanged && missing.some(number => number <= length)) forget()
    if (fault || byItself) failed.value = Boolean(fault)
    if (fault) upToDate.end(fault, isStale())
    return true
  }

  /** Loads the queued pages, a few at a time, until all have loaded or one has failed. `byItself`: a retry in the background. */
  function read(byItself = false): Promise<void> {
    stop()
    failed.value &&= byItself
    return readNext(byItself)
  }
  async function readNext(byItself = false): Promise<void> {
    const { length, finished } = list.value
    if (loadsAll && isRead.value && !finished && !queue.value.size)
      for (let more = 1; more <= atOnce; more++) queue.value.add(length + more)
    const inFlight = [...loads.values()].flat()
    const numbers = [...queue.value].filter(number => !inFlight.includes(number)).slice(0, atOnce)
    if (!numbers.length && !loads.size) upToDate.end(undefined, false)
    if (!numbers.length || !(await loadPages(numbers, byItself))) return
    isChanged = false
    if (failed.value && !byItself && loadsAll && isRead.value) toast(t('tips.loadFail'))
    if (!failed.value) await readNext(byItself)
  }

  /** `changed`: the user has changed the data, so the visible rows may be wrong. They disappear if their reload fails. */
  function reload({ changed = false, byItself = false } = {}): Promise<void> {
    const next = currentAsked()
    if (!isAsked(next)) forget()
    asked = next
    isChanged ||= changed
    const { length, finished } = list.value
    const visible = visiblePage()
    // Includes the page after the visible one: new rows may have pushed the visible rows there.
    const many = finished ? length : Math.max(length, visible + 1)
    const numbers = firstPages(many)
    queue.value = new Set([...numbers.slice(Math.max(0, visible - 3)), ...numbers])
    return read(byItself)
  }
  /** Reloads the first page, then the others that are visible. Drops the rest, which scrolling loads again. */
  async function pull(): Promise<void> {
    if (!isRead.value || keepsAll() || !isAsked(currentAsked())) return reload()
    stop()
    failed.value = false
    queue.value = new Set(firstPages(list.value.length)) // all, in case a retry replaces this load
    if (!(await loadPages([1])) || queue.value.has(1)) return
    if (!loadsAll) pages.value = pages.value.slice(0, Math.max(1, visiblePage()))
    queue.value = new Set(firstPages(list.value.length).slice(1))
    void read()
  }
  /** Continues where a load has failed. Without rows it reloads, since the search text may have changed. */
  function retry(byItself = false): Promise<void> {
    return isRead.value ? read(byItself) : reload({ byItself })
  }
  /** Loads the next page, even during a reload. */
  async function more(): Promise<void> {
    const { length, finished } = list.value
    if (!isRead.value || finished || failed.value || queue.value.has(length + 1)) return
    queue.value = new Set([length + 1, ...queue.value])
    if ((await loadPages([length + 1])) && !failed.value && !loads.size) void readNext()
  }
  onBeforeUnmount(stop)

  return {
    loaded: computed(() => list.value.rows),
    count: computed(() => pages.value[0]?.count ?? 0),
    isRead,
    isStale,
    failed,
    finished: computed(() => list.value.finished),
    /** For `ScrollList`. */
    scroll: computed(() => ({
      loading: !failed.value && queue.value.has(list.value.length + 1),
      stopped: failed.value,
      finished: list.value.finished,
      refresh: refresh.value,
      top: top.value,
      onRefresh,
      onMore: () => void more(),
      onRetry: () => void retry(),
      onLastVisible: (row: unknown) => void (lastVisible = row as T),
      keyOf: (row: unknown) => keyOf(row as T, idOf),
    })),
    isAsked,
    toTop: () => void top.value++,
    reload,
    /** Updates the loaded rows without a reload. */
    change: (to: (row: T) => T) => void (pages.value = pages.value.map(page => ({ ...page, rows: page.rows.map(to) }))),
  }
}
