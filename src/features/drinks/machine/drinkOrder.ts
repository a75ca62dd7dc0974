import type { CollocationRecord } from '@/api/drinks'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'

/** First the drinks in `order`, as the user has sorted them. Then the others among the first `count` drinks. */
export function inOrder(drinks: readonly CollocationRecord[], order: readonly Id[], count: number) {
  const placed = order.flatMap(id => drinks.find(({ cate_id }) => sameId(cate_id, id)) ?? [])
  return [...placed, ...drinks.slice(0, count).filter(drink => !placed.includes(drink))]
}

export function withMove<One>(all: readonly One[], from: number, to: number): One[] {
  const rest = all.toSpliced(from, 1)
  rest.splice(to, 0, all[from]!)
  return rest
}
