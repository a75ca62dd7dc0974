// The answers that most paths share: each takes a table of the world and what differs.
import { sameId } from '../src/domain/records'
import { mentions } from '../src/domain/search'
import { ids, list, ok, page, refuse, type Answers, type Ask } from './answer'
import { sell } from './records/sales'
import { known, type RecordOf, type Row } from './table'
import { tables, type World } from './world'

type Name = keyof typeof tables
type RowOf<N extends Name> = RecordOf<(typeof tables)[N]>
type Answer = Answers[string]

function rowsOf<N extends Name>(world: World, name: N): RowOf<N>[] {
  if (name === 'orders') sell(world)
  return (world[name] ?? []) as RowOf<N>[]
}
const gone = () => refuse('This record doesn’t exist')

/** What the user searches for, under any of the names that the pages send it by. */
const keywordOf = ({ fields }: Ask) => fields.keyword ?? fields.keywords ?? fields.search ?? fields.wd ?? ''
/** Whether a text or a number of the record, as it is shown, holds what was searched for. */
const holds = (row: Row, keyword: string) =>
  Object.values(row).some(value => ['string', 'number'].includes(typeof value) && mentions(value, keyword))

interface Listing<T> {
  /** Which records belong to the answer. */
  keep?: (row: T, ask: Ask) => unknown
  /** A record as this path gives it. */
  view?: (row: T, world: World) => object
  /** What stands beside the records. */
  beside?: (world: World) => object
}
/** The records that are searched for, not yet as the path gives them. */
export function found<N extends Name>(name: N, ask: Ask, { keep = () => true, view }: Listing<RowOf<N>>) {
  const keyword = keywordOf(ask)
  const shown = (row: RowOf<N>) => (view?.(row, ask.world) ?? row) as Row
  return rowsOf(ask.world, name).filter(row => keep(row, ask) && (!keyword || holds(shown(row), keyword)))
}

/** Every record at once. */
export const whole =
  <N extends Name>(name: N, how: Listing<RowOf<N>> = {}): Answer =>
  ask =>
    list(
      found(name, ask, how).map(row => how.view?.(row, ask.world) ?? row),
      how.beside?.(ask.world),
    )

/** One page of records, and how many there are. */
export const paged =
  <N extends Name>(name: N, how: Listing<RowOf<N>> & { size?: number } = {}): Answer =>
  ask => {
    const rows = found(name, ask, how)
    return list(
      page(rows, ask, how.size).map(row => how.view?.(row, ask.world) ?? row),
      { count: rows.length, ...how.beside?.(ask.world) },
    )
  }

/** The record whose id comes in the field `sent`. */
export const one =
  <N extends Name>(name: N, sent: string = tables[name].id, view?: Listing<RowOf<N>>['view']): Answer =>
  ({ fields, world }) => {
    const row = rowsOf(world, name).find(row => sameId((row as Row)[tables[name].id], fields[sent]))
    return row ? list(view?.(row, world) ?? row) : gone()
  }

/** Changes the record whose id comes in the field `sent`; without an id, or with 0, there is a new one. */
export const save =
  <N extends Name>(name: N, { sent = tables[name].id as string, named = (field: string) => field } = {}): Answer =>
  ({ fields, world }) => {
    const { id, blank, make } = tables[name]
    const rows = world[name] as Row[]
    const given: Row = known(blank, fields, named)
    const old = rows.find(row => sameId(row[id], fields[sent]))
    if (old) Object.assign(old, given, { [id]: old[id] })
    else if (Number(fields[sent])) return gone()
    else rows.unshift(make({ ...given, [id]: world.nextId++ }))
    return ok()
  }

/** Drops the records whose ids come in the field `sent`. */
export const remove =
  (name: Name, sent: string = tables[name].id): Answer =>
  ({ fields, world }) => {
    const rows = world[name] as Row[]
    const doomed = ids(fields[sent])
    world[name] = rows.filter(row => !doomed.includes(Number(row[tables[name].id]))) as never
    return ok()
  }

/** Changes the records whose ids come in the field `sent`. */
export const change =
  <N extends Name>(name: N, sent: string, to: (fields: Record<string, string>) => Partial<RowOf<N>>): Answer =>
  ({ fields, world }) => {
    const chosen = ids(fields[sent])
    const rows = rowsOf(world, name).filter(row => chosen.includes(Number((row as Row)[tables[name].id])))
    for (const row of rows) Object.assign(row, to(fields))
    return rows.length ? ok() : gone()
  }
