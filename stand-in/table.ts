export type Row = Record<string, unknown>

/** The id field of a table, and a record of default values. */
export interface Table<T extends Row> {
  id: keyof T & string
  blank: T
  /** Creates a record. `given` overrides the default values and the new id. */
  make: (given?: Partial<T>) => T
}
export type RecordOf<T> = T extends Table<infer One> ? One : never

/** `more` adds fields that depend on the id. */
export function table<T extends Row>(id: keyof T & string, blank: T, more?: (id: number) => Partial<T>): Table<T> {
  let last = 0
  const make = (given: Partial<T> = {}) => {
    const own = (given[id] as number | undefined) ?? ++last
    return { ...blank, [id]: own, ...more?.(own), ...given }
  }
  return { id, blank, make }
}

/** An invalid field in a request. The stand-in refuses the request with the error's message. */
export class InvalidField extends Error {}

/** The request's fields that `blank` has, as numbers where `blank` has numbers. `named` converts their names. */
export function knownFields<T extends Row>(blank: T, fields: Record<string, string>, named = (name: string) => name) {
  const changes: Row = {}
  for (const [sent, value] of Object.entries(fields)) {
    const name = named(sent)
    if (!(name in blank)) continue
    const isNumber = typeof blank[name] === 'number'
    if (isNumber && Number.isNaN(Number(value))) throw new InvalidField(`${sent}: "${value}" is not one number`)
    changes[name] = isNumber ? Number(value) : value
  }
  return changes as Partial<T>
}
