import type { Answer } from '@/api/operation'
import { inSameGroup } from '@/api/request'
import { joinPages, type Joined } from './joinPages'

/** How many requests a list sends in parallel. */
export const atOnce = 4

interface AllPages<T> extends Joined<T> {
  /** Requests a page, counted from 1. */
  load: (page: number) => Promise<Answer<readonly T[]>>
  /** Whether this is the row that the caller needs. Loading then stops. */
  until?: (row: T) => boolean
  /** Whether these rows are the complete list. Called on state 0, which can mean the end of the list or a refusal. */
  isWhole?: (rows: readonly T[]) => boolean | Promise<boolean>
}

/** Loads every page of a list. Fails rather than return only some of the rows. */
export async function readAll<T>({
  load,
  until = () => false,
  isWhole = () => true,
  ...joined
}: AllPages<T>): Promise<Answer<readonly T[]>> {
  const { rows, add } = joinPages(joined)
  const ask = inSameGroup()
  for (let page = 1, many = 1; ; page += many, many = atOnce) {
    const answers = await Promise.all(Array.from({ length: many }, (_, more) => ask(() => load(page + more))))
    for (const answer of answers) {
      const all = () => ({ ...answer, ok: true as const, value: rows })
      if (!answer.ok) return answer.state === 0 && (await isWhole(rows)) ? all() : answer
      if (add(answer.value) || answer.value.some(until)) return all()
    }
  }
}
