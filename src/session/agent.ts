import { reactive } from 'vue'
import { stored, tabMemory } from '@/platform/storage'
import { decrypt, encrypt } from './cipher'

/** Who is signed in, as the server returned it, with what the app adds for its next start. Never the password. */
export interface SessionRecord {
  agent_id?: number | string
  staff_id?: number | string
  /** 1 operator, 2 replenishment clerk, 4 an account of level 4. */
  identity?: number
  /** 0 for the main account. */
  account_id?: number | string
  /** 1 main account, above 1 sub-account. */
  account_level?: number
  token?: string
  /** 0 locks the title that machines show. */
  show_title_set?: number
  /** 0, or the granted menu ids. */
  rule_id?: number | number[]
  username?: string
  /** The operator's account on the messaging platform. The app's own sign-in doesn't bring it. */
  sessionId?: { openid?: string; session_key?: string }
  /** 1: the sign-in page signs in by itself. */
  sign_out?: number
  avatarUrl?: string
}

export interface PayoutAccount {
  openid: string
  name: string
  avatar: string
}

export const storedRecord = stored<string>('agent')
const storedLanguage = stored<number>('lang')

/** The stored session record; empty when there is none, or none that can be read. */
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

/** Keeps a session record, enciphered, for the next start. */
export function setAgent(record?: SessionRecord): void {
  if (!record) return
  const text = encrypt(JSON.stringify(record))
  storedRecord.write(text)
  if (storedRecord.read() !== text) storedRecord.remove() // or the account before this one would be there at the next start
}

const noAccount = (): PayoutAccount => ({ openid: '', name: '', avatar: '' })

/** The session of this run: who is signed in, the language, and the payout accounts that a mini-program handed back. */
export const agent = reactive({
  language: storedLanguage.read() ?? 0,
  agent_info: {} as SessionRecord,
  car_refund_info: noAccount(),
  weight_refund_info: noAccount(),

  /** Keeps the language's code; the caller switches the texts. */
  setLanguage(code: number) {
    storedLanguage.write(code)
    agent.language = code
  },
  /** Stores a record for the next start; the session of this run stays as it is. */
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

/** Tells one account from another: a clerk may have the ids of his operator. */
export const accountKey = ({ agent_id, account_id, staff_id }: SessionRecord = agent.agent_info): string =>
  [agent_id, account_id || 0, staff_id || 0].join('/')

/** The stored record; empty when another tab has put that of another account in its place. */
export function ownRecord(): SessionRecord {
  const kept = getAgent()
  return (tabMemory.read('account') || accountKey(kept)) === accountKey(kept) ? kept : {}
}
