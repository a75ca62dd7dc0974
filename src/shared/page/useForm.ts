import { reactive, ref, toRaw } from 'vue'
import { deepClone } from '@/domain/records'

/**
 * One value of what the user has made of a field and of what came meanwhile. `known`: what he began with. `takeBack` says that a
 * change of his can't stand.
 */
export type Merge<Value> = (mine: Value, known: Value, came: Value, takeBack: () => void) => Value
type Merges<Fields> = { [Name in keyof Fields]?: Merge<Fields[Name]> }

/** Ids are the same as numbers and as texts. */
const plain = (value: unknown) =>
  JSON.stringify(value, (_, one: unknown) => (typeof one === 'number' ? String(one) : one))
const same = (one: unknown, other: unknown) => one === other || plain(one) === plain(other)

const whole: Merge<unknown> = (mine, known, came) => (same(mine, known) ? came : mine)
/** What came stands, whatever the user has changed. */
export function cameFirst<Value>(...[mine, known, came, takeBack]: Parameters<Merge<Value>>): Value {
  if (!same(mine, known) && !same(mine, came)) takeBack()
  return came
}

/** For a field of several parts that the user changes one by one. */
export const inParts =
  <Parts extends object>(merges: Merges<Parts> = {}): Merge<Parts> =>
  (mine, known, came, takeBack) =>
    Object.fromEntries(
      (Object.keys({ ...came, ...mine }) as (keyof Parts)[]).map(name => [
        name,
        ((merges[name] ?? whole) as Merge<unknown>)(mine[name], known[name], came[name], takeBack),
      ]),
    ) as Parts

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

/**
 * What a form holds. The fields come and go in `values`; what the page knows or has read is handed in by `take`, and leaves
 * alone what the user has changed since. A field is as small as what he changes at once; `merges` names those that aren't.
 */
export function useForm<Fields extends object>(blank: Fields, merges: Merges<Fields> = {}) {
  const values = reactive(deepClone(blank)) as Fields
  const known: Fields = deepClone(blank)
  type Value = Fields[keyof Fields]
  const merged = (name: keyof Fields, came: Value, takeBack = () => {}): Value =>
    ((merges[name] ?? whole) as Merge<Value>)(toRaw(values)[name], known[name], came, takeBack)
  const isTouched = (name: keyof Fields) => !same(merged(name, known[name]), known[name])
  const isTakenBack = ref(false)

  return {
    values,
    /** The last `take` has taken back what the user had changed. A save asks him to look at it first. */
    isTakenBack,
    take(came: Partial<Fields>) {
      isTakenBack.value = false
      for (const name of Object.keys(came) as (keyof Fields)[]) {
        const value = came[name] as Value
        const now = merged(name, value, () => (isTakenBack.value = true))
        if (now !== toRaw(values)[name]) values[name] = deepClone(now)
        known[name] = deepClone(value)
      }
    },
    /** Takes back what the user has changed in these fields. */
    undo(...names: (keyof Fields)[]) {
      for (const name of names) values[name] = deepClone(known[name])
    },
    /** Whether the user has changed a field, or one of them all. */
    isTouched: (name?: keyof Fields): boolean =>
      name === undefined ? (Object.keys(values) as (keyof Fields)[]).some(isTouched) : isTouched(name),
  }
}
