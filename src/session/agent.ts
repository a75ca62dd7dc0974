import { reactive } from 'vue'
import { stored, tabMemory } from '@/platform/storage'
import { decrypt, encrypt } from './cipher'

/** The signed-in account as the server returned it, with what the app needs for its next start. Never holds the password. */
export interface SessionRecord {
  agent_id?: number | string
  staff_id?: number | string
  /** 1 operator or his sub-account, 2 clerk. `beginSession` sets 4 if `account_level` is 4. */
  identity?: number
  /** 0: the main account. */
  account_id?: number | string
  /** 1 main account, higher: sub-account. */
  account_level?: number
  token?: string
  /** 0: users can't change the title on machines' screens. */
  show_title_set?: number
  /** The ids of the granted menu nodes. 0 means all for the main account, none for others. */
  rule_id?: number | number[]
  username?: string
  /** The operator's account on the messaging platform. Signing in with a password doesn't return it. */
  sessionId?: { openid?: string; session_key?: string }
  /** 1: the sign-in page signs in automatically. 0: the user has signed out. */
  sign_out?: number
  avatarUrl?: string
}

/** An account on the messaging platform that can receive payouts. */
export interface PayoutAccount {
  openid: string
  name: string
  avatar: string
}

export const storedRecord = stored<string>('agent')
const storedLanguage = stored<number>('lang')

/** The stored session record. Empty if missing or unreadable. */
export function getAgent(): SessionRecord {
  const kept = storedRecord.read()
  if (!kept) return {}
  try {
    const record: unknown = JSON.parse(decrypt(kept))
    return typeof record === 'object' && record !== null ? record : {}
  } catch {
    return {}
  }
}

/** Stores a session record, encrypted, for the next start. */
export function setAgent(record?: SessionRecord): void {
  if (!record) return
  const text = encrypt(JSON.stringify(record))
  storedRecord.write(text)
  if (storedRecord.read() !== text) storedRecord.remove() // a full storage would keep the previous account
}

const noAccount = (): PayoutAccount => ({ openid: '', name: '', avatar: '' })

/** The current session: account, language and payout accounts. */
export const agent = reactive({
  language: storedLanguage.read() ?? 0,
  agent_info: {} as SessionRecord,
  /** The payout accounts for children's cars and for weighing cabinets. */
  car_refund_info: noAccount(),
  weight_refund_info: noAccount(),

  /** Stores the language's code. The caller loads its texts. */
  setLanguage(code: number) {
    storedLanguage.write(code)
    agent.language = code
  },
  /** Stores a record for the next start, without changing the current session. */
  setAgentInfo: setAgent,
  setCarRefundOpenid(openid: string, name = '', avatar = '') {
    agent.car_refund_info = { openid, name, avatar }
  },
  setWeightRefundOpenid(openid: string, name = '', avatar = '') {
    agent.weight_refund_info = { openid, name, avatar }
  },
  forgetPayoutAccounts() {
    agent.car_refund_info = noAccount()
    agent.weight_refund_info = noAccount()
  },
})

/** Identifies an account. A clerk may have the same `agent_id` and `account_id` as his operator. */
export const accountKey = ({ agent_id, account_id, staff_id }: SessionRecord = agent.agent_info): string =>
  [agent_id, account_id || 0, staff_id || 0].join('/')

/** The stored session record. Empty if another tab has stored another account's. */
export function ownRecord(): SessionRecord {
  const kept = getAgent()
  return (tabMemory.read('account') || accountKey(kept)) === accountKey(kept) ? kept : {}
}
