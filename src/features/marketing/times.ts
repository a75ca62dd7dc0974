import type { ActivityDetail } from '@/api/marketing'

/** How often a buyer can take part in a promotion, or get a gift. */
export interface Times {
  isCounted: boolean
  count: string
  /** Per day instead of in total. */
  isDaily: boolean
}

/** A stored limit for its field. Undefined: none; '': unknown, so the user has to type it. */
export function limitOf(stored: unknown): string | undefined {
  const limit = parseFloat(String(stored))
  if (limit === 0) return undefined
  return limit > 0 ? String(limit) : ''
}

export function readTimes({ active_limit, active_day }: Pick<ActivityDetail, 'active_limit' | 'active_day'>): Times {
  const count = limitOf(active_limit)
  return { isCounted: count !== undefined, count: count ?? '', isDaily: Number(active_day) === 1 }
}
export const storedTimes = ({ isCounted, count, isDaily }: Times) => ({
  active_day: isCounted && isDaily ? 1 : 0,
  active_limit: isCounted ? Number(count) : 0,
})
/** The limit that takes effect; false if there is none. */
export const limitIn = ({ isCounted, count, isDaily }: Times) => isCounted && [count, isDaily]
/** 0 times would mean no limit. */
export const areTimesMissing = ({ isCounted, count }: Times): boolean => isCounted && Number(count) < 1
