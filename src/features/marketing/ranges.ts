import type { Id } from '@/api/records'
import { byMembers, type Merge } from '@/shared/page/useForm'

/** What a promotion or a gift runs on, by the number under which it is stored. */
export const ranges = { machines: 1, communities: 2 } as const

export interface Targets {
  range: number
  ids: readonly Id[]
}
/** What two people have made of them. Ids of communities are none of machines. */
export const mergedTargets: Merge<Targets> = (mine, known, came) => {
  const ranges = new Set([mine.range, known.range, came.range])
  if (ranges.size === 1) return { range: came.range, ids: byMembers(mine.ids, known.ids, came.ids) }
  return mine.range === known.range ? came : mine
}
