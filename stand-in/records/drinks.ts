import { table, type RecordOf } from '../table'
import type { Goods } from './goods'
import type { Lane } from './lanes'

/** A drink of a milk-tea, coffee, ice-cream or cotton-candy machine, by the names under which it is saved. */
export const drinks = table('collocation_id', {
  collocation_id: 0,
  master_id: 0,
  channel_id: '',
  channel_name: '',
  collocation_title: '',
  collocation_pic: '',
  cost_price: 0,
  price: 0,
  price1: 0,
  discount_price: 0,
  member_price: 0,
  rate: 0,
  coll_cate_id: 0,
  coll_cate_title: '',
  state: 1,
  coll_is_coffee: 0,
  goods_tax: 0,
  coll_cold: '',
  coll_weight: 0,
  stamp: 0,
  add_set: 1,
  /** The recipe; each part a JSON text. */
  formula: '[]',
  add: '',
  temp: '',
  sweet: '',
  make: '',
  other_formula: '',
  /** Cotton candy: the shape, and the sugar lane of each step. */
  collocation_set: 1,
  out: '01',
})
export type Drink = RecordOf<typeof drinks>

const levels = (count: number) => ({
  opt: 1,
  type: 0,
  type_set: Array.from({ length: count }, () => ({ time: '20.00' })),
  use_pre: 0,
  pre_set: [],
  temp: Array.from({ length: count }, () => []),
})
/** What a recipe holds besides its amounts when nobody has changed it. */
export const plainRecipe = (lanes: string[]) => ({
  add: { add: [[]], use_pre: 0, pre_set: [] },
  temp: levels(5),
  sweet: { channel_type: lanes[0] ?? '06', ...levels(4) },
  make: { rock: 1, order: lanes },
})

const menu = [
  ['招牌珍珠奶茶', 12],
  ['茉莉鲜奶茶', 11],
  ['拿铁咖啡', 14],
  ['美式咖啡', 9.9],
  ['可可牛奶', 10],
  ['香草拿铁（燕麦奶，少糖，双份浓缩）', 18],
  ['椰香冻饮', 13.5],
] as const

/** The drinks that a machine offers when it was just set up; `first` is the first one's id. */
export const menuOf = (first: number, lanes: Lane[], goods: Goods[]): Drink[] => {
  const used = lanes.filter(lane => lane.goods_id && Number(lane.channel_name_show) > 5).slice(0, 3)
  const names = used.map(lane => lane.channel_name_show)
  const { add, temp, sweet, make } = plainRecipe(names)
  return menu.map(([collocation_title, price], n) =>
    drinks.make({
      collocation_id: first + n,
      master_id: goods[n]?.master_id ?? 0,
      collocation_title,
      collocation_pic: `/pictures/drinks/${n}.svg`,
      price,
      cost_price: Math.round(price * 30) / 100,
      discount_price: n % 3 ? 0 : price - 1,
      state: n === 4 ? 0 : 1,
      channel_id: used.map(lane => lane.channel_id).join(),
      channel_name: names.join(),
      formula: JSON.stringify(names.map(channel_name => ({ channel_name, time: '20.00' }))),
      add: JSON.stringify(add),
      temp: JSON.stringify(temp),
      sweet: JSON.stringify(sweet),
      make: JSON.stringify(make),
      collocation_set: 1 + (n % 5),
    }),
  )
}

/** Recipe plans: those of `agent_id` 0 are the platform's. */
export const plans = table('co_id', { co_id: 0, co_title: '', co_dev: 203, co_type: 5, agent_id: 0 })

const models = [
  [203, 5],
  [2144, 8],
  [475, 5],
  [2194, 8],
  [170, 5],
  [1712, 8],
] as const
export const planRecords = () => ({
  plans: Array.from({ length: 32 }, (_, n) => {
    const [co_dev, co_type] = models[n % models.length]!
    return plans.make({
      co_id: n + 1,
      co_title: `${co_type === 5 ? '奶茶' : '咖啡'}配方 ${n < 26 ? `${n + 1} 号` : '（自定）'}`,
      co_dev,
      co_type,
      agent_id: n < 26 ? 0 : 7,
    })
  }),
})
