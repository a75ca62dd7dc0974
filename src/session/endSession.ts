import { agent, getAgent, setAgent } from './agent'
import { store } from './store'

const clearings = new Set<() => void>()

/** Has something that was read or chosen for the signed-in account forgotten when its session ends. */
export const onSessionEnd = (forget: () => void): void => void clearings.add(forget)

/**
 * Nothing more is sent with this token, which the server no longer knows. What was read and typed stays for the same account,
 * and so do user name, `sign_out` and the rest for the sign-in page. Another tab may have stored a newer session: that one stays.
 */
export function expireSession(): void {
  const [kept, { token }] = [getAgent(), agent.agent_info]
  if (kept.token && kept.token === token) setAgent({ ...kept, token: '' })
  agent.agent_info = { ...agent.agent_info, token: '' }
}

/** What was asked and read for the last account is no longer wanted. */
export function forgetAccount(): void {
  store.cancelRequest()
  clearings.forEach(forget => forget())
}

export function endSession(): void {
  expireSession()
  forgetAccount()
}
