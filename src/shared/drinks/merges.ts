// Three-way merges for a drink, amount by amount. If other goods were chosen, all their prices come with them.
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
import { setDiscountRate, type DrinkGoods } from './goods'

/** Merges lane by lane. The lanes themselves are the server's, since editors can't add any. */
const byLane =
  <Row extends { lane: DrinkLane }>(merge: Merge<Row> = inParts<Row>()): Merge<Row[]> =>
  (mine, base, theirs, onConflict) =>
    theirs.map(row => {
      const of = (rows: readonly Row[]) => rows.find(({ lane }) => lane.name === row.lane.name)
      const [my, old] = [of(mine), of(base)]
      return my && old ? merge(my, old, row, onConflict) : row
    })

/** Merges price by price. A typed discount rate also applies to a price that a colleague has changed. */
const mergedPrices: Merge<DrinkGoods> = (mine, base, theirs, onConflict) => {
  const both = inParts<DrinkGoods>()(mine, base, theirs, onConflict)
  // A discount price that was typed after the rate replaces the rate.
  const isTyped = Number(mine.rate) > 0 && !same(mine.rate, base.rate)
  const isInForce = Number(mine.discount) === Number(priceAt(mine.rate, mine.price))
  if (isTyped && isInForce && !same(both.price, mine.price)) setDiscountRate(both, String(mine.rate))
  return both
}
/** Merges `disabled` separately from the goods. */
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
