import type { ChannelRecord } from '@/api/lanes'
import type { Amount } from '@/api/records'
import { money2, plus } from '@/domain/money'
import { percentOf } from '@/domain/prices'
import type { DrinkGoods } from '@/shared/drinks/goods'

type PriceOf = (lane: ChannelRecord) => Amount
const cost: PriceOf = lane => lane.channel_goods_cost_price
const retail: PriceOf = lane => lane.channel_goods_price
const discount: PriceOf = lane => lane.channel_goods_promotion_price
const member: PriceOf = lane => lane.channel_goods_member_price

export function iceCreamOf(
  lanes: readonly ChannelRecord[],
): Pick<DrinkGoods, 'title' | 'cost' | 'price' | 'discount' | 'rate' | 'member'> {
  /** Adds up one price of each lane: the first of `prices` that isn't 0. */
  const sum = (...prices: PriceOf[]) =>
    plus(...lanes.map(lane => money2(prices.map(price => price(lane)).find(Number))))
  const price = sum(retail)
  const reduced = lanes.some(lane => Number(discount(lane))) ? sum(discount, retail) : 0
  const forMembers = sum(member, discount, retail)
  const hasOwn = lanes.some(lane => Number(member(lane))) || forMembers !== price
  return {
    title: lanes.flatMap(lane => lane.channel_goods_title || []).join('+'),
    cost: money2(sum(cost)),
    price: money2(price),
    discount: money2(reduced),
    rate: percentOf(reduced, price),
    member: money2(hasOwn ? forMembers : 0),
  }
}

/** The lanes that can be mixed, in two columns. The first and the last lane aren't among them. */
export function columnsOf(lanes: readonly ChannelRecord[]): [ChannelRecord[], ChannelRecord[]] {
  const mixed = lanes.slice(1, -1)
  return [mixed.slice(0, 3), mixed.slice(3)]
}

/** The suggestion for a new ice cream: the first lane with goods in each column. */
export const suggestedLanes = (lanes: readonly ChannelRecord[]): ChannelRecord[] =>
  columnsOf(lanes).flatMap(column => column.find(lane => lane.channel_goods_title) ?? [])
