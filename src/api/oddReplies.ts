// Servers send a name as a number, `null` for a list, a row that is no record. Pages rely on their types, so a reply is put
// right once, before anybody reads it.
import { isRecord } from '@/domain/records'

/**
 * What a reader says of a record's fields: `name` becomes a text and `name[]` a list, whatever came. With `!` behind it the field
 * makes the reply theirs: without a value there, or without a list, nothing was read. Ids stay as they came.
 */
export type Certain<T> = {
  [Name in keyof T & string]-?: NonNullable<T[Name]> extends readonly unknown[]
    ? `${Name}[]` | `${Name}[]!`
    : NonNullable<T[Name]> extends string
      ? Name | `${Name}!`
      : `${Name}!`
}[keyof T & string]

const namesSomething = /(?:name|title|mobile|phone|tel)$/i
/** Long lists have the same fields in every row. */
const judged = new Map<string, boolean>()
function isName(field: string): boolean {
  let is = judged.get(field)
  if (is === undefined) judged.set(field, (is = namesSomething.test(field)))
  return is
}

export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/** The records of a list; what is no list has none. */
export const recordsOf = <T>(value: unknown): T[] => (Array.isArray(value) ? (value.filter(isRecord) as T[]) : [])

/** Makes texts of all names and phone numbers in a reply, however deep, and takes gaps out of its lists of records. */
export function putNamesRight(reply: unknown): void {
  if (Array.isArray(reply)) {
    if (reply.includes(null) && (reply.some(isRecord) || reply.every(row => row === null)))
      reply.splice(0, Infinity, ...reply.filter(row => row !== null))
    for (const row of reply) putNamesRight(row)
  } else if (isRecord(reply)) {
    for (const field in reply) {
      const value = reply[field]
      if (typeof value === 'object' && value !== null) putNamesRight(value)
      else if ((value === null || typeof value === 'number') && isName(field)) reply[field] = textOf(value)
    }
  }
}

/** Gives a record the texts and lists that its operation names. Throws where one is missing that has to be there. */
export function putRight<T extends object>(record: T, fields: readonly Certain<T>[]): T {
  const values = record as Record<string, unknown>
  for (const field of fields) {
    const [, name = '', isList, isNeeded] = /^(\w+)(\[\])?(!)?$/.exec(field)!
    const value = values[name]
    if (isNeeded && !(isList ? Array.isArray(value) : typeof value === 'string' || typeof value === 'number'))
      throw new TypeError(`"${name}" did not come`)
    if (isList) values[name] = Array.isArray(value) ? value : []
    else if (!isNeeded) values[name] = textOf(value)
  }
  return record
}
