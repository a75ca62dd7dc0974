/*
 * Defines the goods, their categories and tags, and supplies the starting records of each.
 * Positions in the constant lists serve as ids: a row of `shelf` gives `master_id`, a row of
 * `shelves` gives `cate_id`, both counted from 1. `goodsTitled` relies on this to get from a fixed
 * title to a current record, even after the record was renamed. `goodsRecords` builds the lists,
 * and the lookups then work on whatever goods the caller passes in.
 */
import { table, type RecordOf } from '../table'

export const categories = table('cate_id', { cate_id: 0, cate_title: '', cate_alias_title: '', cate_img: '' })
export const aCategory = categories.make

/** `label_colour`: red, green, blue and alpha, joined by commas. */
export const tags = table('label_id', { label_id: 0, label_title: '', label_colour: '10,95,74,1' })
export const aTag = tags.make

/** The operator's goods, with the field names of replies. Requests mostly say `goods_` instead of `master_`. */
export const goods = table(
  'master_id',
  {
    master_id: 0,
    master_title: '',
    master_alias_title: '',
    master_cate: 0,
    master_cost_price: 0,
    master_price: 0,
    master_promotion_price: 0,
    master_discount_rate: 0,
    master_member_price: 0,
    goods_tax: 0,
    master_code: '',
    master_cover: '',
    master_show: '',
    master_distribution: 1,
    master_desc: '',
    master_alias_desc: '',
    /** Tag ids, joined by commas. */
    label: '',
    network: '',
    networkIntegral: '',
  },
  id => ({ master_title: `Product ${id}`, master_cover: `/pictures/goods/${id}.svg` }),
)
export type Goods = RecordOf<typeof goods>
/**
 * Called on its own, detached from the table, so `make` must work without `this`.
 */
export const aGoods = goods.make

/** Titles of the categories, and folders of their goods' pictures. */
const shelves = [
  ['Drinks', 'drinks'],
  ['Snacks', 'snacks'],
  ['Dairy', 'dairy'],
  ['Meals', 'meals'],
  ['Coffee', 'coffee'],
  ['Ingredients', 'materials'],
  ['Supplies', 'supplies'],
  ['Fruit', 'fruit'],
] as const
/**
 * Categories count from 1, hence the subtraction: `coverOf(7, 1)` gives `/pictures/drinks/7.svg`.
 * A category outside 1 to 8 throws, because the `!` merely silences the type check.
 */
const coverOf = (id: number, category: number) => `/pictures/${shelves[category - 1]![1]}/${id}.svg`
/** Ingredients and supplies, which aren't sold on their own. */
const materialCategories = [6, 7]
/**
 * The numbers 6 and 7 are the places of Ingredients and Supplies in `shelves`, so reordering that
 * list means changing them too.
 */
export const isMaterial = ({ master_cate }: Goods): boolean => materialCategories.includes(master_cate)

/** Sold by machines whose family has no goods in `assortments.ts`. Goods that are added later aren't included. */
export const firstGoods = (goods: readonly Goods[]): Goods[] =>
  goods
    .filter(one => !isMaterial(one))
    .sort((one, other) => one.master_id - other.master_id)
    .slice(0, 24)

/**
 * Append new rows at the end. The row number fixes the id, the path of the picture, and which
 * goods get a promotion, member price or tags, so an insertion would shift them all.
 */
const shelf = [
  ['Cola 330 ml', 3.5, 1],
  ['Lemon tea', 4, 1],
  ['Fresh milk', 5, 3],
  ['Wholegrain cookies', 6.8, 2],
  ['Chocolate bar', 7.5, 2],
  ['Cold brew coffee', 12, 5],
  ['Mineral water', 2, 1],
  ['Apple juice', 6, 1],
  ['Sandwich', 15, 4],
  ['Unsweetened oolong tea 500 ml', 5, 1],
  ['Sparkling water (white peach)', 5.5, 1],
  ['Salted potato chips 70 g', 7.9, 2],
  ['Mixed nuts for every day of the week, 7 bags of 25 g (cranberries, cashews, walnuts)', 29.9, 2],
  ['Set yogurt', 6.5, 3],
  ['Chicken salad', 22, 4],
  ['Braised beef with rice', 26, 4],
  ['Tomato and egg noodles', 18, 4],
  ['Caffè latte', 14, 5],
  ['“Night Owl” energy drink ⚡', 8, 1],
  ['Seaweed rolls', 9.9, 2],
  ['Coconut water', 8.5, 1],
  ['Ham sausage', 3, 2],
  ['Oat milk', 9, 3],
  ['Instant noodles', 6, 2],
  ['Espresso beans', 4, 6],
  ['Milk base', 2, 6],
  ['Fructose syrup', 1, 6],
  ['Black tea', 2, 6],
  ['Tapioca pearls', 2, 6],
  ['Cocoa powder', 1.5, 6],
  ['Coconut jelly', 2, 6],
  ['Vanilla syrup', 1, 6],
  ['Paper cups 90 mm', 0.5, 7],
  ['Sealing film', 0.5, 7],
  ['Cup lids', 0.5, 7],
  ['Straws', 0.5, 7],
  ['Kids’ car', 0, 7],
  ['Ice cream mix', 10, 6],
  ['Sugar', 2, 6],
  ['Ketchup', 1, 6],
  ['Fruit for pressing', 12, 6],
  ['Apples', 9.9, 8],
  ['Bananas', 7.9, 8],
  ['Oranges', 8.9, 8],
  ['Fresh-pressed juice', 12, 1],
  ['Bubble tea', 12, 1],
  ['Soft ice cream', 10, 3],
  ['Cotton candy', 12, 2],
  ['Pizza Margherita', 28, 4],
  ['French fries', 12, 4],
  ['Cheeseburger', 19, 4],
] as const satisfies (readonly [title: string, price: number, category: number])[]
/**
 * A union of the literal titles, which needs the `as const` above. It lets the compiler reject a
 * misspelt title in `assortments.ts`.
 */
