// Servers send a name as a number, `null` for a list, a row that is no record. Pages rely on their types, so a reply is put
// right once, before anybody reads it.
import { isRecord } from '@/domain/records'

/**
 * What a reader says of a record's fields: `name` becomes a text and `name[]` a list, whatever came. Other signs name what makes
 * the reply theirs, without which nothing was read: `name!` a value, `name#` a plain number, `name{}!` a record, `name[]!` a list, and `name[id]!` or
 * `name[count]#` a list of records that have such a field. What has a value stays as it came.
 *
 * What a healthy record may have none of is named with what stands for none: `group=0` has to come, but null and an empty text are 0.
 * A list (`name[]=`, `name[id]=`) may also be left out.
 */
export type Certain<T> = {
  [Name in keyof T & string]-?: NonNullable<T[Name]> extends readonly (infer Row)[]
    ? `${Name}[]${'' | '!' | '='}` | `${Name}[${keyof Row & string}]${'!' | '#' | '='}`
    : NonNullable<T[Name]> extends string
      ? `${Name}${'' | '!'}` | `${Name}=${string}`
      : NonNullable<T[Name]> extends object
        ? `${Name}{}!`
        : `${Name}${'!' | '#'}` | `${Name}=${string}`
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
      else if (typeof value !== 'string' && isName(field)) reply[field] = textOf(value)
    }
  }
}

const isValue = (value: unknown) => typeof value === 'string' || typeof value === 'number'
const isNumber = (value: unknown) => isValue(value) && value !== '' && Number.isFinite(Number(value))

/** Some servers write a record without fields as an empty list. */
export const orRecord = (value: unknown): unknown => (Array.isArray(value) && !value.length ? {} : value)

/** Gives a record the texts and lists that its operation names. Throws when it lacks what it needs. */
export function putRight<T extends object>(record: T, fields: readonly Certain<T>[]): T {
  const values = record as Record<string, unknown>
  for (const field of fields) {
    const [, name = '', kind, inner, sign, none] = /^(\w+)({}|\[(\w*)\])?(?:([!#])|=(.*))?$/.exec(field)!
    if (kind === '{}') values[name] = orRecord(values[name])
    const value = values[name]
    if (!sign && none === undefined) values[name] = !kind ? textOf(value) : Array.isArray(value) ? value : []
    else if (none !== undefined && (value === null || value === '' || (kind && value === undefined)))
      values[name] = kind ? [] : isNumber(none) ? Number(none) : none
    else {
      const came = kind === '{}' ? isRecord : sign === '#' ? isNumber : isValue
      const has = (row: unknown) => !inner || (isRecord(row) && came(row[inner]))
      if (inner === undefined ? !came(value) : !(Array.isArray(value) && value.every(has)))
        throw new TypeError(`${field} did not come`)
    }
  }
  return record
}
