import { computed, shallowRef, watch, type Ref } from 'vue'
import type { Answer } from '@/api/operation'
import { atOnce } from './readAll'

type Id = number | string

interface MarksOptions<Row> {
  /** How many rows may be marked; 0 is no limit. */
  limit?: number
  /** Every row that there is, where all are loaded: marks of others don't count. */
  among?: () => readonly Row[]
  /** The ids of rows that stay marked, whatever the user does. */
  kept?: () => Iterable<Id>
}

/** What `usePagedList` gives. */
interface Followed<Row> {
  all: Readonly<Ref<readonly Row[]>>
  isRead: Readonly<Ref<boolean>>
  isPartlyOld: () => boolean
}

/**
 * Which rows of a list are marked, by id: marks stay through pages, searches, categories and reloads, also those of rows that
 * aren't loaded. So what is done with them takes all of them, by `rows`, and the button says how many they are. What the server
 * knows as marked is handed in by `start`, as often as it is read; what the user has touched since stays as he left it.
 */
export function useMarks<Row>(idOf: (row: Row) => Id, { limit = 0, among, kept = () => [] }: MarksOptions<Row> = {}) {
  const started = shallowRef<ReadonlySet<string>>(new Set())
  const touched = shallowRef<ReadonlyMap<string, boolean>>(new Map())
  const seen = new Map<string, Row>()

  const marked = computed(() => {
    const ids = new Set(started.value)
    for (const [id, on] of touched.value)
      if (on) ids.add(id)
      else ids.delete(id)
    for (const id of kept()) ids.add(String(id))
    return ids
  })
  // Mostly nothing is marked, and there may be ten thousand rows.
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
    /** The ids of all marked rows, as texts. */
    ids: computed(() => [...marked.value]),
    count,
    /** As many rows are marked as may be. */
    isFull,
    /** The marked rows: those of the list in its order, then what the user has marked and is out of sight. */
    rows,
    /**
     * From now on a record that is gone loses its mark. One that the list doesn't show may as well stand on another page, or be
     * hidden by a search: `read` asks the server for it, once each time that the list has been read.
     */
    follow({ all, isRead, isPartlyOld }: Followed<Row>, read: (row: Row) => Promise<Answer<unknown>>) {
      async function look(row: Row) {
        const answer = await read(row)
        if (!answer.ok && answer.state === 0) touch([row], false)
      }
      // A page that is added at the end leaves the first row as it is.
      const reading = () => isRead.value && !isPartlyOld() && (all.value[0] ?? all.value)
      watch(reading, async (now, _, onCleanup) => {
        let isOver = !now
        onCleanup(() => (isOver = true))
        const away = rows(all.value).filter(row => !all.value.includes(row))
        while (away.length && !isOver) await Promise.all(away.splice(0, atOnce).map(look))
      })
    },
    /** Marks a row, within the limit, or takes its mark away. */
    turn(row: Row) {
      if (has(row)) touch([row], false)
      else if (!isFull.value) touch([row], true)
    },
    /** Marks all of these rows, or none of them: so those that were changed lose their marks, and no others. */
    turnAll: touch,
    /** Whether each of these rows is marked; of none, none is. */
    hasAll: (rows: readonly Row[]) => rows.length > 0 && rows.every(has),
    start: (ids: Iterable<Id>) => void (started.value = new Set([...ids].map(String))),
    /** Takes every mark away. */
    clear() {
      started.value = new Set()
      touched.value = new Map()
    },
  }
}
export type Marks<Row> = ReturnType<typeof useMarks<Row>>