export type Title = (typeof shelf)[number][0]
/** Finds goods by their title in `shelf`, except deleted ones. */
export const goodsTitled = (titles: readonly Title[], goods: readonly Goods[]): Goods[] =>
  titles.flatMap(title => goods.find(one => one.master_id === 1 + shelf.findIndex(([name]) => name === title)) ?? [])
/**
 * Stored with `encodeURIComponent`, so readers have to decode it. Unencoded, the bare percent sign
 * in “50% off” would make `decodeURIComponent` throw.
 */
const described = `<h2>Ice-cold moments</h2><p>The second bottle is <b style="color:#c0342b">50% off</b>. Don’t shake before opening.</p><ul><li>330 ml</li><li>Keeps for 12 months</li></ul>`
/**
 * Multiplying by a percentage gives hundredths, which are rounded before the division: 3.5 at 55
 * percent is 192.5, rounded to 193, so 1.93.
 */
const percentOf = (price: number, percent: number) => Math.round(price * percent) / 100

const cloud: [title: string, category: number][] = [
  ['Soda crackers', 2],
  ['Plum juice', 1],
  ['Honey pomelo tea', 1],
  ['Raisin bun', 4],
  ['Cheesecake', 2],
  ['Almond milk', 3],
  ['Beef jerky', 2],
  ['Mung bean soup', 1],
]

/**
 * Every third product has a promotion at 90 percent, every fourth a member price at 85, every
 * fifth the tags 1 and 2. A price of 0 keeps the discount rate at 0 and gets a fixed cost of 1.2.
 * For the first product `!n` adds an alias, a description and pictures; for the others the spread
 * of `false` adds nothing.
 */
export const goodsRecords = () => ({
  /** The platform's own goods, which operators can copy. */
  cloudGoods: Array.from({ length: 43 }, (_, n) => {
    // The remainder repeats the eight rows over 43 goods. From the second round on, `n` is added
    // to the title to tell them apart: `n` 8 becomes “Soda crackers 8”.
    const [title, master_cate] = cloud[n % cloud.length]!
    // Ids from 9001 to 9043 stay clear of the operator's own goods, which start at 1.
    return aGoods({
      master_id: 9001 + n,
      master_title: n < cloud.length ? title : `${title} ${n}`,
      master_cover: coverOf(9001 + n, master_cate),
      master_price: 4 + (n % 7),
      master_cost_price: 2 + (n % 5),
      master_cate,
    })
  }),
  categories: shelves.map(([cate_title], n) => aCategory({ cate_id: n + 1, cate_title })),
  tags: ['New', 'Bestseller', 'Low sugar'].map((label_title, n) => aTag({ label_id: n + 1, label_title })),
  goods: shelf.map(([master_title, master_price, master_cate], n) =>
    aGoods({
      master_id: n + 1,
      master_title,
      master_cover: coverOf(n + 1, master_cate),
      master_price,
      master_cate,
      master_promotion_price: n % 3 ? 0 : percentOf(master_price, 90),
      master_discount_rate: n % 3 || !master_price ? 0 : 90,
      master_member_price: n % 4 ? 0 : percentOf(master_price, 85),
      master_cost_price: master_price ? percentOf(master_price, 55) : 1.2,
      master_code: String(6901234500000 + n * 17),
      label: n % 5 ? '' : '1,2',
      ...(!n && {
        master_alias_title: '可乐 330ml',
        master_desc: encodeURIComponent(described),
        master_show: JSON.stringify([coverOf(1, 1), coverOf(7, 1)]),
      }),
    }),
  ),
})
