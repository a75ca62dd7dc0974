import { computed, shallowRef, watch, type Ref } from 'vue'
import type { Answer } from '@/api/operation'
import { atOnce } from './readAll'

type Id = number | string

interface MarksOptions<Row> {
  /** The most rows that may be selected; 0: no limit. */
  limit?: number
  /** All existing rows, if they are all loaded. Selected ids that aren't among them don't count. */
  among?: () => readonly Row[]
  /** The ids of rows that are always selected. */
  kept?: () => Iterable<Id>
}

/** The part of a `usePagedList` that `follow` uses. */
interface Followed<Row> {
  all: Readonly<Ref<readonly Row[]>>
  isRead: Readonly<Ref<boolean>>
  isStale: () => boolean
}

/**
 * The selection in a list, by id. It survives paging, searching and reloading. Since a search may hide selected rows, apply actions
 * to the result of `rows`, and show `count` on the button. If rows are selected already, pass their ids to `start`, again after
 * each reload; what the user has toggled stays.
 */
export function useMarks<Row>(idOf: (row: Row) => Id, { limit = 0, among, kept = () => [] }: MarksOptions<Row> = {}) {
  const started = shallowRef<ReadonlySet<string>>(new Set())
  /** The ids that the user has toggled, and whether they are selected. */
  const touched = shallowRef<ReadonlyMap<string, boolean>>(new Map())
  /** The rows that the user has toggled, by id. */
  const seen = new Map<string, Row>()

  const marked = computed(() => {
    const ids = new Set(started.value)
    for (const [id, on] of touched.value)
      if (on) ids.add(id)
      else ids.delete(id)
    for (const id of kept()) ids.add(String(id))
    return ids
  })
  // Checks the size first: usually nothing is selected, and there may be ten thousand rows.
  const has = (row: Row) => marked.value.size > 0 && marked.value.has(String(idOf(row)))
  const count = computed(() => (among ? among().filter(has).length : marked.value.size))
  const isFull = computed(() => limit > 0 && count.value >= limit)
  function touch(rows: readonly Row[], on: boolean) {
    const next = new Map(touched.value)
    for (const row of rows) {
      const id = String(idOf(row))
      next.set(id, on)
      seen.set(id, row)
    }
    touched.value = next
  }
  function rows(list: readonly Row[]): Row[] {
    const here = new Map(list.filter(has).map(row => [String(idOf(row)), row]))
    const away = [...marked.value].flatMap(id => (here.has(id) ? [] : (seen.get(id) ?? [])))
    return [...here.values(), ...away]
  }

  return {
    has,
    /** All selected ids, as texts. */
    ids: computed(() => [...marked.value]),
    count,
    isFull,
    /** The selected rows: first those in `list`, then others that the user has selected, for example before a search. */
    rows,
    /**
     * Deselects rows that no longer exist. A selected row that isn't in the list may be on another page, or hidden by a search:
     * `read` requests it from the server, after every reload.
     */
    follow({ all, isRead, isStale }: Followed<Row>, read: (row: Row) => Promise<Answer<unknown>>) {
      async function look(row: Row) {
        const answer = await read(row)
        if (!answer.ok && answer.state === 0) touch([row], false)
      }
      // A reload replaces the first row's object, an appended page doesn't.
      const reading = () => isRead.value && !isStale() && (all.value[0] ?? all.value)
      watch(reading, async (now, _, onCleanup) => {
        let isOver = !now
        onCleanup(() => (isOver = true))
        const away = rows(all.value).filter(row => !all.value.includes(row))
        while (away.length && !isOver) await Promise.all(away.splice(0, atOnce).map(look))
      })
    },
    /** Toggles a row, within the limit. */
    toggle(row: Row) {
      if (has(row)) touch([row], false)
      else if (!isFull.value) touch([row], true)
    },
    /** Selects or deselects all of these rows, whatever the limit. */
    toggleAll: touch,
    hasAll: (rows: readonly Row[]) => rows.length > 0 && rows.every(has),
    start: (ids: Iterable<Id>) => void (started.value = new Set([...ids].map(String))),
    clear() {
      started.value = new Set()
      touched.value = new Map()
    },
  }
}
export type Marks<Row> = ReturnType<typeof useMarks<Row>>
