/*
 * Checks what the tiles of lanes, lockers and drinks say, in Chinese. `lane` builds a record with
 * usual values that a row can override, and `said` flattens the tile made from it into one line of
 * text. As that line has everything the tile says, a row also proves what is left out, such as the
 * prices of a milk-tea lane.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import type { CollocationRecord } from '@/api/drinks'
import type { ChannelRecord } from '@/api/lanes'
import { allMachineDev } from '@/deployment/devices'
import { setLocale } from '@/language'
import { machineDrinkTile } from './drinkTile'
import { laneTile } from './laneTile'

// The expected texts are Chinese, so the language must be set before a tile is made.
beforeAll(() => setLocale('zh'))

const { iceCreamII, iceCreamIII } = allMachineDev
/** Families: 1 packaged goods, 3 ice cream, 4 juice, 5 milk tea, 9 children's cars, 15 french fries. */
const lane = (channel_device_type: number, new_channel_name: string, more: Partial<ChannelRecord> = {}) =>
  ({
    channel_device_type,
    new_channel_name,
    channel_state: 1,
    channel_goods_id: 5,
    channel_goods_title: 'Cola',
    channel_goods_price: '3.5',
    channel_stock: 6,
    channel_capacity: 8,
    ...more,
  }) as ChannelRecord
/**
 * Joins the parts in a fixed order of its own, not the order on the screen, and drops those that
 * are missing. `how` passes on options such as `stockOnly`.
 */
const said = (one: ChannelRecord, how = {}) => {
  const { figures, title, instead, mark, warning, name, state } = laneTile(one, how)
  const values = figures.map(({ label, value }) => `${label} ${value}`)
  return [instead, title, mark, ...values, warning, name, state?.text].filter(Boolean).join('; ')
}
/**
 * The record of `lane` has only a retail price, '3.5', which is shown with two decimals; the other
 * two prices read as not set.
 */
const prices = '零售价 3.50; 折扣价 未设置; 会员价 未设置'

// The family decides which figures appear: packaged goods and pizza show prices and stock, ice
// cream shows prices without stock, and milk tea and coffee show neither. Sauces and toppings for
// ice cream are counted separately, so lane 03 is sauce 2 and lane 07 topping 3.
describe('the tile', () => {
  it.each([
    ['a lane', lane(1, '01'), `Cola; ${prices}; 库存/容量 6/8; 货道号：01; 正常`],
    [
      'a lane without goods',
      lane(1, '01', { channel_goods_id: 0, channel_state: 2 }),
      `选择商品; ${prices}; 库存/容量 6/8; 货道号：01; 异常`,
    ],
    ['a sauce', lane(15, '121'), `Cola; 酱料; ${prices}; 库存/容量 6/8; 货道号：121; 正常`],
    ['ice cream', lane(3, '01', { channel_device_dev: iceCreamII }), `Cola; ${prices}; 货道号：01; 正常`],
    [
      'a sauce for ice cream',
      lane(3, '03', { channel_device_dev: iceCreamII }),
      `Cola; ${prices}; 酱料2; 货道号：03; 正常`,
    ],
    [
      'a topping for ice cream',
      lane(3, '07', { channel_device_dev: iceCreamII }),
      `Cola; ${prices}; 辅料3; 货道号：07; 正常`,
    ],
    ['the cups for ice cream', lane(3, '08', { channel_device_dev: iceCreamII }), 'Cola; 货道号：08; 正常'],
    [
      'lane 02 of the ice-cream machine III, without prices',
      lane(3, '02', { channel_device_dev: iceCreamIII }),
      'Cola; 货道号：02; 正常',
    ],
    ["a juice machine's fruit", lane(4, '01'), `Cola; ${prices}; 库存/容量 6/8; 货道号：01; 正常`],
    ["a juice machine's cups", lane(4, '02'), 'Cola; 货道号：02; 正常'],
    ['milk tea', lane(5, '06'), 'Cola; 货道号：06; 正常'],
    ['coffee', lane(8, '06'), 'Cola; 货道号：06; 正常'],
    ['pizza', lane(10, '06'), `Cola; ${prices}; 库存/容量 6/8; 货道号：06; 正常`],
    ["a children's car", lane(9, '01'), 'Cola; 货道号：01; 正常'],
  ])('shows %s', (_, one, says) => expect(said(one)).toBe(says))

  it('with `stockOnly` hides the number, state and capacity of a lane', () =>
    expect(said(lane(1, '01'), { stockOnly: true })).toBe(`Cola; ${prices}; 库存 6`))

  // An undefined `use` reads like 0 but has no tone, so it isn't marked as bad.
  it.each([
    [1, '已使用', 'good'],
    [0, '未使用', 'bad'],
    [undefined, '未使用', undefined],
  ])('shows a locker with `use` %s as %s', (use, text, tone) => {
    const tile = laneTile(lane(1, '01', { channel_self: 1 }), { use })
    // The record still has goods and a price, but a locker must show neither; the empty array
    // matches only if there are no figures at all.
    expect(tile).toMatchObject({ instead: '自提格子', figures: [], state: { text } })
    expect([tile.title, tile.state?.tone]).toEqual([undefined, tone])
  })
})

it.each([
  [1, '正常', 'good'],
  [0, '禁用', 'bad'],
])('shows a drink with its prices and its state %s', (coll_state, text, tone) => {
  const prices = { coll_price: 9, coll_discount_price: 6, coll_member_price: 4 }
  // Only a state that equals 0 as a number disables a drink. The cast allows a record with just
  // the fields this test needs.
  const tile = machineDrinkTile({ cate_title: 'Milk tea', coll_state, ...prices } as CollocationRecord)
  expect(tile).toMatchObject({ title: 'Milk tea', state: { text, tone } })
  expect(tile.figures.map(({ label, value }) => `${label} ${value}`)).toEqual([
    '零售价 9.00',
    '折扣价 6.00',
    '会员价 4.00',
  ])
})
