import type { ActivityDetail } from '@/api/marketing'

/** How often a buyer can take part in a promotion, or get a gift. */
export interface Times {
  isCounted: boolean
  count: string
  /** So many times a day, not in all. */
  isDaily: boolean
}

export function readTimes({ active_limit, active_day }: Pick<ActivityDetail, 'active_limit' | 'active_day'>): Times {
  const isCounted = Number(active_limit) > 0
  return { isCounted, count: isCounted ? String(active_limit) : '', isDaily: Number(active_day) === 1 }
}
export const storedTimes = ({ isCounted, count, isDaily }: Times) => ({
  active_day: isCounted && isDaily ? 1 : 0,
  active_limit: isCounted ? Number(count) : 0,
})
/** 0 times would be no limit at all. */
export const areTimesMissing = ({ isCounted, count }: Times): boolean => isCounted && Number(count) < 1
