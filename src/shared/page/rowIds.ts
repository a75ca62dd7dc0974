import type { Id } from '@/api/records'

/** The id that the server gives a row. What a row shows is none: two equal payments are two. */
export type IdOf<T> = (row: T) => Id | null | undefined

const idText = <T>(row: T, idOf?: IdOf<T>) => String(idOf?.(row) ?? '')
export const hasId = <T>(row: T, idOf?: IdOf<T>): boolean => idText(row, idOf) !== ''
/** What a row is told apart by; one without an id stands for itself. */
export const keyOf = <T>(row: T, idOf?: IdOf<T>): unknown => idText(row, idOf) || row

/**
 * What a page is told apart by: a list that repeats one has no more. Rows with ids may come again, since others moved them down
 * meanwhile, and so are told apart one by one.
 */
export const contentOf = <T>(page: readonly T[], idOf?: IdOf<T>): string | undefined =>
  page.some(row => hasId(row, idOf)) ? undefined : JSON.stringify(page)

/** Hears of each page of a list, and tells whether it repeats an earlier one. */
export function repetition<T>(idOf?: IdOf<T>): (page: readonly T[]) => boolean {
  const before = new Set<string>()
  return page => {
    const content = contentOf(page, idOf)
    return content !== undefined && (before.has(content) || !before.add(content))
  }
}
