import type { Answer } from '@/api/operation'
import { continued } from '@/api/request'
import { keyOf, repetition, type IdOf } from './rowIds'

/** So many pages are asked for at once when the first one was not the last. */
export const atOnce = 4

interface AllPages<T> {
  /** Asks for page n, counted from 1. */
  load: (page: number) => Promise<Answer<readonly T[]>>
  /** What a last page looks like: no rows, or fewer than so many rows. */
  endsOn: 'empty' | number
  /** The server's id of a row: one that comes twice, since others moved meanwhile, stands once. Some have none. */
  idOf?: IdOf<T>
  /** The row that is looked for: with its page the reading ends. */
  until?: (row: T) => boolean
  /**
   * Whether these rows are all, as far as the server counts them elsewhere. State 0 ends a list, but may also refuse a page: what
   * is sent back as a whole needs this, or the rows that were refused would be lost.
   */
  isWhole?: (rows: readonly T[]) => boolean | Promise<boolean>
}

/** Reads every page of a list, a few at once. It fails as a whole: some of the rows are never taken for all. */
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
      // A server that knows no pages gives the first one again and again.
      if (answer.value.some(until) || rows.size === before || (endsOn !== 'empty' && answer.value.length < endsOn))
        return all()
    }
  }
}
