// Normalises replies, so that pages can rely on their types. Servers send names as numbers, `null` for a list, and rows that aren't
// records.
import { isRecord } from '@/domain/records'
import type { Id } from './records'

/** Whether a value is one of the servers' forms of "nothing". */
export const isNothing = (value: unknown): boolean =>
  value === undefined ||
  value === null ||
  value === '' ||
  (Array.isArray(value) ? !value.length : isRecord(value) && !Object.keys(value).length)

/** Converts a field's value. Throws if the record must be rejected. */
type Rule<Value> = (came: unknown) => Value
type TextsOf<T> = { [Name in keyof T & string]-?: NonNullable<T[Name]> extends string ? Name : never }[keyof T & string]
type Rules<T> = { readonly [Name in keyof T]?: Rule<NonNullable<T[Name]>> }
/** `'title'` converts the field `title` to a text, `{ title: rule }` applies a rule to it. */
export type FieldRules<T> = TextsOf<T> | Rules<T>

const namesSomething = /(?:name|title|mobile|phone|tel|_code|orders_out)$/i
/** A cache, because long lists have the same fields in every row. */
const judged = new Map<string, boolean>()
function isName(field: string): boolean {
  let is = judged.get(field)
  if (is === undefined) judged.set(field, (is = namesSomething.test(field)))
  return is
}

export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/** The records in a list. None if the value isn't a list. */
export const recordsOf = <T>(value: unknown): T[] => (Array.isArray(value) ? (value.filter(isRecord) as T[]) : [])

/** An amount such as "1,234.50". Without decimals it could be a list of ids. */
const withThousands = /^-?\d{1,3}(,\d{3})+\.\d\d$/
/** Fields with a text that the user has typed, or with the prices of several goods, such as "10,200.50". */
const neverAmount = /remark|reason|desc|content|addr|street|pwd|^detail_new_/

/**
 * Converts names, titles, codes, and phone and order numbers of a reply to texts. Removes thousands separators from amounts, and nulls
 * from lists of records.
 */
export function normaliseFields(reply: unknown): void {
  if (Array.isArray(reply)) {
    if (reply.includes(null) && (reply.some(isRecord) || reply.every(row => row === null)))
      reply.splice(0, Infinity, ...reply.filter(row => row !== null))
    for (const row of reply) normaliseFields(row)
  } else if (isRecord(reply)) {
    for (const field in reply) {
      const value = reply[field]
      if (typeof value === 'object' && value !== null) normaliseFields(value)
      else if (typeof value === 'string') {
        if (withThousands.test(value) && !isName(field) && !neverAmount.test(field))
          reply[field] = value.replaceAll(',', '')
      } else if (isName(field)) reply[field] = textOf(value)
    }
  }
}

/** Normalises a record in place. Throws if a rule rejects it. */
export function normalise<T extends object>(record: T, fields: readonly FieldRules<T>[]): T {
  const values = record as Record<string, unknown>
  for (const field of fields) {
    if (typeof field === 'string') values[field] = textOf(values[field])
    else
      for (const [name, rule] of Object.entries(field as Record<string, Rule<unknown>>))
        values[name] = rule(values[name])
  }
  return record
}

// The rules. An editor would save a missing field as empty, and so delete the stored value. Such a record is therefore rejected,
// unless the field is optional.

function fail(): never {
  throw new TypeError('not what was asked for')
}
const valueOf = <Value extends Id>(came: unknown): Value =>
  typeof came === 'string' || typeof came === 'number' ? (came as Value) : fail()

/** Must have a value, because any default could do harm. */
export const needed = <Value extends Id>(came: unknown): Value => (isNothing(came) ? fail() : valueOf(came))
/** Must be a number. "12.5" is accepted, and stays a text. */
export const neededNumber = <Value extends Id>(came: unknown): Value =>
  Number.isFinite(Number(needed(came))) ? (came as Value) : fail()
/** Must be present, but may be null or empty, which becomes `none`. */
export const nullable =
  <Value extends Id>(none: Value): Rule<Value> =>
  came =>
    came === undefined ? fail() : optional(none)(came)
/** Like `nullable`, but may also be missing. */
export const optional =
  <Value extends Id>(none: Value): Rule<Value> =>
  came =>
    isNothing(came) ? none : valueOf(came)

/** A list. Anything else becomes an empty one. */
export const aList = <Row>(came: unknown): Row[] => (Array.isArray(came) ? (came as Row[]) : [])
/** A list of records that follow these rules. If missing, `[]`. */
export const optionalRows =
  <Row extends object>(rules: Rules<NoInfer<Row>>): Rule<Row[]> =>
  came =>
    isNothing(came) ? [] : neededRows<Row>(rules)(came)
/** Like `optionalRows`, but the list must be present. */
export const neededRows =
  <Row extends object>(rules: Rules<NoInfer<Row>>): Rule<Row[]> =>
  came =>
    Array.isArray(came) ? came.map(row => (isRecord(row) ? normalise(row as Row, [rules]) : fail())) : fail()
/** A record. If missing, `{}`. */
export const optionalRecord = <Value extends object>(came: unknown): Value =>
  isRecord(came) ? (came as Value) : isNothing(came) ? ({} as Value) : fail()
