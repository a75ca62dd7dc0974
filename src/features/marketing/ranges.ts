import type { Id } from '@/api/records'

/** The places of a promotion or a gift, by the server's numbers. */
export const ranges = { machines: 1, communities: 2 } as const

/** Machines and communities have separate ids and goods. */
export interface Targets {
  range: number
  ids: readonly Id[]
}
