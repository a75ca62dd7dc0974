import { idText, type IdOf } from './rowIds'

export interface Joined<T> {
  /** How to recognise the last page. 'empty': it has no rows; 'count': it completes the total; a number: it has fewer rows. */
  endsOn: 'empty' | 'count' | number
  /** The server's id of a row. Reveals duplicates: a new row pushes a loaded one to the next page. */
  idOf?: IdOf<T> | undefined
}

/**
 * Joins the pages of a list, without duplicates. `add` returns whether the list ends with this page. It also ends if more than
 * `mostBarren` successive pages bring no new row: a server without paging always returns the same rows.
 */
export function joinPages<T>({ endsOn, idOf }: Joined<T>, mostBarren = 0) {
  const rows: T[] = []
  const known = new Set<string>()
  let barren = 0
  const isNew = (key: string) => !known.has(key) && Boolean(known.add(key))

  function add(page: readonly T[], count = 0): boolean {
    // Two equal rows without ids may be two records. A whole page that equals an earlier one is a repeated reply.
    if (!page.some(row => idText(row, idOf)) && !isNew(JSON.stringify(page))) return true
    const before = rows.length
    for (const row of page) {
      const id = idText(row, idOf)
      if (!id || isNew(id)) rows.push(row)
    }
    barren = rows.length > before ? 0 : barren + 1
    if (!page.length || barren > mostBarren) return true
    return endsOn === 'count' ? rows.length >= count : endsOn !== 'empty' && page.length < endsOn
  }
  return { rows, add }
}
