import type { Id } from '@/api/records'

/** What a promotion or a gift runs on, by the number under which it is stored. */
export const ranges = { machines: 1, communities: 2 } as const

/** Ids of communities are none of machines, and neither is what they sell. */
export interface Targets {
  range: number
  ids: readonly Id[]
}
