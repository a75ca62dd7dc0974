import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import type { Answer } from '@/api/operation'
import { endable } from '@/api/request'
import { t } from '@/language'
import { toast } from '@/ui/notice'
import { atOnce } from './readAll'
import { contentOf, hasId, keyOf, type IdOf } from './rowIds'
import { afterPull } from './useRefresh'
import { isUnreached, useUpToDate } from './useUpToDate'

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

/** A page as it came. A reload makes all pages stale, until each has been loaded again. */
interface Page<T> {
  rows: readonly T[]
  content: string | undefined
  isOld: boolean
}

/** The rows of all pages without duplicates. The fresher copy wins. */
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

/** Loads the pages of a list. Each reload calls `question`, and all pages answer the same one. */
export function usePages<T, Asked>({
  load,
  endsOn,
  idOf,
  readsOn = false,
  question,
}: PagesOptions<T, Asked> & { question: () => Asked }) {
  const pages = shallowRef<readonly Page<T>[]>([])
  const loaded = computed(() => onceEach(pages.value, idOf))
  const count = ref(0)
  /** The first page of the current question has loaded. */
  const isRead = ref(false)
  /** A further page is in flight. */
  const loading = ref(false)
  const failed = ref(false)
  const finished = ref(false)
  const refresh = ref(false)
  const top = ref(0)
  let asked: Asked
  let barren = 0
  /** The visible rows are known to be wrong, after a change. */
  let isChanged = false
  /** The first and the last visible row. */
  let sight: readonly T[] = []
  /** How many pages there were at the last reload. */
  let pagesBefore = 0
  /** Requests in flight, by the pages that they load together, each with the function that aborts it. */
  const inFlight = new Map<readonly number[], () => void>()
  let timer: ReturnType<typeof setTimeout> | undefined

  const upToDate = useUpToDate(byItself => {
    stop()
    return retry(byItself)
  })
  const isPartlyOld = () => pages.value.some(({ isOld }) => isOld)
  const isAsked = (now: Asked) => JSON.stringify(now) === JSON.stringify(asked)

  /** Aborts what is in flight. */
  function stop() {
    clearTimeout(timer)
    inFlight.forEach(end => end())
    inFlight.clear()
    loading.value = false
  }

  /** Whether the next first page replaces all others. */
  const startsOver = () => !pages.value.length || refresh.value || (readsOn && pages.value[0]!.isOld)

  /**
   * The pages to load next without being scrolled: first stale ones around the visible rows, so that rows which have moved to the
   * next page stay, then those below, then those above.
   */
  function due(): number[] {
    const count = pages.value.length
    const first = Math.max(0, pages.value.findIndex(({ rows }) => rows.includes(sight[0]!)) - 1)
    const below = (page: number) => (page - 1 - first + count) % count
    const old = pages.value.flatMap(({ isOld }, above) => (isOld ? [above + 1] : []))
    const further = readsOn && !finished.value ? Array.from({ length: atOnce }, (_, more) => count + 1 + more) : []
    const next = startsOver() ? [1] : old.length ? old.sort((a, b) => below(a) - below(b)) : further
    const onTheirWay = [...inFlight.keys()].flat()
    return next.filter(page => !onTheirWay.includes(page)).slice(0, atOnce)
  }

  /** Puts a loaded page in its place; false if it has failed. */
  function place(page: number, answer: Awaited<ReturnType<typeof load>>): boolean {
    const others = startsOver() ? [] : pages.value
    if (page > 1 && page > others.length + Number(!finished.value)) return true // the list has ended before it
    if (!answer.ok && answer.state !== 0) return false
    const { rows: given, count: all } = !answer.ok
      ? { rows: [], count: 0 }
      : 'rows' in answer.value
        ? answer.value
        : { rows: answer.value, count: 0 }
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

  /**
   * Keeps visible rows that newer ones have pushed beyond the last page, until one more page has loaded. Otherwise what the user
   * came back to would be gone.
   */
  function keepSight(before: readonly T[]) {
    if (finished.value || pages.value.length !== pagesBefore) return
    const left = new Set(loaded.value.map(row => keyOf(row, idOf)))
    const isGone = (row: T | undefined) => row && hasId(row, idOf) && !left.has(keyOf(row, idOf))
    if (isGone(before.at(-1)) && isGone(sight[1]))
      pages.value = [...pages.value, { rows: before, content: undefined, isOld: true }]
  }

  /** Loads these pages; false if one has failed. `byItself`: in the background, so nobody waits for it. */
  async function get(numbers: readonly number[], byItself: boolean): Promise<boolean> {
    const isFurther = isRead.value && numbers.at(-1)! > pages.value.length
    loading.value ||= isFurther
    upToDate.begin(isPartlyOld, byItself)
    const { answer, end } = endable(() => Promise.all(numbers.map(page => load(page, asked))))
    inFlight.set(numbers, end)
    const answers = await answer
    if (!inFlight.delete(numbers)) return false // superseded
    if (isFurther) loading.value = false
    const before = startsOver() ? [] : loaded.value
    const isWhole = answers.map((answer, at) => place(numbers[at]!, answer)).every(Boolean)
    const wasPulled = refresh.value
    refresh.value = false
    if (isWhole) {
      keepSight(before)
      isChanged &&= isPartlyOld()
      if (byItself) failed.value = false
      if (!failed.value) upToDate.end(undefined, isPartlyOld())
      return true
    }
    failed.value = true
    if (isChanged && numbers.some(page => pages.value[page - 1]?.isOld)) {
      stop()
      // Pages further down, to which visible rows had moved, can be loaded again.
      pages.value = pages.value.slice(0, pagesBefore)
      finished.value = false
      isChanged = isPartlyOld()
      if (isChanged) forget()
    }
    upToDate.end(answers.find(isUnreached) ?? answers.find(({ ok }) => !ok), isPartlyOld())
    if (!byItself && (wasPulled || readsOn) && isRead.value) toast(t('tips.loadFail'))
    return false
  }
  /** Resolves once the visible rows have loaded. The others follow. */
  async function readOn(byItself: boolean): Promise<void> {
    const next = due()
    if (next.length && (await get(next, byItself))) void readOn(byItself)
  }

  function forget() {
    if (!isRead.value) return // nothing has shown yet
    isRead.value = finished.value = false
    pages.value = []
    count.value = 0
    top.value++
  }

  /**
   * Reloads as many pages as were loaded. The old rows stay meanwhile, unless they answer another question. `changed`: they are
   * known to be wrong, so they go if the reload fails.
   */
  function reload({ changed = false, byItself = false } = {}): Promise<void> {
    stop()
    failed.value &&= byItself
    isChanged ||= changed
    const next = question()
    if (!isAsked(next)) forget()
    asked = next
    for (const page of pages.value) page.isOld = true
    pagesBefore = pages.value.length
    return readOn(byItself)
  }
  /** Reloads after a moment, so that the indicator can be seen. */
  function pull() {
    stop()
    refresh.value = true
    timer = setTimeout(() => void reload(), afterPull)
  }
  async function goOn(byItself = false): Promise<void> {
    if (readsOn || loading.value || finished.value || refresh.value || !isRead.value) return
    await get([pages.value.length + 1], byItself)
  }
  function retry(byItself = false): Promise<void> {
    if (!isRead.value) return reload({ byItself })
    failed.value &&= byItself
    return due().length ? readOn(byItself) : goOn(byItself)
  }
  onBeforeUnmount(stop)

  return {
    /** Every loaded row. */
    loaded,
    /** The total, if the server sends it. */
    count,
    isRead,
    failed,
    finished,
    /** Some rows are stale, and one that has moved meanwhile may be missing. */
    isPartlyOld,
    /** For `ScrollList`. */
    scroll: computed(() => ({
      loading: loading.value && !failed.value,
      stopped: failed.value,
      finished: finished.value,
      refresh: refresh.value,
      top: top.value,
      onRefresh: pull,
      onMore: () => void (failed.value || goOn()),
      onRetry: () => void retry(),
      onSight: (...ends: unknown[]) => void (sight = ends as T[]),
      keyOf: (row: unknown) => keyOf(row as T, idOf),
    })),
    isAsked,
    toTop: () => void top.value++,
    reload,
    pull,
    /** Updates the loaded rows without a reload. */
    change: (to: (row: T) => T) => void (pages.value = pages.value.map(page => ({ ...page, rows: page.rows.map(to) }))),
  }
}
