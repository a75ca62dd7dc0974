import type { Id } from '@/api/records'

/** The kinds of `Targets`, by the server's numbers. */
export const ranges = { machines: 1, communities: 2 } as const

/** The machines or the communities where a promotion or gift runs. A change of `range` makes the ids invalid. */
export interface Targets {
  range: number
  ids: readonly Id[]
}
