import type { FileStore } from './files'
import type { Singles } from './records/account'
import type { World } from './world'

/** A parsed request and its context. */
export interface Context {
  path: string
  origin: string
  /** The fields of the query or the body, all as texts. */
  fields: Record<string, string>
  /** The body if it is JSON, otherwise {}. */
  json: Record<string, unknown>
  file?: File
  /** All records of the stand-in. */
  world: World
  store: FileStore
  /** Undefined only on paths that need no token. */
  account: Account | undefined
}

/** `record` is what the app gets on sign-in. */
export interface Account {
  password: string
  /** Can neither sign in nor use its open sessions. */
  stopped?: boolean
  record: {
    agent_id: number
    /** 0 except for clerks. */
    staff_id: number
    /** 2: a clerk. */
    identity: number
    account_id: number
    /** 1: the operator's own account. */
    account_level: number
    /** The permissions. 0: all for the operator's own account, none for others. */
    rule_id: 0 | number[]
    /** 0: can't change the titles that machines display. */
    show_title_set: number
    username: string
  }
}

/** Whether this is the operator's own account. */
export const isOperator = ({ record }: Account): boolean => record.identity !== 2 && record.account_level <= 1

export type Reply = object | string | Response
export type Answers = Record<string, (context: Context) => Reply | Promise<Reply>>

export const ok = (data: object = {}): Reply => ({ state: 1, msg: 'Done', data })
/** The server uses `list` even for a single record or a text. */
export const list = (list: unknown, more: object = {}): Reply => ok({ list, ...more })
export const refuse = (msg: string, state = 0): Reply => ({ state, msg, data: {} })

/** The signed-in operator's profile, payment registrations and referral rewards. */
export const singlesOf = ({ account, world }: Context): Singles => world.singles[account!.record.agent_id]!

/** Shuffles rows in a fixed way, for lists that the app has to sort. */
export const stirred = <T>(rows: readonly T[]): T[] =>
  Array.from({ length: Math.ceil(rows.length / 32) * 32 }, (_, n) => rows[n ^ 21]).filter(row => row !== undefined)

/** The requested page of rows. `size` applies if the request has no `pagesize`. */
export function page<T>(rows: readonly T[], { fields }: Context, size = 20): T[] {
  const many = Number(fields.pagesize) || size
  const from = (Math.max(1, Number(fields.page) || 1) - 1) * many
  return rows.slice(from, from + many)
}

/** Parses ids joined by commas. -1 and an empty text mean none. */
export const ids = (text = ''): number[] =>
  text
    .split(',')
    .filter(id => id && id !== '-1')
    .map(Number)

export const parts = (text = ''): string[] => (text ? text.split(',') : [])
