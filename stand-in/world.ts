import type { Account } from './answer'

/** Everything that the stand-in remembers. It is plain data, so it can be written down as it is. */
export interface World {
  accounts: Account[]
  /** Token and the user name it was given to. */
  tokens: Record<string, string>
  /** Uploaded files by path; their bytes as Base64 text. */
  files: Record<string, { type: string; data: string }>
  nextId: number
}

export const menuIdsOfClerk = [8, 9, 10, 12, 142]

const account = (username: string, password: string, record: Partial<Account['record']> = {}): Account => ({
  password,
  record: {
    agent_id: 7,
    staff_id: 0,
    identity: 1,
    account_id: 0,
    account_level: 1,
    rule_id: 0,
    show_title_set: 1,
    username,
    ...record,
  },
})

export const makeWorld = (): World => ({
  accounts: [
    account('demo', 'secret1'),
    account('clerk', 'refill1', {
      identity: 2,
      staff_id: 31,
      account_id: 31,
      account_level: 2,
      rule_id: menuIdsOfClerk,
    }),
    account('office', 'desk123', { account_id: 12, account_level: 2, rule_id: [1, 2, 3, 8, 9, 10, 95, 116, 117] }),
    account('guest', 'guest12', { account_id: 13, account_level: 2, rule_id: 0 }),
  ],
  tokens: {},
  files: {},
  nextId: 1000,
})
