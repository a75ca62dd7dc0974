// Builds the answers of most paths from a table's name. `sent` is the request's field with the id or ids.
import { sameId } from '../src/domain/records'
import { matchesSearch } from '../src/domain/search'
import { ids, list, ok, page, refuse, type Answers, type Context } from './answer'
import { sell } from './records/sales'
import { knownFields, type RecordOf, type Row } from './table'
import { tables, type World } from './world'

type Name = keyof typeof tables
type RowOf<N extends Name> = RecordOf<(typeof tables)[N]>
type Answer = Answers[string]

function rowsOf<N extends Name>(world: World, name: N): RowOf<N>[] {
  if (name === 'orders') sell(world)
  return (world[name] ?? []) as RowOf<N>[]
}
const gone = () => refuse('This record doesn’t exist')

/** The search text. Paths have different field names for it. */
const keywordOf = ({ fields }: Context) => fields.keyword ?? fields.keywords ?? fields.search ?? fields.wd ?? ''
const holds = (row: Row, keyword: string) =>
  Object.values(row).some(value => ['string', 'number'].includes(typeof value) && matchesSearch(value, keyword))

interface Listing<T> {
  keep?: (row: T, context: Context) => unknown
  /** Converts a record to the form that the path returns. */
  view?: (row: T, world: World) => object
  /** More fields beside `list`. */
  beside?: (world: World) => object
}
/** The matching records, not yet converted by `view`. */
export function found<N extends Name>(name: N, context: Context, { keep = () => true, view }: Listing<RowOf<N>>) {
  const keyword = keywordOf(context)
  const shown = (row: RowOf<N>) => (view?.(row, context.world) ?? row) as Row
  return rowsOf(context.world, name).filter(row => keep(row, context) && (!keyword || holds(shown(row), keyword)))
}

/** Replies with all matching records. */
export const whole =
  <N extends Name>(name: N, how: Listing<RowOf<N>> = {}): Answer =>
  context =>
    list(
      found(name, context, how).map(row => how.view?.(row, context.world) ?? row),
      how.beside?.(context.world),
    )

/** Replies with one page of the matching records, and the number of all. */
export const paged =
  <N extends Name>(name: N, how: Listing<RowOf<N>> & { size?: number } = {}): Answer =>
  context => {
    const rows = found(name, context, how)
    return list(
      page(rows, context, how.size).map(row => how.view?.(row, context.world) ?? row),
      { count: rows.length, ...how.beside?.(context.world) },
    )
  }

export const one =
  <N extends Name>(name: N, sent: string = tables[name].id, view?: Listing<RowOf<N>>['view']): Answer =>
  ({ fields, world }) => {
    const row = rowsOf(world, name).find(row => sameId((row as Row)[tables[name].id], fields[sent]))
    return row ? list(view?.(row, world) ?? row) : gone()
  }

/** Changes a record, or creates one if the id is missing or 0. `named` converts the names of the request's fields. */
export const save =
  <N extends Name>(name: N, { sent = tables[name].id as string, named = (field: string) => field } = {}): Answer =>
  ({ fields, world }) => {
    const { id, blank, make } = tables[name]
    const rows = world[name] as Row[]
    const given: Row = knownFields(blank, fields, named)
    const old = rows.find(row => sameId(row[id], fields[sent]))
    if (old) Object.assign(old, given, { [id]: old[id] })
    else if (Number(fields[sent])) return gone()
    else rows.unshift(make({ ...given, [id]: world.nextId++ }))
    return ok()
  }

export const remove =
  (name: Name, sent: string = tables[name].id): Answer =>
  ({ fields, world }) => {
    const rows = world[name] as Row[]
    const doomed = ids(fields[sent])
    const others = rows.filter(row => !doomed.includes(Number(row[tables[name].id])))
    if (others.length === rows.length) return gone()
    world[name] = others as never
    return ok()
  }

/** Changes one or more records. `to` returns the new values. */
export const change =
  <N extends Name>(name: N, sent: string, to: (fields: Record<string, string>) => Partial<RowOf<N>>): Answer =>
  ({ fields, world }) => {
    const chosen = ids(fields[sent])
    const rows = rowsOf(world, name).filter(row => chosen.includes(Number((row as Row)[tables[name].id])))
    for (const row of rows) Object.assign(row, to(fields))
    return rows.length ? ok() : gone()
  }
