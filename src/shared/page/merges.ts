// Three-way merges for the fields of `useForm`: between the user's value (`mine`), the one that he started from (`base`), and the
// server's current one (`theirs`).
import { isNothing } from '@/api/oddReplies'
import type { Amount } from '@/api/records'
import { typedNumber } from '@/domain/numbers'
import { isRecord } from '@/domain/records'

/** Merges one value. Calls `onConflict` if that discards a change of the user's. */
export type Merge<Value> = (mine: Value, base: Value, theirs: Value, onConflict: () => void) => Value
export type Merges<Fields> = { [Name in keyof Fields]?: Merge<Fields[Name]> }

const isParted = (value: unknown): value is Record<string, unknown> => Array.isArray(value) || isRecord(value)
const isCode = (value: unknown) => /^0\d/.test(String(value))
/**
 * Whether two values are equal. The number 3.5 equals "3.50", but 7 isn't the code "007". Two texts must be identical, since they
 * may be codes. The merge `byAmount` compares texts as numbers.
 */
export function same(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (isParted(one) && isParted(other))
    return Object.keys({ ...one, ...other }).every(name => same(one[name], other[name]))
  if (typeof one !== 'number' && typeof other !== 'number') return false
  const number = typedNumber(one)
  return number !== undefined && number === typedNumber(other) && !isCode(one) && !isCode(other)
}

/** Whether the server has stored the user's change. The server may trim texts, and drop properties that don't apply. */
export function hasArrived(mine: unknown, base: unknown, theirs: unknown): boolean {
  if (typeof mine === 'string' && typeof theirs === 'string') return mine.trim() === theirs.trim()
  if (!isParted(mine) || !isParted(theirs)) return same(mine, theirs)
  const before = isParted(base) ? base : {}
  const changed = Object.keys(mine).filter(name => !same(mine[name], before[name]))
  const isThere = (name: string) => hasArrived(mine[name], before[name], theirs[name])
  return changed.some(isThere) && changed.every(name => isThere(name) || isNothing(theirs[name]))
}

/** The user's value if he has changed it, else the server's. */
export const whole: Merge<unknown> = (mine, base, theirs) => (same(mine, base) ? theirs : mine)
/** Always the server's value. Reports a conflict if that discards the user's change. */
export function preferTheirs<Value>(...[mine, base, theirs, onConflict]: Parameters<Merge<Value>>): Value {
  if (!same(mine, base) && !same(mine, theirs)) onConflict()
  return theirs
}

/** Merges an object property by property. `others` merges those that `merges` doesn't name. */
export const inParts =
  <Parts extends object>(
    merges: Merges<Parts> = {},
    others: Merge<Parts[keyof Parts]> = whole as never,
  ): Merge<Parts> =>
  (mine, base, theirs, onConflict) =>
    Object.fromEntries(
      (Object.keys({ ...theirs, ...mine }) as (keyof Parts)[]).map(name => [
        name,
        ((merges[name] ?? others) as Merge<unknown>)(mine[name], base[name], theirs[name], onConflict),
      ]),
    ) as Parts

/**
 * Like `whole`, but ignores changes without effect, such as the amount of a limit that is switched off. `meantBy` returns what
 * takes effect.
 */
export const byMeaning =
  <Value>(meantBy: (value: Value) => unknown): Merge<Value> =>
  (mine, base, theirs) =>
    same(meantBy(mine), meantBy(base)) ? theirs : mine
/** An amount as a number, so that "3.5" equals "3.50". A missing amount isn't 0. */
export const amountIn = (amount: Amount | undefined) => typedNumber(amount) ?? amount
/** Merges an amount by its number. */
export const byAmount = <Value extends Amount | undefined>(mine: Value, base: Value, theirs: Value): Value =>
  byMeaning<Value>(amountIn)(mine, base, theirs, () => {})

/** Merges a list position by position. */
export const byPlace =
  <Row>(merge: Merge<Row> = whole as Merge<Row>): Merge<Row[]> =>
  (mine, base, theirs, onConflict) =>
    Array.from({ length: Math.max(mine.length, theirs.length) }, (_, at) =>
      merge(mine[at]!, base[at]!, theirs[at]!, onConflict),
    )

/**
 * Merges a value whose kind can change, such as from "all machines" to "only these". Uses `merge` while the kind stays the same.
 * Otherwise keeps a whole value: the user's if he changed the kind, else the server's.
 */
export const byKind =
  <Value>(kindOf: (value: Value) => unknown, merge: Merge<Value>): Merge<Value> =>
  (mine, base, theirs, onConflict) => {
    const isOtherKind = (value: Value) => !same(kindOf(value), kindOf(base))
    if (isOtherKind(mine)) return mine
    return (isOtherKind(theirs) ? preferTheirs : merge)(mine, base, theirs, onConflict)
  }

/** Removes `others` from `rows`, one for one. */
function without<Row>(rows: readonly Row[], others: readonly Row[], idOf: (row: Row) => string | number): Row[] {
  const left = new Map<string, number>()
  const countOf = (id: string) => left.get(id) ?? 0
  for (const id of others.map(row => String(idOf(row)))) left.set(id, countOf(id) + 1)
  return rows.filter(row => {
    const id = String(idOf(row))
    left.set(id, countOf(id) - 1)
    return countOf(id) < 0
  })
}
/** Merges unordered rows: applies the user's additions and removals to the server's rows. */
export const byRows =
  <Row>(idOf: (row: Row) => string | number) =>
  (mine: readonly Row[], base: readonly Row[], theirs: readonly Row[]): readonly Row[] => {
    const minus = (rows: readonly Row[], others: readonly Row[]) => without(rows, others, idOf)
    const added = minus(minus(mine, base), minus(theirs, base))
    const takenOut = minus(minus(base, mine), minus(base, theirs))
    return [...minus(theirs, takenOut), ...added]
  }
/** Merges unordered ids. */
export const byIds = <Id extends string | number>(mine: readonly Id[], base: readonly Id[], theirs: readonly Id[]) =>
  byRows<Id>(id => id)(mine, base, theirs)
