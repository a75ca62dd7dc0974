import type { CandyDetail } from '@/api/drinks'
import type { ChannelRecord } from '@/api/lanes'
import { amountOf, percentOf } from '@/domain/prices'
import type { DrinkGoods } from '@/shared/drinks/goods'

/** The machine's shapes 1 to 5. `steps`: how many sugars a shape takes. */
export const shapes = [
  { name: 'pages.goods.shape1', steps: 1 },
  { name: 'pages.goods.shape2', steps: 2 },
  { name: 'pages.goods.shape3', steps: 3 },
  { name: 'pages.goods.shape4', steps: 2 },
  { name: 'pages.goods.shape5', steps: 3 },
] as const
const stepNames = ['pages.goods.firstSugar', 'pages.goods.secondSugar', 'pages.goods.borderSugar'] as const

export interface Candy {
  /** The goods that it is sold as. A stored cotton candy lacks their cost and category. */
  goods: Pick<DrinkGoods, 'id' | 'title' | 'picture' | 'price' | 'discount' | 'rate' | 'member'> &
    Partial<Pick<DrinkGoods, 'cost' | 'category'>>
  /** The index in `shapes`; -1: unknown to the app. */
  shape: number
  /** The lane that each step takes its sugar from. */
  sugars: string[]
}

export const sugarLanes = (lanes: readonly ChannelRecord[]): string[] =>
  lanes.map(lane => lane.new_channel_name).filter(name => ['01', '02', '03', '04'].includes(name))

export const stepsOf = (shape: number) => stepNames.slice(0, shapes[shape]?.steps ?? 0)

/** A sugar for each step of the shape: those already selected, then the first available. */
export const sugarsFor = (shape: number, chosen: readonly string[], lanes: readonly string[]): string[] =>
  stepsOf(shape).map((_, step) => chosen[step] ?? lanes[0] ?? '')

export function readCandy(stored: CandyDetail): Candy {
  return {
    goods: {
      id: stored.master_id,
      title: stored.coll_title,
      picture: stored.coll_pic || '',
      price: amountOf(stored.money),
      discount: amountOf(stored.promotion_money),
      rate: percentOf(stored.promotion_money, stored.money),
      member: amountOf(stored.member_money),
    },
    shape: shapes.findIndex((_, at) => at + 1 === Number(stored.coll_set)),
    sugars: stored.detail_out ? String(stored.detail_out).split(',') : [],
  }
}
