import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { endable } from '@/api/request'
import { t } from '@/language'
import { toast } from '@/ui/notice'
import { atOnce } from './readAll'
import { contentOf, hasId, keyOf, type IdOf } from './rowIds'
import { afterPull } from './useRefresh'
import { useUpToDate } from './useUpToDate'

export interface PagesOptions<T, Asked> {
  /** Requests page n, counted from 1. `count` is the total, if the server sends it. */
  load: (page: number, asked: Asked) => Promise<Answer<readonly T[] | { rows: readonly T[]; count: number }>>
  /** How to recognise the last page: it is empty, has fewer rows than this, or completes the `count`. */
  endsOn: 'empty' | 'count' | number
  /** The server's id of a row, if it has one. Removes duplicates, since rows move between pages meanwhile. */
  idOf?: IdOf<T>
  /** Loads all pages without being scrolled, for a list that is sorted here. */
  readsOn?: boolean
}

/** After so many pages without a new row, the server is repeating itself. */
const mostBarren = 5

/** What has loaded, from the first page on. */
interface Loaded<T> {
  /** Without duplicates. The fresher copy wins. */
  rows: readonly T[]
  /** How many pages they fill. */
  pages: number
  /** The total, if the server sends it. */
  count: number
  /** The last page has loaded. */
  finished: boolean
  /** How many pages in a row have brought nothing new. */
  barren: number
}
const nothing: Loaded<never> = { rows: [], pages: 0, count: 0, finished: false, barren: 0 }

/**
 * Loads the pages of a list. A reload starts again from the first, and replaces the visible rows once it has reached as far. Each
 * reload calls `question`, and all its pages answer the same one.
 */
export function usePages<T, Asked>({
  load,
  endsOn,
  idOf,
  readsOn = false,
  question,
}: PagesOptions<T, Asked> & { question: () => Asked }) {
  const shown = shallowRef<Loaded<T>>(nothing)
  /** The last load. It differs from `shown` until it has reached as far. */
  let latest: Loaded<T> = nothing
  const isStale = () => latest !== shown.value
  /** The first page of the current question has loaded. */
  const isRead = computed(() => shown.value.pages > 0)
  const loading = ref(false)
  const failed = ref(false)
  const refresh = ref(false)
  const top = ref(0)
  let asked: Asked
  /** The visible rows are known to be wrong, after a change. */
  let isChanged = false
  let lastVisible: T | undefined
  let abort = () => {}
  let timer: ReturnType<typeof setTimeout> | undefined

  const upToDate = useUpToDate(retry)
  const isAsked = (now: Asked) => JSON.stringify(now) === JSON.stringify(asked)

  function stop() {
    clearTimeout(timer)
    abort()
    abort = () => {}
  }

  /** Adds the next page to `latest`; false if it has failed. State 0 means an empty page. */
  function add(answer: Awaited<ReturnType<typeof load>>): boolean {
    if (latest.finished) return true // the list has ended before it
    if (!answer.ok && answer.state !== 0) return false
    const value = answer.ok ? answer.value : []
    const { rows: page, count } = 'rows' in value ? value : { rows: value, count: 0 }
    const { rows: before, pages } = latest
    const content = contentOf(page, idOf)
    const isRepeated = content !== undefined && content === contentOf(before.slice(-page.length), idOf)
    const all = isRepeated ? before : [...before, ...page]
    const rows = idOf ? [...new Map(all.map(row => [keyOf(row, idOf), row])).values()] : all
    const barren = rows.length > before.length ? 0 : latest.barren + 1
    const isLast = endsOn === 'count' ? rows.length >= count : endsOn !== 'empty' && page.length < endsOn
    const finished = !page.length || isRepeated || isLast || barren > mostBarren
    latest = { rows, pages: pages + 1, count: pages ? latest.count : count, finished, barren }
    return true
  }

  /**
   * Whether a reload has yet to reach the last visible row. New rows may have pushed it one page further than there were, but if it
   * isn't there either, it was deleted.
   */
  function isBehind(): boolean {
    const key = lastVisible && keyOf(lastVisible, idOf)
    const most = shown.value.pages + Number(lastVisible !== undefined && hasId(lastVisible, idOf))
    return !latest.finished && latest.pages < most && !latest.rows.some(row => keyOf(row, idOf) === key)
  }

  /** Loads further pages. `byItself`: in the background, so nobody waits for it. */
  async function read(byItself = false): Promise<void> {
    stop()
    loading.value = true
    failed.value &&= byItself
    upToDate.begin(isStale, byItself)
    const next = latest.pages + 1
    const wanted = readsOn && latest.pages ? atOnce : shown.value.pages - latest.pages
    const many = Math.min(atOnce, Math.max(1, wanted))
    const { answer, end } = endable(() => Promise.all(Array.from({ length: many }, (_, at) => load(next + at, asked))))
    abort = end
    const answers = await answer
    if (abort !== end) return // superseded
    const fault = answers.find(answer => !add(answer))
    if (!fault && isBehind()) return read(byItself)
    if (!fault || isChanged) {
      shown.value = latest
      isChanged = false
    }
    loading.value = false
    failed.value = Boolean(fault)
    upToDate.end(fault, isStale())
    if (fault && !byItself && (refresh.value || readsOn) && isRead.value) toast(t('tips.loadFail'))
    refresh.value = false
    if (readsOn && !fault && !latest.finished) return read(byItself)
  }

  /**
   * The old rows stay meanwhile, unless they answer another question. `changed`: they are known to be wrong, so they go if the
   * reload fails.
   */
  function reload({ changed = false, byItself = false } = {}): Promise<void> {
    const next = question()
    if (!isAsked(next) && isRead.value) {
      shown.value = nothing
      top.value++
    }
    asked = next
    latest = nothing
    isChanged ||= changed
    return read(byItself)
  }
  /** Continues where a load has failed. While nothing shows, the question may have changed. */
  function retry(byItself = false): Promise<void> {
    return isRead.value ? read(byItself) : reload({ byItself })
  }
  /** Reloads after a moment, so that the indicator can be seen. */
  function pull() {
    stop()
    refresh.value = true
    timer = setTimeout(() => void reload(), afterPull)
  }
  function more() {
    const isBusy = loading.value || refresh.value
    if (isRead.value && !isBusy && !failed.value && !shown.value.finished) void read()
  }
  onBeforeUnmount(stop)

  return {
    /** Every loaded row. */
    loaded: computed(() => shown.value.rows),
    /** The total, if the server sends it. */
    count: computed(() => shown.value.count),
    isRead,
    failed,
    finished: computed(() => shown.value.finished),
    /** For `ScrollList`. */
    scroll: computed(() => ({
      loading: loading.value && !failed.value && !shown.value.finished,
      stopped: failed.value,
      finished: shown.value.finished,
      refresh: refresh.value,
      top: top.value,
      onRefresh: pull,
      onMore: more,
      onRetry: () => void retry(),
      onSight: (row: unknown) => void (lastVisible = row as T),
      keyOf: (row: unknown) => keyOf(row as T, idOf),
    })),
    isAsked,
    toTop: () => void top.value++,
    reload,
    pull,
  }
}
