import { getAgent, setAgent } from './agent'

/** Lets the sign-in page wait for another account instead of signing in by itself. */
export function switchAccount(): void {
  const record = getAgent()
  if (Object.keys(record).length) setAgent({ ...record, sign_out: 0 })
}
