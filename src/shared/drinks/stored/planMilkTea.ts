import type { CollocationFormula } from '@/api/drinks'
import type { PlanGoods } from '@/api/recipes'
import { offersAddOns } from '../addOns'
import type { Drink } from '../drink'
import { readFormula, stepsNamed, writeFormula } from './formula'
import { readPlanGoods } from '../goods'
import { partsOf } from './parts'

/** Reads a milk tea of an operator's plan into a new drink. */
export function readPlanMilkTea(
  drink: Drink,
  { info: stored, ...goods }: PlanGoods & { info: Partial<CollocationFormula> },
): void {
  const info = partsOf(stored)
  readPlanGoods(drink.goods, goods)
  readFormula(drink, info)
  drink.addOns.most = Number(info.add?.add_set) || 1
  const { rock, order } = partsOf(info.make)
  drink.making.shake = Number(rock) === 1
  if (order) drink.making.order = stepsNamed(drink, order)
}

/** A milk tea as the JSON texts that a save sends. */
export function writePlanMilkTea(drink: Drink): { goods: string; formula: string } {
  const { goods, addOns } = drink
  const most = offersAddOns(drink) ? addOns.most : 1
  const formula = writeFormula(drink)
  return {
    goods: JSON.stringify({
      pic: goods.picture,
      title: goods.title,
      price: goods.price,
      disprice: goods.discount,
      memberprice: goods.member,
      cost_price: goods.cost,
      cate_id: goods.categoryId,
      cate_title: goods.category,
      state: goods.disabled ? 0 : 1,
      coll_set: most,
    }),
    formula: JSON.stringify({ ...formula, add: { ...formula.add, add_set: most } }),
  }
}
