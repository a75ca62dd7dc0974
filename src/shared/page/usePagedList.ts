import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { cancelRequest } from '@/session/store'

interface PagedListOptions<T> {
  /** Asks for page n, counted from 1; `count` is the number of all rows, where the server tells it. */
  load: (page: number) => Promise<Answer<T[] | { rows: T[]; count: number }>>
  /** What a last page looks like: no rows, fewer than so many rows, or as many rows loaded as `count` says. */
  endsOn: 'empty' | 'count' | number
  /** Empties the list before a reload; otherwise the rows stay until the new ones come. */
  clears?: boolean
}

/**
 * A list that the server gives page by page. A refused reply counts as an empty page; when no reply comes, the list stays
 * as it was. Bind `scroll` to `ScrollList`.
 */
export function usePagedList<T>({ load, endsOn, clears = false }: PagedListOptions<T>) {
  const rows = shallowRef<T[]>([])
  const count = ref(0)
  const loading = ref(false)
  const finished = ref(false)
  const refresh = ref(false)
  const failed = ref(false)
  let next = 1
  let latest = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  async function ask(page: number) {
    const mine = ++latest
    failed.value = false
    const answer = await load(page)
    if (mine !== latest) return // a later question has taken over
    loading.value = refresh.value = false
    failed.value = answer.lost === 'failed' && !rows.value.length
    if (answer.lost) return
    const { rows: came, count: all } = !answer.ok
      ? { rows: [], count: 0 }
      : Array.isArray(answer.value)
        ? { rows: answer.value, count: 0 }
        : answer.value
    rows.value = page === 1 ? came : [...rows.value, ...came]
    if (page === 1) count.value = all
    finished.value =
      !came.length || (endsOn === 'count' ? rows.value.length >= all : endsOn !== 'empty' && came.length < endsOn)
    next = page + 1
  }

  /** Starts again from the first page. */
  function reload() {
    clearTimeout(timer)
    cancelRequest()
    finished.value = false
    loading.value = !refresh.value
    if (clears) rows.value = []
    next = 1 // also when no reply comes: the rows that stay may answer another question
    return ask(next)
  }
  /** Pulled down: reloads after a moment, so the indicator can be seen. */
  function pull() {
    latest++ // what is on its way is no longer wanted
    refresh.value = true
    loading.value = finished.value = false
    clearTimeout(timer)
    timer = setTimeout(reload, 300)
  }
  function more() {
    if (loading.value || finished.value || refresh.value) return
    loading.value = true
    void ask(next)
  }
  onBeforeUnmount(() => {
    latest++
    clearTimeout(timer)
  })

  const scroll = computed(() => ({
    loading: loading.value,
    finished: finished.value,
    refresh: refresh.value,
    failed: failed.value,
    onOnrefresh: pull,
    onLoadingmore: more,
  }))
  return { rows, count, loading, finished, refresh, scroll, reload, pull, more }
}
