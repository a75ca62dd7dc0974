import type { FileStore } from './files'
import type { Singles } from './records/account'
import type { World } from './world'

/** What a request asks, with everything an answer may want to know. */
export interface Ask {
  path: string
  /** Where the server is reached. */
  origin: string
  /** The fields, all as texts; those of a JSON body as they came. */
  fields: Record<string, string>
  json: Record<string, unknown>
  /** The uploaded file, if any. */
  file?: File
  world: World
  store: FileStore
  /** Who asks; undefined on the paths that need no token. */
  account: Account | undefined
}

/** Who can sign in: the session record that the app gets, and how the account is recognised. */
export interface Account {
  password: string
  /** Nobody gets in with it any more. */
  stopped?: boolean
  record: {
    agent_id: number
    staff_id: number
    identity: number
    account_id: number
    account_level: number
    rule_id: 0 | number[]
    show_title_set: number
    username: string
  }
}

/** The operator himself: no clerk, and nobody whom he has given an account. */
export const isOperator = ({ record }: Account): boolean => record.identity !== 2 && record.account_level <= 1

/** A reply envelope, or any other body that a path answers. */
export type Reply = object | string | Response
export type Answers = Record<string, (ask: Ask) => Reply | Promise<Reply>>

export const ok = (data: object = {}): Reply => ({ state: 1, msg: 'Done', data })
/** The records, or the one record, or the text that a page reads. */
export const list = (list: unknown, more: object = {}): Reply => ok({ list, ...more })
export const refuse = (msg: string, state = 0): Reply => ({ state, msg, data: {} })

/** The records of which the operator who asks has one each. */
export const own = ({ account, world }: Ask): Singles => world.singles[account!.record.agent_id]!

/** Rows of one page in no order, where the app has to put them into one. */
export const stirred = <T>(rows: readonly T[]): T[] =>
  Array.from({ length: Math.ceil(rows.length / 32) * 32 }, (_, n) => rows[n ^ 21]).filter(row => row !== undefined)

/** One page of rows: 20, or as many as the request asks for. */
export function page<T>(rows: readonly T[], { fields }: Ask, size = 20): T[] {
  const many = Number(fields.pagesize) || size
  const from = (Math.max(1, Number(fields.page) || 1) - 1) * many
  return rows.slice(from, from + many)
}

/** The ids in a text joined by commas; -1 and an empty text hold none. */
export const ids = (text = ''): number[] =>
  text
    .split(',')
    .filter(id => id && id !== '-1')
    .map(Number)

/** The values in a text joined by commas; an empty text holds none. */
export const parts = (text = ''): string[] => (text ? text.split(',') : [])
