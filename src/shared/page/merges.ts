// What two people can change side by side in a field of a form, for `useForm`.
import { isNothing } from '@/api/oddReplies'
import type { Amount } from '@/api/records'
import { typedNumber } from '@/domain/numbers'
import { isRecord } from '@/domain/records'

/**
 * One value of what the user has made of a field and of what came meanwhile. `known`: what he began with. `takeBack` says that a
 * change of his can't stand.
 */
export type Merge<Value> = (mine: Value, known: Value, came: Value, takeBack: () => void) => Value
export type Merges<Fields> = { [Name in keyof Fields]?: Merge<Fields[Name]> }

const isParted = (value: unknown): value is Record<string, unknown> => Array.isArray(value) || isRecord(value)
const isCode = (value: unknown) => /^0\d/.test(String(value))
/**
 * Whether two values say the same. A number and a text do when they are the same amount or id: 3.5 came, "3.50" was typed. Two texts
 * may be codes or names, where "1.0" isn't "1": where an amount comes as a text, its field is merged `byAmount`.
 */
export function same(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (isParted(one) && isParted(other))
    return Object.keys({ ...one, ...other }).every(name => same(one[name], other[name]))
  if (typeof one !== 'number' && typeof other !== 'number') return false
  const number = typedNumber(one)
  return number !== undefined && number === typedNumber(other) && !isCode(one) && !isCode(other)
}

/**
 * Whether what the user has changed is there by now. A server needn't keep all of it, nor as it was sent: what doesn't apply goes,
 * and so do blanks around a name.
 */
export function hasArrived(mine: unknown, known: unknown, came: unknown): boolean {
  if (typeof mine === 'string' && typeof came === 'string') return mine.trim() === came.trim()
  if (!isParted(mine) || !isParted(came)) return same(mine, came)
  const before = isParted(known) ? known : {}
  const changed = Object.keys(mine).filter(name => !same(mine[name], before[name]))
  const isThere = (name: string) => hasArrived(mine[name], before[name], came[name])
  return changed.some(isThere) && changed.every(name => isThere(name) || isNothing(came[name]))
}

/** For what is one thing: it stands as the user has left it, if he has touched it. */
export const whole: Merge<unknown> = (mine, known, came) => (same(mine, known) ? came : mine)
/** What came stands, whatever the user has changed. */
export function cameFirst<Value>(...[mine, known, came, takeBack]: Parameters<Merge<Value>>): Value {
  if (!same(mine, known) && !same(mine, came)) takeBack()
  return came
}

/** For a field of several parts that the user changes one by one; `others` is for those that `merges` doesn't name. */
export const inParts =
  <Parts extends object>(
    merges: Merges<Parts> = {},
    others: Merge<Parts[keyof Parts]> = whole as never,
  ): Merge<Parts> =>
  (mine, known, came, takeBack) =>
    Object.fromEntries(
      (Object.keys({ ...came, ...mine }) as (keyof Parts)[]).map(name => [
        name,
        ((merges[name] ?? others) as Merge<unknown>)(mine[name], known[name], came[name], takeBack),
      ]),
    ) as Parts

/**
 * For what can hold more than it means: a limit that is switched off keeps its amount, which counts for nothing then. `meantBy`
 * leaves that out.
 */
export const byMeaning =
  <Value>(meantBy: (value: Value) => unknown): Merge<Value> =>
  (mine, known, came) =>
    same(meantBy(mine), meantBy(known)) ? came : mine
/** What an amount means that is held as it came, be it a text: "3.5" is typed back as "3.50". None is not 0. */
export const amountIn = (amount: Amount | undefined) => typedNumber(amount) ?? amount
/** For such an amount. */
export const byAmount = <Value extends Amount | undefined>(mine: Value, known: Value, came: Value): Value =>
  byMeaning<Value>(amountIn)(mine, known, came, () => {})

/** For a list in which each place is changed by itself. */
export const byPlace =
  <Row>(merge: Merge<Row> = whole as Merge<Row>): Merge<Row[]> =>
  (mine, known, came, takeBack) =>
    Array.from({ length: Math.max(mine.length, came.length) }, (_, at) =>
      merge(mine[at]!, known[at]!, came[at]!, takeBack),
    )

/** For what means something else once it is of another kind: then one of the two stands as a whole. */
export const byKind =
  <Value>(kindOf: (value: Value) => unknown, merge: Merge<Value>): Merge<Value> =>
  (mine, known, came, takeBack) => {
    const isTurned = (value: Value) => !same(kindOf(value), kindOf(known))
    if (isTurned(mine)) return mine
    return (isTurned(came) ? cameFirst : merge)(mine, known, came, takeBack)
  }

/** The rows that aren't among the others, each counted as often as it is there. */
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
/** For rows that belong together in no order: what one adds or takes out leaves alone what others do. */
export const byRows =
  <Row>(idOf: (row: Row) => string | number) =>
  (mine: readonly Row[], known: readonly Row[], came: readonly Row[]): readonly Row[] => {
    const but = (rows: readonly Row[], others: readonly Row[]) => without(rows, others, idOf)
    const added = but(but(mine, known), but(came, known))
    const takenOut = but(but(known, mine), but(known, came))
    return [...but(came, takenOut), ...added]
  }
/** The same for ids, such as those of machines. */
export const byMembers = <Id extends string | number>(mine: readonly Id[], known: readonly Id[], came: readonly Id[]) =>
  byRows<Id>(id => id)(mine, known, came)
