import type { CollocationFormula } from '../../src/api/drinks'
import { table, type RecordOf } from '../table'
import { soldBy } from './assortments'
import type { Goods } from './goods'
import type { Lane } from './lanes'
import type { Machine } from './machines'
import { formulaOf, toMachineRecipe, settingsOf } from './recipes'

/** A drink of a machine, with the field names of the request that saves it. */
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
  /** The parts of the recipe, each as JSON. */
  formula: '[]',
  add: '',
  temp: '',
  sweet: '',
  make: '',
  other_formula: '',
  /** Cotton candy: the shape. */
  collocation_set: 1,
  /** Cotton candy: the sugar lane of each step. */
  out: '01',
})
export type Drink = RecordOf<typeof drinks>

/** Folders of the drinks' pictures, by family. */
const motifs: Record<number, string> = { 8: 'coffee', 14: 'candy' }
const menus: Record<number, readonly (readonly [title: string, price: number])[]> = {
  5: [
    ['Classic bubble tea', 12],
    ['Jasmine milk tea', 11],
    ['Frozen coconut', 13.5],
    ['Chocolate milk', 10],
    ['Brown sugar boba with rich milk (no ice, 30% sugar, twice the pearls)', 18],
    ['Mango pomelo sago', 16],
    ['Taro milk', 15],
    ['Spring oolong tea', 9.9],
    ['Black tea with lemon', 9],
    ['Passion fruit green tea', 11.5],
    ['Matcha latte', 14],
    ['Osmanthus oolong milk tea', 12.5],
    ['Strawberry shake', 15],
    ['Peach oolong', 12],
    ['Iced grape tea', 13],
    ['Caramel pudding milk tea', 14.5],
    ['Hot ginger and brown sugar', 8],
  ],
  8: [
    ['Caffè latte', 14],
    ['Americano', 9.9],
    ['Cappuccino', 15],
    ['Espresso', 8],
    ['Vanilla latte (oat milk, less sugar, double shot)', 18],
    ['Mocha', 16],
    ['Caramel macchiato', 17],
    ['Hot chocolate', 10],
  ],
  14: [
    ['Pink cloud', 10],
    ['Five-petal flower', 12],
    ['Five-petal flower with a rim', 15],
    ['Heart', 12],
    ['Heart with a rim (strawberry, blueberry and plain)', 18],
    ['White tube', 8],
    ['Rainbow', 16],
  ],
}

/** The fixed level of drinks whose temperature or sweetness customers can't choose. */
const fixed: Partial<Record<string, { temp?: number; sweet?: number }>> = {
  'Hot ginger and brown sugar': { temp: 4 },
  'Spring oolong tea': { sweet: 3 },
}
const withFixed = ({ temp, sweet, ...others }: Partial<CollocationFormula>, title: string) => {
  const always = fixed[title]
  return {
    ...others,
    ...(temp && { temp: always?.temp === undefined ? temp : { ...temp, opt: 0, type: always.temp } }),
    ...(sweet && { sweet: always?.sweet === undefined ? sweet : { ...sweet, opt: 0, type: always.sweet } }),
  }
}

/** Converts a recipe to the fields of a drink. */
export function withRecipe(recipe: Partial<CollocationFormula>, lanes: readonly Lane[]): Partial<Drink> {
  const part = (value: unknown) => (value ? JSON.stringify(value) : '')
  const { formula = [], add, temp, sweet, make, other_formula } = recipe
  const { add_set = 1, ...added } = add ?? {}
  const used = formula.flatMap(({ channel_name }) => lanes.filter(lane => lane.channel_name_show === channel_name))
  return {
    channel_id: used.map(lane => lane.channel_id).join(),
    channel_name: used.map(lane => lane.channel_name_show).join(),
    add_set,
    formula: part(formula),
    add: part(add && added),
    temp: part(temp),
    sweet: part(sweet),
    make: part(make),
    other_formula: part(other_formula),
  }
}

/** How many sugars each shape of cotton candy takes. */
const sugars = [1, 2, 3, 2, 3]

/** The initial drinks of a machine or plan. `first` is the id of the first drink. */
export function menuOf(
  first: number,
  { machine_has_type: family, machine_has_dev: model }: Pick<Machine, 'machine_has_type' | 'machine_has_dev'>,
  lanes: readonly Lane[],
  goods: readonly Goods[],
): Drink[] {
  const sold = soldBy(family, goods)
  const recipe = family === 5 ? formulaOf(model) : family === 8 ? toMachineRecipe(settingsOf(model), model) : {}
  return (menus[family] ?? []).map(([collocation_title, price], n) => {
    const discount_price = n % 3 ? 0 : price - 1
    return drinks.make({
      collocation_id: first + n,
      master_id: sold[n % sold.length]?.master_id ?? 0,
      collocation_title,
      collocation_pic: `/pictures/${motifs[family] ?? 'drinks'}/${n}.svg`,
      price,
      price1: family === 8 ? price - 2 : 0,
      cost_price: Math.round(price * 30) / 100,
      discount_price,
      rate: Math.round((discount_price / price) * 10000) / 100,
      state: n === 4 ? 0 : 1,
      ...withRecipe(withFixed(recipe, collocation_title), lanes),
      collocation_set: 1 + (n % sugars.length),
      out: ['01', '03', '02'].slice(0, sugars[n % sugars.length]).join(),
    })
  })
}

/** Lanes and drinks to copy to machines. `co_dev`: the model; `co_type`: 5 milk tea, 8 coffee; `agent_id` 0: the platform's. */
export const plans = table('co_id', { co_id: 0, co_title: '', co_dev: 203, co_type: 5, agent_id: 0 })

/** The models and families of the initial plans. */
const models = [
  [203, 5],
  [2144, 8],
  [475, 5],
  [2194, 8],
  [170, 5],
  [1712, 8],
  [1089, 5],
  [445, 8],
] as const
export const planRecords = () => ({
  plans: Array.from({ length: 32 }, (_, n) => {
    const [co_dev, co_type] = models[n % models.length]!
    return plans.make({
      co_id: n + 1,
      co_title: `${co_type === 5 ? 'Milk tea' : 'Coffee'} recipe ${n + 1}${n < 26 ? '' : ' (own)'}`,
      co_dev,
      co_type,
      agent_id: n < 26 ? 0 : 7,
    })
  }),
})
