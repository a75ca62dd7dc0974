import { isNothing } from '@/api/oddReplies'
import { isRecord } from '@/domain/records'

/** The fields that name lanes, or a list of them. */
const naming = ['channel_name', 'channel_type', 'order', 'make', 'cmf.p2']

/** Names the lanes in a stored drink in two digits, as plans and machines do. Some drinks have "6" or 6 for lane "06". */
export function withLaneNumbers<Stored>(stored: Stored, field?: string): Stored
export function withLaneNumbers(stored: unknown, field = ''): unknown {
  if (Array.isArray(stored)) return stored.map(one => withLaneNumbers<unknown>(one, field))
  if (isRecord(stored))
    return Object.fromEntries(
      Object.entries(stored).map(([name, one]) => [name, withLaneNumbers(one, field === 'cmf' ? `cmf.${name}` : name)]),
    )
  return naming.includes(field) && !isNothing(stored) ? String(stored).padStart(2, '0') : stored
}
