import type { CollocationRecord } from '@/api/drinks'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'

/** The first drinks of a machine: those that the user has placed in his order, the others behind them. */
export function inOrder(drinks: readonly CollocationRecord[], order: readonly Id[], count: number) {
  const placed = order.flatMap(id => drinks.find(({ cate_id }) => sameId(cate_id, id)) ?? [])
  return [...placed, ...drinks.slice(0, count).filter(drink => !placed.includes(drink))]
}

/** One moves to another place, and those between close up. */
export function withMove<One>(all: readonly One[], from: number, to: number): One[] {
  const rest = all.toSpliced(from, 1)
  rest.splice(to, 0, all[from]!)
  return rest
}
