// Servers send a name as a number, `null` for a list, a row that is no record. Pages rely on their types, so a reply is put
// right once, before anybody reads it.
import { isRecord } from '@/domain/records'
import type { Id } from './records'

/** What a server sends where it has nothing; it may also leave the field out. */
export const isNothing = (value: unknown): boolean =>
  value === undefined ||
  value === null ||
  value === '' ||
  (Array.isArray(value) ? !value.length : isRecord(value) && !Object.keys(value).length)

/** What becomes of a field's value. It throws at one that makes the record unreadable. */
type Rule<Value> = (came: unknown) => Value
type TextsOf<T> = { [Name in keyof T & string]-?: NonNullable<T[Name]> extends string ? Name : never }[keyof T & string]
type Rules<T> = { readonly [Name in keyof T]?: Rule<NonNullable<T[Name]>> }
/** What is certain of a record's fields, whatever the server sends: the named ones are texts, others follow a rule. */
export type Certain<T> = TextsOf<T> | Rules<T>

const namesSomething = /(?:name|title|mobile|phone|tel|_code)$/i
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

/** Makes texts of all names, codes and phone numbers in a reply, however deep, and takes gaps out of its lists of records. */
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

/** Gives a record what is certain of it. Throws when it lacks what it needs. */
export function putRight<T extends object>(record: T, fields: readonly Certain<T>[]): T {
  const values = record as Record<string, unknown>
  for (const field of fields) {
    if (typeof field === 'string') values[field] = textOf(values[field])
    else
      for (const [name, rule] of Object.entries(field as Record<string, Rule<unknown>>))
        values[name] = rule(values[name])
  }
  return record
}

// The rules. Half a record would be saved as if the rest had been emptied, so what every healthy one has is `needed`, or
// `nullable` where that may be none. Some servers leave out what a record has none of, such as its group: that is `optional`.

function fail(): never {
  throw new TypeError('not what was asked for')
}
const valueOf = <Value extends Id>(came: unknown): Value =>
  typeof came === 'string' || typeof came === 'number' ? (came as Value) : fail()

/** Has to come with a value: nothing harmless could stand for it in a save. */
export const needed = <Value extends Id>(came: unknown): Value => (isNothing(came) ? fail() : valueOf(came))
/** The same for a plain number, which may come as a text. */
export const neededNumber = <Value extends Id>(came: unknown): Value =>
  Number.isFinite(Number(needed(came))) ? (came as Value) : fail()
/** Has to come, but may be null or empty, for which this stands. */
export const nullable =
  <Value extends Id>(none: Value): Rule<Value> =>
  came =>
    came === undefined ? fail() : optional(none)(came)
/** The same where it may also be missing. */
export const optional =
  <Value extends Id>(none: Value): Rule<Value> =>
  came =>
    isNothing(came) ? none : valueOf(came)

/** A list; anything else is none. */
export const aList = <Row>(came: unknown): Row[] => (Array.isArray(came) ? (came as Row[]) : [])
/** The records of a list that may be none; each of them follows these rules. */
export const optionalRows =
  <Row extends object>(rules: Rules<NoInfer<Row>>): Rule<Row[]> =>
  came =>
    isNothing(came) ? [] : neededRows<Row>(rules)(came)
/** The same where the list has to come. */
export const neededRows =
  <Row extends object>(rules: Rules<NoInfer<Row>>): Rule<Row[]> =>
  came =>
    Array.isArray(came) ? came.map(row => (isRecord(row) ? putRight(row as Row, [rules]) : fail())) : fail()
/** A record that may be none, which is one without fields. */
export const optionalRecord = <Value extends object>(came: unknown): Value =>
  isRecord(came) ? (came as Value) : isNothing(came) ? ({} as Value) : fail()
