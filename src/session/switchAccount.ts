import { getAgent, setAgent } from './agent'

/**
 * Lets the sign-in page wait for another account instead of signing in by itself. Gives whether it will: a full storage
 * keeps the record as it was.
 */
export function switchAccount(): boolean {
  const record = getAgent()
  if (Object.keys(record).length) setAgent({ ...record, sign_out: 0 })
  return getAgent().sign_out !== 1
}
