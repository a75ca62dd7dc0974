import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { question } from '@/api/request'
import { t } from '@/language'
import type { Face } from '@/ui/face'
import { toast } from '@/ui/notice'

export interface PagedListOptions<T, Asked> {
  /** What the list is asked for, given the searched text and the tab. Further pages keep the question of the first one. */
  ask?: (text: string, tab: number) => Asked
  /** Asks for page n, counted from 1; `count` is the number of all rows, where the server tells it. */
  load: (page: number, asked: Asked) => Promise<Answer<readonly T[] | { rows: readonly T[]; count: number }>>
  /** What a last page looks like: no rows, fewer than so many rows, or as many rows loaded as `count` says. */
  endsOn: 'empty' | 'count' | number
  /** Whether a filter of the page is in force, and how it is taken back. */
  isFiltered?: () => boolean
  clearFilter?: () => void
}

/**
 * A list that the server gives page by page. Bind `scroll` to `ScrollList`, `search` to `SearchBox` and `tab` to `TabBar`. State 0
 * says that there is nothing; after any other refusal, and when no reply comes, the rows stay and the list offers another try. Each reload asks for what the search box
 * says.
 */
export function usePagedList<T, Asked = string>({
  ask = text => text as Asked,
  load,
  endsOn,
  isFiltered = () => false,
  clearFilter = () => undefined,
}: PagedListOptions<T, Asked>) {
  const rows = shallowRef<readonly T[]>([])
  const count = ref(0)
  /** The first page of the current question has come. */
  const isRead = ref(false)
  const loading = ref(false)
  const failed = ref(false)
  const finished = ref(false)
  const refresh = ref(false)
  const text = ref('')
  const tab = ref(0)
  const sought = ref('')
  const top = ref(0)
  let asked: Asked
  let next = 1
  let end = () => {}
  let timer: ReturnType<typeof setTimeout> | undefined

  /** What is on its way is no longer wanted. */
  function stop() {
    clearTimeout(timer)
    end()
    end = () => {}
  }

  async function get(page: number) {
    loading.value = true
    failed.value = false
    const { answer: reply, end: give } = question(() => load(page, asked))
    const mine = (end = give)
    const answer = await reply
    if (mine !== end) return // a later question has taken over
    const wasPulled = refresh.value
    loading.value = refresh.value = false
    if (!answer.ok && answer.state !== 0) {
      failed.value = true
      if (wasPulled && isRead.value) toast(t('tips.loadFail'))
      return
    }
    const { rows: came, count: all } = !answer.ok
      ? { rows: [], count: 0 }
      : 'rows' in answer.value
        ? answer.value
        : { rows: answer.value, count: 0 }
    rows.value = page === 1 ? came : [...rows.value, ...came]
    if (page === 1) count.value = all
    isRead.value = true
    finished.value =
      !came.length || (endsOn === 'count' ? rows.value.length >= all : endsOn !== 'empty' && came.length < endsOn)
    next = page + 1
  }

  /** Starts again from the first page. The rows stay meanwhile, unless they answer another question. */
  function reload(): Promise<void> {
    stop()
    sought.value = text.value
    const question = ask(sought.value, tab.value)
    if (JSON.stringify(question) !== JSON.stringify(asked)) {
      isRead.value = false
      rows.value = []
      count.value = 0
      top.value++
    }
    asked = question
    finished.value = false
    next = 1
    return get(next)
  }
  /** Pulled down: reloads after a moment, so the indicator can be seen. */
  function pull() {
    stop()
    refresh.value = true
    loading.value = false
    timer = setTimeout(reload, 300)
  }
  function more() {
    if (loading.value || failed.value || finished.value || refresh.value || !isRead.value) return
    void get(next)
  }
  onBeforeUnmount(stop)

  const scroll = computed(() => ({
    face: (isRead.value ? 'ready' : failed.value ? 'failed' : 'reading') as Face,
    loading: loading.value && next > 1,
    stopped: failed.value,
    finished: finished.value,
    refresh: refresh.value,
    top: top.value,
    narrowed: Boolean(sought.value) || isFiltered(),
    onRefresh: pull,
    onMore: more,
    onRetry: () => void (isRead.value && next > 1 ? get(next) : reload()),
    onClear() {
      text.value = ''
      clearFilter()
      void reload()
    },
  }))
  const search = computed(() => ({
    modelValue: text.value,
    'onUpdate:modelValue': (typed: string) => void (text.value = typed),
    onSearch: () => void reload(),
  }))
  return {
    /** The rows that were loaded. */
    rows,
    /** How many there are in all, where the server tells it. */
    count,
    isRead,
    finished,
    /** The text that was searched for. */
    sought,
    scroll,
    search,
    /** The current tab, where the server tells the tabs apart; another one asks anew. */
    tab: computed({
      get: () => tab.value,
      set(chosen: number) {
        tab.value = chosen
        void reload()
      },
    }),
    reload,
    pull,
  }
}
