import type { Id } from '@/api/records'

/** The server's id of a row. Visible values don't identify it: two equal payments are two. */
export type IdOf<T> = (row: T) => Id | null | undefined

/** The id as a text, empty if the row has none. */
export const idText = <T>(row: T, idOf?: IdOf<T>): string => String(idOf?.(row) ?? '')
export const hasId = <T>(row: T, idOf?: IdOf<T>): boolean => idText(row, idOf) !== ''
/** Identifies a row by its id or, if it has none, by itself. */
export const keyOf = <T>(row: T, idOf?: IdOf<T>): unknown => idText(row, idOf) || row
