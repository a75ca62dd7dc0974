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
  /** Asks for page n, counted from 1; `count` is the number of all rows, where the server tells it. */
  load: (page: number, asked: Asked) => Promise<Answer<readonly T[] | { rows: readonly T[]; count: number }>>
  /** What a last page looks like: no rows, fewer than so many rows, or as many rows loaded as `count` says. */
  endsOn: 'empty' | 'count' | number
  /** The server's id of a row: one that comes twice, since others moved down meanwhile, stands once. Some have none. */
  idOf?: IdOf<T>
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
 * The pages of a list, and when each is read. `question` says what is asked for from now on: each reload calls it, and all pages
 * answer the same one.
 */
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
  /** The first page of the current question has come. */
  const isRead = ref(false)
  /** A further page is on its way. */
  const loading = ref(false)
  const failed = ref(false)
  const finished = ref(false)
  const refresh = ref(false)
  const top = ref(0)
  let asked: Asked
  let barren = 0
  /** What shows was changed since. */
  let isChanged = false
  /** The first and the last row that the user sees. */
  let sight: readonly T[] = []
  /** So many pages were there when the list was last read anew. */
  let known = 0
  /** The pages that are on their way, by those that were asked for together, with what gives them up. */
  const coming = new Map<readonly number[], () => void>()
  let timer: ReturnType<typeof setTimeout> | undefined

  const upToDate = useUpToDate(byItself => {
    stop()
    return retry(byItself)
  })
  const isPartlyOld = () => pages.value.some(({ isOld }) => isOld)
  const isAsked = (now: Asked) => JSON.stringify(now) === JSON.stringify(asked)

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
    const first = Math.max(0, pages.value.findIndex(({ rows }) => rows.includes(sight[0]!)) - 1)
    const below = (page: number) => (page - 1 - first + count) % count
    const old = pages.value.flatMap(({ isOld }, above) => (isOld ? [above + 1] : []))
    const further = readsOn && !finished.value ? Array.from({ length: atOnce }, (_, more) => count + 1 + more) : []
    const next = startsOver() ? [1] : old.length ? old.sort((a, b) => below(a) - below(b)) : further
    const onTheirWay = [...coming.keys()].flat()
    return next.filter(page => !onTheirWay.includes(page)).slice(0, atOnce)
  }

  /** Puts a page in its place; false when it could not be read. */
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
   * Rows that new ones have moved beyond the last page stay below it until one page more has come, when they are in sight: what
   * the user came back to would be gone.
   */
  function keepSight(before: readonly T[]) {
    if (finished.value || pages.value.length !== known) return
    const left = new Set(loaded.value.map(row => keyOf(row, idOf)))
    const isGone = (row: T | undefined) => row && hasId(row, idOf) && !left.has(keyOf(row, idOf))
    if (isGone(before.at(-1)) && isGone(sight[1]))
      pages.value = [...pages.value, { rows: before, content: undefined, isOld: true }]
  }

  /** Reads these pages; false when one could not be read. Nobody waits for what is read `byItself`. */
  async function get(numbers: readonly number[], byItself: boolean): Promise<boolean> {
    const isFurther = isRead.value && numbers.at(-1)! > pages.value.length
    loading.value ||= isFurther
    upToDate.begin(isPartlyOld, byItself)
    const { answer, end } = endable(() => Promise.all(numbers.map(page => load(page, asked))))
    coming.set(numbers, end)
    const answers = await answer
    if (!coming.delete(numbers)) return false // a later question has taken over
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
      // What lies further down, to where rows in sight had moved, can be asked for again.
      pages.value = pages.value.slice(0, known)
      finished.value = false
      isChanged = isPartlyOld()
      if (isChanged) forget()
    }
    upToDate.end(answers.find(isUnreached) ?? answers.find(({ ok }) => !ok), isPartlyOld())
    if (!byItself && (wasPulled || readsOn) && isRead.value) toast(t('tips.loadFail'))
    return false
  }
  /** Ends when what is in sight has come; the others follow. */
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
   * Reads anew as many pages as were loaded. The rows stay meanwhile, unless they answer another question. `changed`: what they
   * say was changed since, so they go when nothing newer comes.
   */
  function reload({ changed = false, byItself = false } = {}): Promise<void> {
    stop()
    failed.value &&= byItself
    isChanged ||= changed
    const next = question()
    if (!isAsked(next)) forget()
    asked = next
    for (const page of pages.value) page.isOld = true
    known = pages.value.length
    return readOn(byItself)
  }
  /** Pulled down: reloads after a moment, so the indicator can be seen. */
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
    /** Every row that was loaded. */
    loaded,
    /** How many there are in all, where the server tells it. */
    count,
    isRead,
    failed,
    finished,
    /** Some of the rows are still as they were before the list was read anew, and one that has moved meanwhile may be missing. */
    isPartlyOld,
    /** What `ScrollList` has to know of them. */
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
    /** Puts into the rows what is known of them without reading them anew. */
    change: (to: (row: T) => T) => void (pages.value = pages.value.map(page => ({ ...page, rows: page.rows.map(to) }))),
  }
}
