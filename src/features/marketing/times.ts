import type { ActivityDetail } from '@/api/marketing'

/** How often a buyer can take part in a promotion, or get a gift. Without `isCounted` there is no limit. */
export interface Times {
  isCounted: boolean
  count: string
  /** Per day instead of in total. */
  isDaily: boolean
}

/** Converts a stored limit for its field. Undefined: no limit; '': an unknown one, which the user has to type. */
export function readLimit(stored: unknown): string | undefined {
  const limit = parseFloat(String(stored))
  if (limit === 0) return undefined
  return limit > 0 ? String(limit) : ''
}

export function readTimes({ active_limit, active_day }: Pick<ActivityDetail, 'active_limit' | 'active_day'>): Times {
  const count = readLimit(active_limit)
  return { isCounted: count !== undefined, count: count ?? '', isDaily: Number(active_day) === 1 }
}
export const storedTimes = ({ isCounted, count, isDaily }: Times) => ({
  active_day: isCounted && isDaily ? 1 : 0,
  active_limit: isCounted ? Number(count) : 0,
})
/** The limit that takes effect; false if there is none. */
export const effectiveLimit = ({ isCounted, count, isDaily }: Times) => isCounted && [count, isDaily]
/** Whether the number of times is missing. 0 would mean no limit. */
export const areTimesMissing = ({ isCounted, count }: Times): boolean => isCounted && Number(count) < 1
