import type { Id } from '@/api/records'

/** The server's id of a row. Don't build it from visible values: two payments may look the same. */
export type IdOf<T> = (row: T) => Id | null | undefined

/** The id as a text, empty if the row has none. */
export const idText = <T>(row: T, idOf?: IdOf<T>): string => String(idOf?.(row) ?? '')
export const hasId = <T>(row: T, idOf?: IdOf<T>): boolean => idText(row, idOf) !== ''
/** The id of a row or, if it has none, the row. */
export const keyOf = <T>(row: T, idOf?: IdOf<T>): unknown => idText(row, idOf) || row
