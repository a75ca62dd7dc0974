import { ownRecord, setAgent } from './agent'
import { endSession } from './endSession'

/** Ends the session and lets the sign-in page wait for another account instead of signing in by itself. */
export function switchAccount(): void {
  const record = ownRecord()
  if (Object.keys(record).length) setAgent({ ...record, sign_out: 0 })
  endSession()
}
