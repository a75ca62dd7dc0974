// Declares a server operation in one line: its path, its fields, and a reader for the reply. Of the fields, `name` is required,
// `name?` is optional, `name=value` has a default, and `name:value` is fixed. `agent_id` and `add_id` default to the id of the
// signed-in operator, but `agent_id!` is required.
//
// Most replies have an envelope: `state` (1: success), the message `msg`, and the content `data`.
import { baseUrl } from '@/deployment'
import { isRecord } from '@/domain/records'
import { t } from '@/language'
import { agent } from '@/session/agent'
import { type FieldRules, isNothing, normaliseFields, normalise, recordsOf, textOf } from './oddReplies'
import { request, type HttpResult, type Method, type RequestDescription } from './request'

type Value = string | number | null | undefined
type Words<Line extends string, Seen = never> = Line extends `${infer Head} ${infer Rest}`
  ? Words<Rest, Seen | Head>
  : Seen | Line
type Operator = 'agent_id' | 'add_id'
type Needed<Word> = Word extends `${infer Name}!`
  ? Name
  : Word extends `${string}:${string}` | `${string}=${string}` | `${string}?` | Operator
    ? never
    : Word
type Optional<Word> = Word extends `${infer Name}=${string}` | `${infer Name}?`
  ? Name
  : Word extends Operator
    ? Word
    : never
/** The fields that a caller passes to an operation. `Line` is the text that declares them. */
export type Fields<Line extends string> = Line extends ''
  ? object
  : { [Name in Needed<Words<Line>> & string]: Value } & { [Name in Optional<Words<Line>> & string]?: Value }

/** The result of an operation, which never rejects. Unless `ok` or `lost`, the server has refused. */
export type Answer<T> = {
  /** The envelope's state; missing without an envelope. */
  state?: number
  /** The server's message, or ''. */
  msg: string
  http?: number
  body: unknown
  /**
   * 'failed': no usable reply, so a change may or may not have been made. 'aborted': a read was aborted, or a change wasn't sent,
   * since the server can't be reached. 'signed out': nothing was done, and the user has been told to sign in again.
   */
  lost?: 'aborted' | 'failed' | 'signed out'
  /** The record doesn't exist, or no longer. */
  isGone?: true
} & ({ ok: true; value: T } | { ok: false })

/** The body of a reply, not validated. */
interface Body {
  data?: Record<string, unknown> | null
}
export interface Reader<T> {
  /** Returns null if the record doesn't exist. Throws or returns undefined if the reply is malformed. */
  from: (body: Body) => T | null | undefined
  /** The reply needs no envelope: without one, HTTP status 200 is success. */
  bare?: boolean
}
/** Unknown fields don't compile: a misspelt filter would request everything. */
type Exact<Given, Known> = Given & { [Name in Exclude<keyof Given, keyof Known>]: never }
export type Operation<Line extends string, T> = <Given extends Fields<Line>>(
  ...fields: object extends Fields<Line> ? [Exact<Given, Fields<Line>>?] : [Exact<Given, Fields<Line>>]
) => Promise<Answer<T>>

/** Returns the fields that `line` declares, with the caller's values. */
function fill(line: string, given: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(
    line
      .split(' ')
      .filter(Boolean)
      .map(word => {
        const [, name = '', sign, value] = /^([^=:?!]+)([=:?!]?)(.*)$/.exec(word)!
        if (sign === ':') return [name, value]
        if (sign === '=') return [name, given[name] ?? value]
        const isOperator = word === 'agent_id' || word === 'add_id'
        return [name, given[name] === undefined && isOperator ? agent.agent_info.agent_id : given[name]]
      }),
  )
}

