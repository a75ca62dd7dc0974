import type { CollocationDetail, OtherFormula } from '@/api/drinks'
import { hasMilkFoamChannel } from '@/shared/lanes/laneRules'
import { offersAddOns } from '../addOns'
import { brewingNames, readBrewing } from '../brewing'
import { keepSteps, readFoam, readLevels, writeFoam } from './coffee'
import { storedAmount } from '../doses'
import type { Choice, Drink, Level } from '../drink'
import { cupsOf, type Cup } from '../editors'
import { readFormula, readRows, stepsNamed, sweetLevels, writeFormula, writeRows } from './formula'
import { readMachineGoods } from '../goods'
import { partsOf } from './parts'

/** `other_formula` has what only newer coffee machines need, such as hot recipes, milk foam and brewing settings. */
function readOther(drink: Drink, other: OtherFormula): void {
  const stored = partsOf(other)
  const { editor, recipe, milkFoam, temperature } = drink
  const foamLanes = hasMilkFoamChannel(editor.model)
  for (const cup of cupsOf(editor)) {
    const block = stored[brewingNames[cup]]
    readRows(editor, recipe[cup], stored[cup] ?? (cup === 'hot_big' ? stored.hot : undefined))
    readBrewing(drink.brewing[cup], block)
    readFoam(
      recipe[cup].filter(({ lane }) => foamLanes.includes(lane.name)),
      block,
    )
  }
  milkFoam.customerChooses = Number(stored.cmf?.p1) === 1
  if (Number(stored.cmf?.p2)) milkFoam.lane = stored.cmf!.p2
  if (!editor.small) return
  readLevels(temperature.levels, stored.temp_big, stored.temp_small)
  readLevels(sweetLevels(drink), stored.sweet_big, stored.sweet_small)
}

function writeOther(drink: Drink): OtherFormula {
  const { editor, recipe, brewing, milkFoam, temperature, sweetness } = drink
  const { small, foamChoice } = editor
  const rows = (cup: Cup) => writeRows(editor, recipe[cup])
  const times = ({ levels }: Choice, size: 'amount' | 'small') =>
    levels.map((level: Level) => ({ time: storedAmount(level[size]) }))
  const foamLane = hasMilkFoamChannel(editor.model).at(-1)
  const block = (cup: Cup) => {
    const foamed = recipe[cup].find(({ lane }) => lane.name === foamLane)
    return { ...brewing[cup], ...(foamed && writeFoam(foamed)) }
  }
  return {
    ...(small
      ? {
          hot_big: rows('hot_big'),
          cold_big: rows('cold_big'),
          hot_small: rows('hot_small'),
          cold_small: rows('cold_small'),
          temp_big: times(temperature, 'amount'),
          temp_small: times(temperature, 'small'),
          sweet_big: times(sweetness, 'amount'),
          sweet_small: times(sweetness, 'small'),
        }
      : { hot: rows('hot_big') }),
    ...(foamChoice && { cmf: { p1: milkFoam.customerChooses ? 1 : 0, p2: milkFoam.lane } }),
    ccb: block('cold_big'),
    chb: block('hot_big'),
    ...(small && { ccs: block('cold_small'), chs: block('hot_small') }),
  }
}

/** Reads a machine's drink into a new `Drink`. */
export function readMachineDrink(drink: Drink, stored: CollocationDetail): void {
  const { editor, addOns, sweetness, making } = drink
  const info = partsOf(stored.info)
  readMachineGoods(drink.goods, stored)
  drink.weight = Number(stored.coll_weight) || 0
  drink.plainCoffee = Number(stored.coll_is_coffee) === 1
  readFormula(drink, info)
  addOns.most = Number(stored.coll_set) || 1
  sweetness.coldPercent = String(stored.coll_cold || '')
  if (info.other_formula) readOther(drink, info.other_formula)
  making.latteArt = Number(stored.stamp) === 1
  if (!info.make) return
  const { rock, cup_type, order } = partsOf(info.make)
  making.shake = Number(rock) === 1
  making.cupType = Number(cup_type) || 0
  const named = stepsNamed(drink, order)
  if (editor.milkTea) making.order = [...named, ...making.order.filter(lane => !named.includes(lane))]
  else keepSteps(drink, order)
}

/** The fields that save a drink on a machine, except the ids of drink and machine. */
export function writeMachineDrink(drink: Drink) {
  const { editor, goods, recipe, addOns, sweetness, making } = drink
  const { milkTea } = editor
  const { formula, add, temp, sweet, make } = writeFormula(drink)
  // Checks `time`, not `amount`: if the ml of a lane's portion aren't known, `amount` may be 0 although the drink uses the lane.
  const used = recipe.cold_big.filter((_, row) => parseFloat(String(formula[row]!.time)) > 0).map(({ lane }) => lane)
  return {
    master_id: goods.id,
    channel_id: used.map(({ id }) => id).join(),
    channel_name: used.map(({ name }) => name).join(),
    collocation_title: goods.title,
    collocation_pic: goods.picture,
    cost_price: Number(goods.cost),
    price: Number(goods.price),
    discount_price: Number(goods.discount),
    member_price: Number(goods.member),
    rate: Number(goods.rate),
    coll_cate_id: goods.categoryId,
    coll_cate_title: Number(goods.categoryId) ? goods.category : undefined,
    state: goods.disabled ? 0 : 1,
    formula: JSON.stringify(formula),
    add_set: !milkTea ? 1 : offersAddOns(drink) ? addOns.most : undefined,
    add: milkTea ? JSON.stringify(add) : undefined,
    temp: JSON.stringify(temp),
    sweet: JSON.stringify(sweet),
    make: JSON.stringify(milkTea ? make : { ...make, cup_type: making.cupType }),
    coll_is_coffee: drink.plainCoffee ? 1 : 0,
    goods_tax: goods.tax || 0,
    coll_cold: milkTea ? '' : sweetness.coldPercent || 0,
    coll_weight: milkTea ? drink.weight : 0,
    other_formula: editor.hot ? JSON.stringify(writeOther(drink)) : '',
    price1: milkTea ? 0 : Number(goods.smallPrice),
    stamp: making.latteArt ? 1 : 0,
  }
}
