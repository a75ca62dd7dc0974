import type { Id } from '@/api/records'

/** The id that the server gives a row. What a row shows is none: two equal payments are two. */
export type IdOf<T> = (row: T) => Id | null | undefined

const idText = <T>(row: T, idOf?: IdOf<T>) => String(idOf?.(row) ?? '')
export const hasId = <T>(row: T, idOf?: IdOf<T>): boolean => idText(row, idOf) !== ''
/** What a row is told apart by; one without an id stands for itself. */
export const keyOf = <T>(row: T, idOf?: IdOf<T>): unknown => idText(row, idOf) || row

/**
 * Hears of each page of a list, and tells whether it repeats an earlier one whole: then there are no more. Rows with ids may do
 * so, since others moved them down meanwhile.
 */
export function repetition<T>(idOf?: IdOf<T>): (page: readonly T[]) => boolean {
  const before = new Set<string>()
  return page => {
    if (page.some(row => hasId(row, idOf))) return false
    const text = JSON.stringify(page)
    return before.has(text) || !before.add(text)
  }
}
