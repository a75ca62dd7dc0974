import type { Id } from '@/api/records'

/** The server's id of a row. Visible values don't identify it: two equal payments are two. */
export type IdOf<T> = (row: T) => Id | null | undefined

const idText = <T>(row: T, idOf?: IdOf<T>) => String(idOf?.(row) ?? '')
export const hasId = <T>(row: T, idOf?: IdOf<T>): boolean => idText(row, idOf) !== ''
/** Identifies a row by its id or, if it has none, by itself. */
export const keyOf = <T>(row: T, idOf?: IdOf<T>): unknown => idText(row, idOf) || row

/**
 * A fingerprint of a page whose rows have no ids: a list that repeats one has ended. Rows with ids may come again, because they
 * have moved, and are deduplicated one by one.
 */
export const contentOf = <T>(page: readonly T[], idOf?: IdOf<T>): string | undefined =>
  page.some(row => hasId(row, idOf)) ? undefined : JSON.stringify(page)

/** Returns a function that tells whether a page repeats an earlier one. */
export function repetition<T>(idOf?: IdOf<T>): (page: readonly T[]) => boolean {
  const before = new Set<string>()
  return page => {
    const content = contentOf(page, idOf)
    return content !== undefined && (before.has(content) || !before.add(content))
  }
}
