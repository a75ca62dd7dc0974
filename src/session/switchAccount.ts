import { ownRecord, setAgent } from './agent'
import { endSession } from './endSession'

/** Ends the session. The sign-in page then doesn't sign in automatically. */
export function switchAccount(): void {
  const record = ownRecord()
  if (Object.keys(record).length) setAgent({ ...record, sign_out: 0 })
  endSession()
}
