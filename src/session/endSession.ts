import { agent, getAgent, setAgent } from './agent'
import { store } from './store'

const clearings = new Set<() => void>()

/** Has something that was read or chosen for the signed-in account forgotten when its session ends. */
export const onSessionEnd = (forget: () => void): void => void clearings.add(forget)

/**
 * Ends the session of this token: nothing more is asked or opened with it, and what was read for its account is forgotten.
 * User name, `sign_out` and the rest stay for the sign-in page. Another tab may have stored a newer session: that one stays.
 */
export function endSession(token = agent.agent_info.token): void {
  const kept = getAgent()
  if (kept.token && kept.token === token) setAgent({ ...kept, token: '' })
  if (agent.agent_info.token !== token) return
  agent.agent_info = { ...agent.agent_info, token: '' }
  store.cancelRequest()
  clearings.forEach(forget => forget())
}
