// A server operation in one line: its path, its fields in the order in which they travel, how its reply is read.
// In the field line `name` comes from the caller, `name?` too but may be left out, `name=value` has a default, `name:value`
// is fixed. `agent_id` and `add_id` are the signed-in operator's when they are left out; `agent_id!` has to be given.
import { baseUrl } from '@/deployment'
import { isRecord } from '@/domain/records'
import { t } from '@/language'
import { agent } from '@/session/agent'
import { type Certain, isNothing, putNamesRight, putRight, recordsOf, textOf } from './oddReplies'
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
/** What a caller has to give for a field line. */
export type Fields<Line extends string> = Line extends ''
  ? object
  : { [Name in Needed<Words<Line>> & string]: Value } & { [Name in Optional<Words<Line>> & string]?: Value }

/**
 * What a page gets back; an operation never rejects. `value` exists only after `ok`. `lost` says that nothing was decided:
 * no reply came, what came is no reply of this operation, or the session has ended (which the user has been told).
 */
export type Answer<T> = {
  /** The envelope's state; missing when the reply has no envelope. */
  state?: number
  /** The server's own words, empty when it said nothing. */
  msg: string
  http?: number
  body: unknown
  lost?: /** Given up before anything was asked or changed. */ 'aborted' | 'failed' | 'signed out'
  /** What was asked for is not there, or no longer. */
  isGone?: true
} & ({ ok: true; value: T } | { ok: false })

/** A reply's body as it came: nothing in it is certain. */
interface Body {
  data?: Record<string, unknown> | null
}
export interface Reader<T> {
  /** Null says that what was asked for is not there. Throws, or gives undefined, at what is no reply of this operation. */
  from: (body: Body) => T | null | undefined
  /** The reply needs no envelope: without one HTTP status 200 is success. */
  bare?: boolean
}
/** Fields that the operation does not know do not compile: a misspelt filter would ask for everything. */
type Exact<Given, Known> = Given & { [Name in Exclude<keyof Given, keyof Known>]: never }
export type Operation<Line extends string, T> = <Given extends Fields<Line>>(
  ...fields: object extends Fields<Line> ? [Exact<Given, Fields<Line>>?] : [Exact<Given, Fields<Line>>]
) => Promise<Answer<T>>

/** The fields of a line in its order, filled from what the caller gave. */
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

/** Judges a reply: by the envelope's `state`, or for a body that may come without one by the HTTP status. */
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
  const signedOut = statusCode === undefined || Number(record.status) === 1003
  const good = read?.bare && !('state' in record) ? statusCode === 200 && !signedOut : state === 1
  if (!good) {
    if (signedOut) return { ...refused, lost: 'signed out' }
    // A proxy may answer with JSON of its own: only the server's `state` says that it has decided.
    // What a hidden reply says (status 0) nobody knows.
    const isDecided = 'state' in answer || (read?.bare && !('state' in record) && statusCode !== 0)
    return isDecided ? refused : { ...refused, lost: 'failed' }
  }
  if (!read) return { ...answer, ok: true, value: undefined as T }
  try {
    putNamesRight(body)
    const value = read.from(body as Body)
    if (value === null) return { ...refused, state: 0, msg: '', isGone: true } // its words speak of a success
    if (value !== undefined) return { ...answer, ok: true, value }
  } catch {
    // Falls through: a reply of the wrong shape is as good as none.
  }
  return { ...refused, lost: 'failed' }
}

/** Why nothing was decided, in words: there is no connection, or what answers is not the platform. */
export const whyLost = ({ http }: { http?: number }): string =>
  t(http === undefined ? 'own.request.failed' : 'own.request.unusable')

/**
 * Called before something is sent. What it gives tells afterwards whether that never left the phone: it had no network then and
 * has none now, or did not reach the server.
 */
export function heldBack(): (answer: Answer<unknown>) => boolean {
  const isOffline = !navigator.onLine
  return ({ lost, http }) =>
    lost === 'aborted' || (isOffline && !navigator.onLine && lost === 'failed' && http === undefined)
}

/** Turns an exchange that may fail into an answer. */
export async function answered<T>(exchange: Promise<HttpResult>, read?: Reader<T>): Promise<Answer<T>> {
  try {
    return judge(await exchange, read)
  } catch (error) {
    const aborted = error instanceof DOMException && error.name === 'AbortError'
    return { ok: false, msg: '', body: undefined, lost: aborted ? 'aborted' : 'failed' }
  }
}

/** What came, in another form; what did not come stays away. */
export const mapped = <T, Shape>(answer: Answer<T>, to: (value: T) => Shape): Answer<Shape> =>
  answer.ok ? { ...answer, value: to(answer.value) } : answer

type Options = Pick<RequestDescription, 'https'>

/**
 * "Nothing there" (state 0) as what it stands for, for a page that goes on with it. The server also refuses so: where the page
 * `hadSome`, it stays a refusal, or a save of the whole would delete what could not be read once more.
 */
