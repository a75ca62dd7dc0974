export type Row = Record<string, unknown>

/** What a table's records look like: the field that holds the id, and a record with nothing special about it. */
export interface Table<T extends Row> {
  id: keyof T & string
  blank: T
  /** Gives a record; what is not given is ordinary, the id is a new one. */
  make: (given?: Partial<T>) => T
}
export type RecordOf<T> = T extends Table<infer One> ? One : never

/** `more` fills in fields that follow from the id. */
export function table<T extends Row>(id: keyof T & string, blank: T, more?: (id: number) => Partial<T>): Table<T> {
  let last = 0
  const make = (given: Partial<T> = {}) => {
    const own = (given[id] as number | undefined) ?? ++last
    return { ...blank, [id]: own, ...more?.(own), ...given }
  }
  return { id, blank, make }
}

/** A request whose field can't be kept; the stand-in refuses it by these words. */
export class Unfit extends Error {}

/** The sent fields that a record knows, as numbers where it holds numbers. */
export function known<T extends Row>(blank: T, fields: Record<string, string>, named = (name: string) => name) {
  const changes: Row = {}
  for (const [sent, value] of Object.entries(fields)) {
    const name = named(sent)
    if (!(name in blank)) continue
    const isNumber = typeof blank[name] === 'number'
    if (isNumber && Number.isNaN(Number(value))) throw new Unfit(`${sent}: "${value}" is not one number`)
    changes[name] = isNumber ? Number(value) : value
  }
  return changes as Partial<T>
}
