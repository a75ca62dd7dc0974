import { isRecord } from '@/domain/records'

const decode = (text: string): string => {
  try {
    return decodeURIComponent(text.replace(/\+/g, ' '))
  } catch {
    return text // what can't be decoded was never encoded
  }
}

export type PageQuery = Record<string, string | number | boolean | object | null | undefined>

/** The fields of a query text. Empty pairs ("a=1&&b=2") are skipped; of a repeated name the last one holds. */
export function readQuery(text: string): Record<string, string> {
  const fields: Record<string, string> = {}
  for (const pair of text.split('&')) {
    const [, name, value] = /^([^=]*)=?([^]*)$/.exec(pair)!
    if (name) fields[decode(name)] = decode(value!)
  }
  return fields
}

/** The query text of an address: records and lists travel as JSON text, fields without a value stay at home. */
export const writeQuery = (fields: PageQuery): string =>
  Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => {
      const text = typeof value === 'object' ? JSON.stringify(value) : String(value)
      return `${encodeURIComponent(name)}=${encodeURIComponent(text)}`
    })
    .join('&')

/** What a page reads of its own address. A missing field, or one of the wrong kind, is undefined. */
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

  /** A record that travelled as JSON text. */
  json<T extends object>(name: string): T | undefined {
    const value = this.parsed(name)
    return isRecord(value) ? (value as T) : undefined
  }

  /** A list that travelled as JSON text; its gaps are left out. */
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