/** Turns a reply into an answer, by the envelope's `state` or, for a `bare` reader, by the HTTP status. */
export function judge<T>({ statusCode, data: body }: HttpResult, read?: Reader<T>): Answer<T> {
  const record = isRecord(body) ? body : {}
  const state = /^-?\d+$/.test(String(record.state)) ? Number(record.state) : undefined
  const answer = {
    ...(state !== undefined && { state }),
    ...(statusCode !== undefined && { http: statusCode }),
    msg: typeof record.msg === 'string' ? record.msg : '',
    body,
  }
  const refused = { ...answer, ok: false } as const
  // Without an HTTP status, nothing was sent, since the session had expired. 1003: the token has expired.
  const signedOut = statusCode === undefined || Number(record.status) === 1003
  const good = read?.bare && !('state' in record) ? statusCode === 200 && !signedOut : state === 1
  if (!good) {
    if (signedOut) return { ...refused, lost: 'signed out' }
    // A `state` proves that the server itself has refused: any other reply may come from a proxy. A `bare` reader has only the HTTP
    // status, which is 0 if the browser hides the reply.
    const isDecided = 'state' in answer || (read?.bare && !('state' in record) && statusCode !== 0)
    return isDecided ? refused : { ...refused, lost: 'failed' }
  }
  if (!read) return { ...answer, ok: true, value: undefined as T }
  try {
    normaliseFields(body)
    const value = read.from(body as Body)
    if (value === null) return { ...refused, state: 0, msg: '', isGone: true } // drops the server's `msg`, which reports a success
    if (value !== undefined) return { ...answer, ok: true, value }
  } catch {
    // A malformed reply counts as lost.
  }
  return { ...refused, lost: 'failed' }
}

/** The text for a lost reply: no connection, or an unusable reply. */
export const whyLost = ({ http }: { http?: number }): string =>
  t(http === undefined ? 'own.request.failed' : 'own.request.unusable')

/** Turns a request that may reject into an answer. */
export async function answered<T>(exchange: Promise<HttpResult>, read?: Reader<T>): Promise<Answer<T>> {
  try {
    return judge(await exchange, read)
  } catch (error) {
    const aborted = error instanceof DOMException && error.name === 'AbortError'
    return { ok: false, msg: '', body: undefined, lost: aborted ? 'aborted' : 'failed' }
  }
}

/** Converts the value of a successful answer. */
export const mapped = <T, Shape>(answer: Answer<T>, to: (value: T) => Shape): Answer<Shape> =>
  answer.ok ? { ...answer, value: to(answer.value) } : answer

type Options = Pick<RequestDescription, 'https'>

/**
 * Turns state 0, "nothing there", into a success with the value `none`. But state 0 may also be a refusal: if the page `hadSome`
 * data before, it stays a failure, since a save would delete that data.
 */
export async function orNone<T>(asked: Promise<Answer<T>>, none: NoInfer<T>, hadSome = false): Promise<Answer<T>> {
  const answer = await asked
  return !answer.ok && answer.state === 0 && !hadSome ? { ...answer, ok: true, value: none } : answer
}

/** Turns any refusal into a success with the value `instead`, for data that the page can do without. */
export async function orElse<T>(asked: Promise<Answer<T>>, instead: NoInfer<T>): Promise<Answer<T>> {
  const answer = await asked
  return answer.ok || answer.lost ? answer : { ...answer, ok: true, value: instead }
}

const via =
  (method: Method, kind: Pick<RequestDescription, 'reads' | 'again'> = {}) =>
  <const Line extends string, T = void>(
    path: string,
    line: Line,
    read?: Reader<T>,
    options?: Options,
  ): Operation<Line, T> =>
  (...[given]) =>
    answered(request({ url: path, method, data: fill(line, { ...given }), ...kind, ...options }), read)

/** A change, which is never resent automatically. */
export const post = via('POST')
/**
 * An idempotent change, which the browser may resend. Not for deletions: the server may refuse the second one, which would look
 * like a failure.
 */
export const put = via('POST', { again: true })
/** A request that changes nothing, so it may be aborted and repeated. */
export const read = via('POST', { reads: true })
/** Like `read`, but by GET. */
export const get = via('GET', { reads: true })

// The readers. Servers send "nothing" in many forms (see `isNothing`). Each reader knows what that means, such as no rows or a
// missing record. Its arguments are rules for the fields of a record.

/** Returns `data.list`. Undefined if `data` is empty. */
function listIn({ data }: Body): unknown {
  if (isNothing(data)) return undefined
  if (!isRecord(data)) throw new TypeError('no data')
  return data.list
}

