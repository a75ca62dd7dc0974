import type { Id } from '@/api/records'

/** Where a promotion or a gift runs, by the server's numbers. */
export const ranges = { machines: 1, communities: 2 } as const

/** Machines and communities have separate ids and goods. */
export interface Targets {
  range: number
  ids: readonly Id[]
}
