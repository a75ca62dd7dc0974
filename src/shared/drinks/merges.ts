// What two people can change side by side in one drink: each amount by itself, while the goods bring their prices.
import { priceAt } from '@/domain/prices'
import { byAmount, byKind, byPlace, inParts, same, type Merge, type Merges } from '@/shared/page/merges'
import type { Brewing } from './brewing'
import {
  eachCup,
  type AddOn,
  type Choice,
  type Drink,
  type DrinkLane,
  type Foam,
  type Level,
  type RecipeRow,
} from './drink'
import { discountBy, type DrinkGoods } from './goods'

/** The lanes are those of the plan or the machine; nobody adds any here. */
const byLane =
  <Row extends { lane: DrinkLane }>(merge: Merge<Row> = inParts<Row>()): Merge<Row[]> =>
  (mine, base, theirs, onConflict) =>
    theirs.map(row => {
      const of = (rows: readonly Row[]) => rows.find(({ lane }) => lane.name === row.lane.name)
      const [my, old] = [of(mine), of(base)]
      return my && old ? merge(my, old, row, onConflict) : row
    })

/** Each price is changed by itself; but whoever has typed a discount rate keeps it, also at a colleague's price. */
const mergedPrices: Merge<DrinkGoods> = (mine, base, theirs, onConflict) => {
  const both = inParts<DrinkGoods>()(mine, base, theirs, onConflict)
  const isTyped = Number(mine.rate) > 0 && !same(mine.rate, base.rate)
  const isInForce = Number(mine.discount) === Number(priceAt(mine.rate, mine.price))
  if (isTyped && isInForce && !same(both.price, mine.price)) discountBy(both, String(mine.rate))
  return both
}
/** Whether a drink is on sale has nothing to do with its goods. */
const mergedGoods: Merge<DrinkGoods> = (mine, base, theirs, onConflict) => {
  const { disabled } = inParts<DrinkGoods>()(mine, base, theirs, onConflict)
  const sold = byKind<DrinkGoods>(({ title }) => title, mergedPrices)
  return { ...sold({ ...mine, disabled }, { ...base, disabled }, { ...theirs, disabled }, onConflict), disabled }
}

const mergedRow = inParts<RecipeRow>({
  foam: (mine, base, theirs, onConflict) => mine && base && theirs && inParts<Foam>()(mine, base, theirs, onConflict),
})
const rates = byLane<Choice['rates'][number]>()
const reductions = byLane<Level['reductions'][number]>()
const levels = byPlace(inParts<Level>({ reductions }))

export const drinkMerges: Merges<Drink> = {
  goods: mergedGoods,
  recipe: inParts<Drink['recipe']>(eachCup(() => byLane(mergedRow))),
  milkFoam: inParts(),
  brewing: inParts<Drink['brewing']>(eachCup(() => inParts<Brewing>())),
  addOns: inParts<Drink['addOns']>({ levels: byLane(inParts<AddOn>({ reductions })), rates }),
  temperature: inParts<Drink['temperature']>({ levels, rates }),
  sweetness: inParts<Drink['sweetness']>({ levels, rates, coldPercent: byAmount }),
  making: inParts(),
}
