import { agent, getAgent, setAgent } from './agent'
import { store } from './store'

const clearings = new Set<() => void>()

/** Registers a function that clears an account's data outside of pages. It runs at sign-out, and when another account signs in. */
export const onSessionEnd = (forget: () => void): void => void clearings.add(forget)

/**
 * Removes the token from the session and, unless another tab has stored a newer session, from the stored record. The other data
 * stays, in case the account signs in again.
 */
export function expireSession(): void {
  const [kept, { token }] = [getAgent(), agent.agent_info]
  if (kept.token && kept.token === token) setAgent({ ...kept, token: '' })
  agent.agent_info = { ...agent.agent_info, token: '' }
}

/** Aborts the previous account's reads, and clears its data. */
export function clearAccountData(): void {
  store.cancelRequest()
  clearings.forEach(forget => forget())
}

export function endSession(): void {
  expireSession()
  clearAccountData()
}
