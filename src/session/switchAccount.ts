import { ownRecord, setAgent } from './agent'
import { endSession } from './endSession'

/** Signs the user out. `sign_out` 0 keeps the sign-in page from signing him in again automatically. */
export function switchAccount(): void {
  const record = ownRecord()
  if (Object.keys(record).length) setAgent({ ...record, sign_out: 0 })
  endSession()
}
