import { agent, getAgent, setAgent } from './agent'
import { store } from './store'

const clearings = new Set<() => void>()

/**
 * Registers a function that runs when the account signs out or another one signs in. It clears account data that is held outside a
 * page.
 */
export const onSessionEnd = (forget: () => void): void => void clearings.add(forget)

/**
 * Drops the expired token. The rest stays, in case the same account signs in again. A newer session that another tab has stored
 * stays, too.
 */
export function expireSession(): void {
  const [kept, { token }] = [getAgent(), agent.agent_info]
  if (kept.token && kept.token === token) setAgent({ ...kept, token: '' })
  agent.agent_info = { ...agent.agent_info, token: '' }
}

/** Aborts the last account's requests, and clears its data. */
export function clearAccountData(): void {
  store.cancelRequest()
  clearings.forEach(forget => forget())
}

export function endSession(): void {
  expireSession()
  clearAccountData()
}
