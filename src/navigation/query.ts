import { isRecord } from '@/domain/records'

const decode = (text: string): string => {
  try {
    return decodeURIComponent(text.replace(/\+/g, ' '))
  } catch {
    return text // was never encoded, as in "50% off"
  }
}

export type PageQuery = Record<string, string | number | boolean | object | null | undefined>

/** Parses a query. If a name is repeated, the last value counts. */
export function readQuery(text: string): Record<string, string> {
  const fields: Record<string, string> = {}
  for (const pair of text.split('&')) {
    const [, name, value] = /^([^=]*)=?([^]*)$/.exec(pair)!
    if (name) fields[decode(name)] = decode(value!)
  }
  return fields
}

/** Formats a query. Records and lists become JSON. */
export const writeQuery = (fields: PageQuery): string =>
  Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => {
      const text = typeof value === 'object' ? JSON.stringify(value) : String(value)
      return `${encodeURIComponent(name)}=${encodeURIComponent(text)}`
    })
    .join('&')

/** Reads a page's query. A missing field, or one of the wrong type, is undefined. */
export class QueryReader {
  constructor(private readonly fields: Record<string, unknown>) {}

  text(name: string): string | undefined {
    const value = this.fields[name]
    return typeof value === 'string' ? value : undefined
  }

  number(name: string): number | undefined {
    const text = this.text(name)?.trim()
    const value = Number(text)
    return text && Number.isFinite(value) ? value : undefined
  }

  /** A record from JSON. */
  json<T extends object>(name: string): T | undefined {
    const value = this.parsed(name)
    return isRecord(value) ? (value as T) : undefined
  }

  /** A list from JSON, without nulls. */
  list<T>(name: string): T[] | undefined {
    const value = this.parsed(name)
    return Array.isArray(value) ? (value.filter(one => one !== null) as T[]) : undefined
  }

  private parsed(name: string): unknown {
    try {
      return JSON.parse(this.text(name) ?? '')
    } catch {
      return undefined
    }
  }
}
