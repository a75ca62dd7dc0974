import { reactive, ref, toRaw } from 'vue'
import { deepClone } from '@/domain/records'

/**
 * One value of what the user has made of a field and of what came meanwhile. `known`: what he began with. To give back `came` itself
 * says that his change can't stand.
 */
export type Merge<Value> = (mine: Value, known: Value, came: Value) => Value
type Merges<Fields> = { [Name in keyof Fields]?: Merge<Fields[Name]> }

/** Ids are the same as numbers and as texts. */
const plain = (value: unknown) =>
  JSON.stringify(value, (_, one: unknown) => (typeof one === 'number' ? String(one) : one))
const same = (one: unknown, other: unknown) => one === other || plain(one) === plain(other)

const hasParts = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null
/** Whether what the user has made of a field, or of a part of it that has parts itself, has given way to what came. */
function hasGivenWay(mine: unknown, known: unknown, came: unknown, now: unknown): boolean {
  if (now === came) return !same(mine, known) && !same(mine, now)
  if (!hasParts(mine) || !hasParts(known) || !hasParts(came) || !hasParts(now)) return false
  return Object.keys(now).some(
    part => hasParts(now[part]) && hasGivenWay(mine[part], known[part], came[part], now[part]),
  )
}

const whole: Merge<unknown> = (mine, known, came) => (same(mine, known) ? came : mine)

/** For a field of several parts that the user changes one by one. */
export const inParts =
  <Parts extends object>(merges: Merges<Parts> = {}): Merge<Parts> =>
  (mine, known, came) =>
    Object.fromEntries(
      (Object.keys({ ...came, ...mine }) as (keyof Parts)[]).map(name => [
        name,
        ((merges[name] ?? whole) as Merge<unknown>)(mine[name], known[name], came[name]),
      ]),
    ) as Parts

/** For parts that mean something else once `kind` is another one: then they go together. */
export const inPartsOf =
  <Parts extends object>(kind: keyof Parts, merges: Merges<Parts> = {}): Merge<Parts> =>
  (mine, known, came) => {
    const isMineTurned = !same(mine[kind], known[kind])
    if (!isMineTurned && same(came[kind], known[kind])) return inParts(merges)(mine, known, came)
    return isMineTurned ? mine : came
  }

/** For ids that belong together in no order, such as machines: what one adds or takes out leaves alone what others do. */
export function byMembers<Id extends string | number>(
  mine: readonly Id[],
  known: readonly Id[],
  came: readonly Id[],
): readonly Id[] {
  const isIn = (ids: readonly Id[]) => {
    const all = new Set(ids.map(String))
    return (id: Id) => all.has(String(id))
  }
  const [isMine, wasKnown, hasCome] = [isIn(mine), isIn(known), isIn(came)]
  return [...came.filter(id => isMine(id) || !wasKnown(id)), ...mine.filter(id => !wasKnown(id) && !hasCome(id))]
}

/** For rows that the user adds, changes and takes out one by one, told apart by `idOf`. */
export const byRows =
  <Row extends object>(idOf: (row: Row) => string, merge: Merge<Row> = inParts<Row>()): Merge<readonly Row[]> =>
  (mine, known, came) => {
    const rowsOf = (rows: readonly Row[]) => new Map(rows.map(row => [idOf(row), row]))
    const [myRows, knownRows, cameRows] = [rowsOf(mine), rowsOf(known), rowsOf(came)]
    return byMembers([...myRows.keys()], [...knownRows.keys()], [...cameRows.keys()]).map(id => {
      const [my, old, other] = [myRows.get(id), knownRows.get(id), cameRows.get(id)]
      return my && old && other ? merge(my, old, other) : (my ?? other)!
    })
  }

/**
 * What a form holds. The fields come and go in `values`; what the page knows or has read is handed in by `take`, and leaves
 * alone what the user has changed since. A field is as small as what he changes at once; `merges` names those that aren't.
 */
export function useForm<Fields extends object>(blank: Fields, merges: Merges<Fields> = {}) {
  const values = reactive(deepClone(blank)) as Fields
  const known: Fields = deepClone(blank)
  type Value = Fields[keyof Fields]
  const merged = (name: keyof Fields, came: Value): Value =>
    ((merges[name] ?? whole) as Merge<Value>)(toRaw(values)[name], known[name], came)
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
        const mine = toRaw(values)[name]
        const now = merged(name, value)
        if (hasGivenWay(mine, known[name], value, now)) isTakenBack.value = true
        if (now !== mine) values[name] = deepClone(now)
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
