import type { CandyDetail } from '@/api/drinks'
import type { ChannelRecord } from '@/api/lanes'
import { amountOf, percentOf } from '@/domain/prices'
import type { DrinkGoods } from '@/shared/drinks/goods'

/** What a cotton candy can look like, in the order of the machine's numbers from 1, and how many sugars that takes. */
export const shapes = [
  { name: 'pages.goods.shape1', steps: 1 },
  { name: 'pages.goods.shape2', steps: 2 },
  { name: 'pages.goods.shape3', steps: 3 },
  { name: 'pages.goods.shape4', steps: 2 },
  { name: 'pages.goods.shape5', steps: 3 },
] as const
const stepNames = ['pages.goods.firstSugar', 'pages.goods.secondSugar', 'pages.goods.borderSugar'] as const

export interface Candy {
  /** What it is sold as; a stored one tells neither its cost nor its category. */
  goods: Pick<DrinkGoods, 'id' | 'title' | 'picture' | 'price' | 'discount' | 'rate' | 'member'> &
    Partial<Pick<DrinkGoods, 'cost' | 'category'>>
  /** Its position among the shapes; -1: of none that the app knows. */
  shape: number
  /** The lane that each step takes its sugar from. */
  sugars: string[]
}

/** The lanes that hold sugar. */
export const sugarLanes = (lanes: readonly ChannelRecord[]): string[] =>
  lanes.map(lane => lane.new_channel_name).filter(name => ['01', '02', '03', '04'].includes(name))

/** The steps of a shape by their names. */
export const stepsOf = (shape: number) => stepNames.slice(0, shapes[shape]?.steps ?? 0)

/** As many sugars as the shape takes: those that were chosen, then the first one that there is. */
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