/** The records in `data.list`. If that is empty, no rows. */
export const list = <T extends object>(...fields: FieldRules<T>[]): Reader<T[]> => ({
  from(body) {
    const rows = listIn(body)
    if (isNothing(rows)) return []
    return Array.isArray(rows) ? recordsOf<T>(rows).map(row => normalise(row, fields)) : undefined
  },
})
/** One page of records, with the total. */
export const page = <T extends object>(...fields: FieldRules<T>[]): Reader<{ rows: T[]; count: number }> =>
  shaped(listWith<T, { count?: unknown }>(), ({ rows, count }) => ({
    rows: rows.map(row => normalise(row, fields)),
    count: Number(count) || 0,
  }))
/** The records in `data.list`, with other fields of `data`. */
export const listWith = <T extends object, Beside extends object>(
  ...beside: FieldRules<Beside>[]
): Reader<{ rows: T[] } & Partial<Beside>> => ({
  from(body) {
    const rows = list<T>().from(body)
    return rows && { ...normalise({ ...body.data } as Beside, beside), rows }
  },
})
/** One record in `data.list`. If that is empty, the record doesn't exist. */
export const one = <T extends object>(...fields: FieldRules<T>[]): Reader<T> => ({
  from(body) {
    const record = listIn(body)
    if (isNothing(record)) return null
    return isRecord(record) ? normalise(record as T, fields) : undefined
  },
})
/** The fields that the user has filled in so far, in `data.list`. If that is empty, an empty form. */
export const form = <T extends object>(...fields: FieldRules<T>[]): Reader<Partial<T>> => ({
  from: body => (isNothing(listIn(body)) ? normalise({} as T, fields) : one<T>(...fields).from(body)),
})
/** Figures in `data.list`, such as totals. If that is empty, an empty record. */
export const figures = <T extends object>(...fields: FieldRules<T>[]): Reader<T> => form<T>(...fields) as Reader<T>
/** A text in `data.list`, such as the path of a stored file. */
export const text = (): Reader<string> => ({
  from(body) {
    const text = listIn(body)
    return typeof text === 'string' && text ? text : undefined
  },
})
/** The texts in `data.list`, which may be joined by commas. Empty ones stay, since positions matter. */
export const texts = (): Reader<string[]> => ({
  from(body) {
    const texts = listIn(body)
    if (isNothing(texts)) return []
    return typeof texts === 'string' ? texts.split(',') : Array.isArray(texts) ? texts.map(textOf) : undefined
  },
})
/** Applies a reader of `data.list` to `data` itself. */
export const inData = <T>(reader: Reader<T>): Reader<T> => ({
  ...reader,
  from: ({ data }) => reader.from({ data: { list: data } }),
})
/** One record in `data` itself. */
export const data = <T extends object>(...fields: FieldRules<T>[]): Reader<T> => inData(one<T>(...fields))
/** The records in `data` itself. Some servers put them into `data.list` instead. */
export const rows = <T extends object>(...fields: FieldRules<T>[]): Reader<T[]> => ({
  from: body =>
    (isRecord(body.data) && 'list' in body.data ? list<T>(...fields) : inData(list<T>(...fields))).from(body),
})
/** The full address of an exported file. Without one, there was nothing to export. */
export const link = (): Reader<string> => ({
  from: ({ data }) => {
    if (data?.url && typeof data.url === 'string') return baseUrl + data.url
    return data?.list && typeof data.list === 'string' ? data.list : null
  },
})
/** A reply without the envelope, judged by its HTTP status. */
export const bare = <T extends object>(...fields: FieldRules<T>[]): Reader<T> => ({
  from: body => (isRecord(body) || Array.isArray(body) ? normalise(body as T, fields) : undefined),
  bare: true,
})
/** Converts what another reader returns. */
export const shaped = <T extends object | string, Shape>(
  reader: Reader<T>,
  to: (value: T) => Shape | undefined,
): Reader<Shape> => ({
  ...reader,
  from: body => {
    const value = reader.from(body)
    return value === null || value === undefined ? value : to(value)
  },
})
