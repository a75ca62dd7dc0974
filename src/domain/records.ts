/** Copies a record or list with all records and lists in it. The copy shares dates and other objects. */
export function deepClone<T>(value: T): T {
  if (Array.isArray(value)) return value.map(deepClone) as T
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, deepClone(field)])) as T
}

/** Whether a value is a plain object: no list, date or null. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) return false
  const kind = Object.getPrototypeOf(value) as unknown
  return kind === Object.prototype || kind === null
}

/** Adds fields to a page's path, as its query. */
export const urlParam = (path: string, fields: Record<string, unknown>): string =>
  path +
  (path.includes('?') ? '&' : '?') +
  Object.entries(fields)
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value ?? ''))}`)
    .join('&')

/** Copies these fields of a record, as far as it has them. */
export const picked = <T extends object, Name extends keyof T & string>(
  record: T,
  names: readonly Name[],
): Pick<T, Name> =>
  Object.fromEntries(names.filter(name => name in record).map(name => [name, record[name]])) as Pick<T, Name>

/** Compares ids, which arrive as numbers or texts. */
export const sameId = (one: unknown, other: unknown): boolean => String(one) === String(other)

let pending: ReturnType<typeof setTimeout> | undefined

/**
 * Runs only the last call of a burst, once there has been no other for `quiet` ms. If `immediate`, runs only the first, at once.
 * The whole app shares one timer.
 */
export function debounce(operation: () => void, quiet = 500, immediate = false): void {
  const waiting = pending !== undefined
  clearTimeout(pending)
  pending = setTimeout(() => {
    pending = undefined
    if (!immediate) operation()
  }, quiet)
  if (immediate && !waiting) operation()
}
