import { accountKey, agent, ownRecord, storedRecord, type SessionRecord } from './agent'
import { tabMemory } from '@/platform/storage'
import { openCipher } from './cipher'
import { store } from './store'

/** Signs an account in on this tab. */
export function beginSession(record: SessionRecord): void {
  const { account_level = 1, identity, account_id, rule_id = [] } = record
  agent.agent_info = { ...record, identity: account_level === 4 ? 4 : identity, account_id: account_id || 0 }
  tabMemory.write('account', accountKey())
  store.setAccountLevel(account_level)
  store.pushRuleIds(rule_id)
}

/** Resumes the stored session, if any. */
export async function resumeSession(): Promise<void> {
  if (!storedRecord.read()) return // saves loading the cipher on a first visit
  await openCipher()
  const record = ownRecord()
  if (record.token) beginSession(record)
}
