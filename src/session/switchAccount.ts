import { ownRecord, setAgent } from './agent'
import { endSession } from './endSession'

/**
 * Ends the session and lets the sign-in page wait for another account instead of signing in by itself. Gives whether it
 * will: a full storage keeps the record as it was, and the session then goes on.
 */
export function switchAccount(): boolean {
  const record = ownRecord()
  if (Object.keys(record).length) setAgent({ ...record, sign_out: 0 })
  if (ownRecord().sign_out === 1) return false
  endSession()
  return true
}
