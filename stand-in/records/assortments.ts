import { firstGoods, goodsTitled, type Goods, type Title } from './goods'

/** What each family of machines sells. Without an entry, or if its goods were deleted, it sells the `firstGoods`. */
const sold: Partial<Record<number, readonly Title[]>> = {
  3: ['Soft ice cream'],
  4: ['Fresh-pressed juice'],
  5: ['Bubble tea'],
  6: ['Apples', 'Bananas', 'Oranges'],
  7: ['Braised beef with rice', 'Tomato and egg noodles', 'Sandwich'],
  8: ['Caffè latte', 'Cold brew coffee'],
  9: ['Kids’ car'],
  10: ['Pizza Margherita'],
  11: ['Bubble tea'],
  12: ['Set yogurt'],
  13: ['Tomato and egg noodles', 'Instant noodles'],
  14: ['Cotton candy'],
  15: ['French fries'],
  16: ['Cheeseburger'],
  18: ['French fries', 'Cola 330 ml'],
}
export function soldBy(family: number, goods: readonly Goods[]): Goods[] {
  const own = goodsTitled(sold[family] ?? [], goods)
  return own.length ? own : firstGoods(goods)
}

type Filling = readonly [first: readonly Title[], others: readonly Title[]]
const tea: Filling = [
  ['Paper cups 90 mm', 'Paper cups 90 mm', 'Straws', 'Sealing film'],
  ['Black tea', 'Milk base', 'Fructose syrup', 'Tapioca pearls', 'Coconut jelly', 'Cocoa powder', 'Vanilla syrup'],
]
/** What the lanes hold, by family: `first` in this order, then `others` in turn. Without an entry, what the family sells. */
const fillings: Partial<Record<number, Filling>> = {
  3: [
    ['Ice cream mix', 'Milk base', 'Vanilla syrup', 'Cocoa powder', 'Fructose syrup', 'Coconut jelly'],
    ['Paper cups 90 mm'],
  ],
  4: [['Fruit for pressing', 'Paper cups 90 mm', 'Cup lids'], []],
  5: tea,
  8: [
    ['Paper cups 90 mm', 'Paper cups 90 mm', 'Cup lids', 'Cup lids'],
    ['Espresso beans', 'Milk base', 'Cocoa powder', 'Vanilla syrup', 'Fructose syrup'],
  ],
  9: [[], ['Kids’ car']],
  11: tea,
  12: [['Paper cups 90 mm'], ['Set yogurt', 'Cocoa powder', 'Coconut jelly']],
  13: [[], ['Instant noodles', 'Ham sausage']],
  14: [[], ['Sugar']],
  15: [['French fries', 'French fries'], ['Ketchup']],
}
/** In families without `fillings`, `turn` shifts the goods, so that machines differ. */
export function goodsInLane(
  position: number,
  family: number,
  turn: number,
  goods: readonly Goods[],
): Goods | undefined {
  const filling = fillings[family]
  if (!filling) {
    const choice = soldBy(family, goods)
    return choice[(turn + position) % choice.length]
  }
  const [first, others] = filling
  const title = first[position] ?? others[(position - first.length) % others.length]
  return title && goodsTitled([title], goods)[0]
}
