import { expect, it } from 'vitest'
import type { ChannelRecord } from '@/api/lanes'
import { suggestedLanes, iceCreamOf } from './iceCream'

const lane = (title: string, retail: unknown, discount: unknown = 0, member: unknown = 0, cost: unknown = 0) =>
  ({
    channel_goods_title: title,
    channel_goods_price: retail,
    channel_goods_promotion_price: discount,
    channel_goods_member_price: member,
    channel_goods_cost_price: cost,
  }) as ChannelRecord

// The expected prices: retail, discount, discount price in percent of retail, member, cost.
it.each([
  ['a lane without a discount counts in full', [lane('A', 10, 8), lane('B', 5)], 'A+B', '15.00 13.00 86.67 13.00 0.00'],
  ['no discount at all', [lane('A', 10), lane('B', 5)], 'A+B', '15.00 0.00 0.00 0.00 0.00'],
  ['members pay less for one lane', [lane('A', 10, 8, 7), lane('B', 5, 4)], 'A+B', '15.00 12.00 80.00 11.00 0.00'],
  ['only members pay less', [lane('A', 10, 0, 9), lane('B', 5)], 'A+B', '15.00 0.00 0.00 14.00 0.00'],
  [
    'prices as texts, and sums that floats get wrong',
    [lane('A', '0.10', 0, 0, 1.1), lane('B', 0.2, 0, 0, 2.2)],
    'A+B',
    '0.30 0.00 0.00 0.00 3.30',
  ],
  ['a lane without goods', [lane('A', 10), lane('', 0)], 'A', '10.00 0.00 0.00 0.00 0.00'],
  ['no lanes', [], '', '0.00 0.00 0.00 0.00 0.00'],
])("sums up the prices of an ice cream's lanes: %s", (_, lanes, name, prices) => {
  const { title, price, discount, rate, member, cost } = iceCreamOf(lanes)
  expect([title, [price, discount, rate, member, cost].join(' ')]).toEqual([name, prices])
})

// The editor shows two columns of lanes: 2 to 4, and 5 to the last but one. Each extra space stands for a lane without goods.
it.each([
  ['Ice  Berry Cocoa Mango Nuts Cups', 'Berry Mango'],
  ['Ice Berry Cocoa Mint   Cups', 'Berry'],
  ['Ice Cups', ''],
])('suggests the first goods of each column for a new ice cream: from "%s" it takes "%s"', (fillings, first) => {
  const lanes = fillings.split(' ').map(title => lane(title, 1))
  expect(
    suggestedLanes(lanes)
      .map(one => one.channel_goods_title)
      .join(' '),
  ).toBe(first)
})
