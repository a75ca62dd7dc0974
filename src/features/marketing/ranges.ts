import type { Id } from '@/api/records'
import { inParts, type Merge } from '@/shared/page/useForm'

/** What a promotion or a gift runs on, by the number under which it is stored. */
export const ranges = { machines: 1, communities: 2 } as const

export interface Targets {
  range: number
  ids: readonly Id[]
}
/**
 * What two people have made of them, and of what belongs to them. Ids of communities are none of machines, and neither is what
 * they sell.
 */
export const mergedTargets =
  <Where extends Targets>(merges: Parameters<typeof inParts<Where>>[0]): Merge<Where> =>
  (mine, known, came) => {
    const isOneRange = new Set([mine.range, known.range, came.range]).size === 1
    if (isOneRange) return inParts(merges)(mine, known, came)
    return mine.range === known.range ? came : mine
  }
