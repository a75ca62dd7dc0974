import type { Answer } from '@/api/operation'
import { continued } from '@/api/request'
import { keyOf, repetition, type IdOf } from './rowIds'

/** How many pages are requested in parallel after the first. */
export const atOnce = 4

interface AllPages<T> {
  /** Requests page n, counted from 1. */
  load: (page: number) => Promise<Answer<readonly T[]>>
  /** How to recognise the last page: it is empty, or has fewer rows than this. */
  endsOn: 'empty' | number
  /** The server's id of a row, if it has one. Removes duplicates, since rows move between pages meanwhile. */
  idOf?: IdOf<T>
  /** Stops after the page that holds this row. */
  until?: (row: T) => boolean
  /**
   * Whether these rows are complete, by a count from elsewhere. State 0 may mean the end of the list or a refusal: without this
   * check, sending the list back as a whole would delete the refused rows.
   */
  isWhole?: (rows: readonly T[]) => boolean | Promise<boolean>
}

/** Loads every page of a list, several in parallel. Fails as a whole rather than return some of the rows. */
export async function readAll<T>({
  load,
  endsOn,
  idOf,
  until = () => false,
  isWhole = () => true,
}: AllPages<T>): Promise<Answer<readonly T[]>> {
  const rows = new Map<unknown, T>()
  const isRepeated = repetition(idOf)
  const ask = continued()
  for (let page = 1, many = 1; ; page += many, many = atOnce) {
    const answers = await Promise.all(Array.from({ length: many }, (_, more) => ask(() => load(page + more))))
    for (const answer of answers) {
      const all = () => ({ ...answer, ok: true as const, value: [...rows.values()] })
      if (!answer.ok) return answer.state === 0 && (await isWhole([...rows.values()])) ? all() : answer
      if (isRepeated(answer.value)) return all()
      const before = rows.size
      for (const row of answer.value) rows.set(keyOf(row, idOf), row)
      // A server without paging returns the first page again and again.
      if (answer.value.some(until) || rows.size === before || (endsOn !== 'empty' && answer.value.length < endsOn))
        return all()
    }
  }
}
