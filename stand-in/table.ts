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

/** The sent fields that a record knows, as numbers where it holds numbers. */
export const known = <T extends Row>(blank: T, fields: Record<string, string>, named = (name: string) => name) =>
  Object.fromEntries(
    Object.entries(fields).flatMap(([sent, value]) => {
      const name = named(sent)
      return name in blank ? [[name, typeof blank[name] === 'number' ? Number(value) : value]] : []
    }),
  ) as Partial<T>
