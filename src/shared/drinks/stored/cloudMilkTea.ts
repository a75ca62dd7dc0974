// Milk teas of the platform's plans. The server sends them with the titles of the goods, and with each amount also in ml.
import type { PlanGoods, PlatformFormula, PlatformPortion } from '@/api/recipes'
import type { Amount } from '@/api/records'
import type { Choice, Drink, DrinkLane, LaneDose, Levels } from '../drink'
import { takeSyrup } from './formula'
import { readPlanGoods } from '../goods'
import { partsOf } from './parts'

/** A lane, known only by its `name` and the `title` of its goods. `goods` is 1 if there are any, since their id is unknown. */
export const shownLane = (name: string, title = '', more: Partial<DrinkLane> = {}): DrinkLane => ({
  id: 0,
  name,
  goods: title ? 1 : 0,
  title,
  volume: 0,
  water: 0,
  cost: 0,
  price: 0,
  ...more,
})

const doseOf = ({ time, size }: { time: Amount; size: Amount }) => ({
  amount: Number(time) || 0,
  volume: 0,
  ml: Number(size) || 0,
})
const portionOf = (portion: PlatformPortion): LaneDose => ({
  lane: shownLane(portion.channel_name, portion.goods_title),
  ...doseOf(portion),
})

const reductionsOf = (shown: { detail: PlatformPortion[] }) => (partsOf(shown).detail ?? []).map(portionOf)

function showRates(levels: Levels, stored: PlatformFormula['add' | 'temp']): void {
  const { use_pre, pre_set = [] } = partsOf(stored)
  levels.useRates = Number(use_pre) === 1
  levels.rates = pre_set.map(({ channel_name, goods_title, pre }) => ({
    lane: shownLane(channel_name, goods_title),
    rate: pre,
  }))
}
function showChoice(choice: Choice, stored: PlatformFormula['temp']): void {
  choice.customerChooses = Number(stored.opt) === 1
  choice.chosen = Number(stored.type) || 0
  showRates(choice, stored)
  choice.levels = (partsOf(stored).temp ?? []).map(level => ({
    ...doseOf(level),
    small: 0,
    reductions: reductionsOf(level),
  }))
}

/** Reads a milk tea of the platform's plans into a new drink. */
export function readCloudMilkTea(
  drink: Drink,
  { info, ...goods }: PlanGoods & { info: Partial<PlatformFormula> },
): void {
  const { recipe, addOns, temperature, sweetness, making } = drink
  const { formula = [], add, temp, sweet, make } = partsOf(info)
  readPlanGoods(drink.goods, goods)
  recipe.cold_big = formula.map(row => ({
    ...portionOf(row),
    lane: shownLane(row.channel_name, row.goods_title, { goods: row.channel_goods_id }),
    water: 0,
  }))
  if (add) {
    showRates(addOns, add)
    addOns.most = Number(add.add_set) || 1
    addOns.levels = (partsOf(add).add ?? []).map(({ cost_price, price, detail, ...portion }) => ({
      ...portionOf(portion),
      lane: shownLane(portion.channel_name, portion.goods_title, { cost: cost_price, price }),
      small: 0,
      reductions: reductionsOf({ detail }),
    }))
  }
  if (temp) showChoice(temperature, temp)
  if (sweet) {
    takeSyrup(drink, sweet.channel_type)
    showChoice(sweetness, sweet)
  }
  making.shake = Number(make?.rock) === 1
  making.order = (partsOf(make).order ?? []).map(({ channel_name, goods_title }) =>
    shownLane(channel_name, goods_title),
  )
}