export async function orNone<T>(asked: Promise<Answer<T>>, none: NoInfer<T>, hadSome = false): Promise<Answer<T>> {
  const answer = await asked
  return !answer.ok && answer.state === 0 && !hadSome ? { ...answer, ok: true, value: none } : answer
}

/** The same of any refusal, for a page on which the user can go on without what was asked for. */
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

/** Changes something on the server: it is never given up, its outcome has to be told, and only the user sends it again. */
export const post = via('POST')
/**
 * Changes it, too, but says what holds from then on: when it comes twice it does no more, so the browser may send it again. What a
 * server may refuse the second time, such as a deletion, is none of these: it would be told as refused though it was done.
 */
export const put = via('POST', { again: true })
/** Only reads. */
export const read = via('POST', { reads: true })
/** Only reads, too. */
export const get = via('GET', { reads: true })

// A server that has nothing says so in many ways (`isNothing`), in `list` or in `data`. Each reader knows what that means: no
// rows, an empty form, no sales, or that the record is not there. What else is certain of a record stands in its fields.

/** What lies in `list` of `data`, if anything does. */
function found({ data }: Body): unknown {
  if (isNothing(data)) return undefined
  if (!isRecord(data)) throw new TypeError('no data')
  return data.list
}

/** The records in `list` of `data`; nothing there is no rows. */
export const list = <T extends object>(...fields: Certain<T>[]): Reader<T[]> => ({
  from(body) {
    const rows = found(body)
    if (isNothing(rows)) return []
    return Array.isArray(rows) ? recordsOf<T>(rows).map(row => putRight(row, fields)) : undefined
  },
})
/** One page of records, and how many there are in all. */
export const page = <T extends object>(...fields: Certain<T>[]): Reader<{ rows: T[]; count: number }> =>
  shaped(listWith<T, { count?: unknown }>(), ({ rows, count }) => ({
    rows: rows.map(row => putRight(row, fields)),
    count: Number(count) || 0,
  }))
/** The records in `list` of `data`, with what else stands beside them. */
export const listWith = <T extends object, Beside extends object>(
  ...beside: Certain<Beside>[]
): Reader<{ rows: T[] } & Partial<Beside>> => ({
  from(body) {
    const rows = list<T>().from(body)
    return rows && { ...putRight({ ...body.data } as Beside, beside), rows }
  },
})
/** One record in `list` of `data`; nothing there says that it is gone. */
export const one = <T extends object>(...fields: Certain<T>[]): Reader<T> => ({
  from(body) {
    const record = found(body)
    if (isNothing(record)) return null
    return isRecord(record) ? putRight(record as T, fields) : undefined
  },
})
/** What somebody has filled in so far, in `list` of `data`; nothing there is an empty form. */
export const form = <T extends object>(...fields: Certain<T>[]): Reader<Partial<T>> => ({
  from: body => (isNothing(found(body)) ? putRight({} as T, fields) : one<T>(...fields).from(body)),
})
/** What was counted, in `list` of `data`; nothing there is no sales. */
export const counted = <T extends object>(...fields: Certain<T>[]): Reader<T> => form<T>(...fields) as Reader<T>
/** A text in `list` of `data`: the path of a stored file, a link. */
export const text = (): Reader<string> => ({
  from(body) {
    const text = found(body)
    return typeof text === 'string' && text ? text : undefined
  },
})
/** The texts in `list` of `data`, each at its place; they may also come joined by commas. Nothing there is none. */
export const texts = (): Reader<string[]> => ({
  from(body) {
    const texts = found(body)
    if (isNothing(texts)) return []
    return typeof texts === 'string' ? texts.split(',') : Array.isArray(texts) ? texts.map(textOf) : undefined
  },
})
/** What another reader finds in `list` of `data`, in `data` itself. */
export const inData = <T>(reader: Reader<T>): Reader<T> => ({
  ...reader,
  from: ({ data }) => reader.from({ data: { list: data } }),
})
/** One record that is `data` itself. */
export const data = <T extends object>(...fields: Certain<T>[]): Reader<T> => inData(one<T>(...fields))
/** The records in `data` itself; some servers put them, or that there are none, into its `list` all the same. */
export const rows = <T extends object>(...fields: Certain<T>[]): Reader<T[]> => ({
  from: body =>
    (isRecord(body.data) && 'list' in body.data ? list<T>(...fields) : inData(list<T>(...fields))).from(body),
})
/** The whole address of an exported file. Without one there was nothing to export. */
export const link = (): Reader<string> => ({
  from: ({ data }) => {
    if (data?.url && typeof data.url === 'string') return baseUrl + data.url
    return data?.list && typeof data.list === 'string' ? data.list : null
  },
})
/** A reply without the envelope, judged by its HTTP status. */
export const bare = <T extends object>(...fields: Certain<T>[]): Reader<T> => ({
  from: body => (isRecord(body) || Array.isArray(body) ? putRight(body as T, fields) : undefined),
  bare: true,
})
/** What another reader gives, in the form that pages need. */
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
