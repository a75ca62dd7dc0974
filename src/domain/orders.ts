import { machineFamilies } from './machineFamilies'
import { minus, money2, plus, times, calculateIfKnown } from './money'
import { typedNumber } from './numbers'
import { sameId } from './records'

const { saleType, freshType, riceType, pizzaType, diyMilkTeaType, noodleType, frenchFriesType } = machineFamilies
const { iceCreamType, juiceType, yogurtType, milkTeaType, coffeeType, weightType } = machineFamilies

/** Families that list the failed lanes in `detail_new_channel_failure`, and count the failed pieces in `detail_channel_fail`. */
const namingLanes: readonly unknown[] = [
  ...[saleType, freshType, riceType, pizzaType, diyMilkTeaType, noodleType, frenchFriesType],
]
/** The field with the number of failed pieces, for other families. */
const failedPieces: Partial<Record<number, 'detail_new_channel_failure' | 'detail_channel_fail'>> = {
  [iceCreamType]: 'detail_new_channel_failure',
  [juiceType]: 'detail_new_channel_failure',
  [yogurtType]: 'detail_new_channel_failure',
  [milkTeaType]: 'detail_channel_fail',
  [coffeeType]: 'detail_channel_fail',
}

/** A machine's report on an order line. */
export interface Shipment {
  detail_goods_num?: unknown
  /** 1 not shipped, 2 shipped, 3 error, 4 shipping. */
  detail_out_result?: unknown
  detail_new_channel_failure?: unknown
  detail_channel_fail?: unknown
}

const isEmpty = (value: unknown) => !value || (Array.isArray(value) && !value.length)

/** How much of an order line the customer received: in pieces or, from a weighing cabinet, in grams. */
export function shippedCount(family: number, line: Shipment): number {
  const ordered = Number(line.detail_goods_num) || 0
  const without = (failed: unknown) => Math.max(0, ordered - (Number(failed) || 0))
  if (family === weightType) return ordered
  if (namingLanes.includes(family) && !isEmpty(line.detail_new_channel_failure))
    return without(line.detail_channel_fail)
  const result = Number(line.detail_out_result)
  if (result === 2) return ordered
  const failed = failedPieces[family]
  return result === 3 && failed ? without(line[failed]) : 0
}

/** Whether an order line belongs to its order's promotion. `covers` is a promotion's id, or the lanes that it covers. */
export function isInPromotion(
  { detail_active_cid: covers, detail_channel_id: lane }: { detail_active_cid?: unknown; detail_channel_id?: unknown },
  promotion: unknown,
): boolean {
  if (!Number(promotion) || isEmpty(covers)) return false
  if (sameId(covers, promotion)) return true
  if (isEmpty(lane)) return false
  return Array.isArray(covers)
    ? covers.some(one => sameId(one, lane))
    : typeof covers === 'string' && covers.includes(String(lane))
}

/** A ride in a children's car costs `before_money` a minute for `before_time` minutes, then `after_money`; at most `top_money`. */
export interface Fare {
  before_time?: unknown
  before_money?: unknown
  after_money?: unknown
  top_money?: unknown
}

/** The fare for a ride, with two decimals. */
export function carFare(minutes: unknown, { before_time, before_money, after_money, top_money }: Fare): string {
  const over = minus(minutes, before_time)
  const fare = money2(
    over > 0 ? plus(times(before_time, before_money), times(over, after_money)) : times(minutes, before_money),
  )
  const most = typedNumber(String(top_money ?? ''))
  return most !== undefined && Number(fare) > most ? money2(most) : fare
}

/** A member's discount in percent. `rate` is the member's price in tenths: 8.5 saves 15 %. */
export const percentOff = (rate: unknown): number => times(10, minus(10, rate))

/** The total price of goods. Undefined if a price or a count is unknown. */
export const goodsTotal = (...goods: (readonly [price: unknown, count: unknown])[]): number | undefined =>
  calculateIfKnown(plus, ...goods.map(one => calculateIfKnown(times, ...one)))

interface WeighedGoods {
  /** Retail and discount price, per 500 g. */
  goods_price?: unknown
  promo_price?: unknown
  /** In grams. */
  detail_goods_num?: unknown
}
const isReduced = ({ goods_price, promo_price }: WeighedGoods) =>
  Number(promo_price) > 0 && Number(promo_price) < Number(goods_price)

/** The total price of weighed goods. Undefined if it is 0 or unknown. */
export function weighedTotal(lines: readonly WeighedGoods[]): number | undefined {
  const total = goodsTotal(
    ...lines.map(line => [isReduced(line) ? line.promo_price : line.goods_price, line.detail_goods_num] as const),
  )
  return total ? times(total, 0.002) : undefined
}
