/*
 * Checks the calculations on order lines: pieces received, membership in a promotion, the fare of
 * a children's car, a member's saving and the total of weighed goods. The same field can arrive as
 * a number, a text or a list, so the tables mix these forms. For shipped pieces, the machine
 * family decides which field for failures counts.
 */
import { describe, expect, it } from 'vitest'
import { machineFamilies } from './machineFamilies'
import { carFare, percentOff, shippedCount, isInPromotion, weighedTotal } from './orders'

// The brackets hold the quantity, the result and the two fields for failures, in the order in
// which the test unpacks them. One piece with two failures gives 0, not -1. The 9 in the ice-cream
// row must be ignored: 2 - 1 leaves 1.
describe('the amount that a customer received from', () => {
  // The second number in brackets is the result: 1 not shipped, 2 shipped, 3 error, 4 shipping.
  it.each([
    ['a vending machine with two failed lanes', 1, [3, 4, ['02', '03'], 2], 1],
    ['a vending machine with more failures than pieces', 1, [1, 3, '02', 2], 0],
    ['a vending machine that is still dispensing', 1, [3, 4, [], 0], 0],
    ["a vending machine that hasn't dispensed", 1, [3, 1, '', 0], 0],
    ['a vending machine without failures', 1, ['3', 2, '', 0], 3],
    ['a french-fries machine with a failed lane', 15, [2, 3, ['01'], '1'], 1],
    ['an ice-cream machine, which has another field for failures', 3, [2, 3, '1', 9], 1],
    ["an ice-cream machine that hasn't dispensed", 3, [2, 1, 1, 0], 0],
    ['a milk-tea machine', 5, [3, 3, [], 1], 2],
    ['a coffee machine', 8, [2, 2, [], 1], 2],
    ['a weighing cabinet, in grams', 6, [250, undefined, undefined, undefined], 250],
    ['a hamburger machine that has shipped', 16, [1, 2, [], 0], 1],
    ['a hamburger machine that failed', 16, [1, 3, [], 0], 0],
  ] as const)('%s', (_, family, [num, result, failure, fail], got) => {
    const line = { detail_goods_num: num, detail_out_result: result }
    expect(shippedCount(family, { ...line, detail_new_channel_failure: failure, detail_channel_fail: fail })).toBe(got)
  })

  // The two fields for failures differ, so the count tells which one was subtracted from 9: 7
  // means detail_channel_fail, 8 means detail_new_channel_failure, and 9 means neither.
  it('each family of machines is counted by its own field for failures', () => {
    const line = { detail_goods_num: 9, detail_out_result: 3, detail_new_channel_failure: 1, detail_channel_fail: 2 }
    const withCount = (count: number) =>
      Object.entries(machineFamilies).flatMap(([name, family]) => (shippedCount(family, line) === count ? name : []))
    const machines = ['saleType', 'freshType', 'riceType', 'pizzaType', 'diyMilkTeaType', 'noodleType']
    // Both sides are sorted, because this list isn't in the order of machineFamilies. The two
    // lists below are.
    expect(withCount(7).sort()).toEqual([...machines, 'frenchFriesType', 'milkTeaType', 'coffeeType'].sort())
    expect(withCount(8)).toEqual(['iceCreamType', 'juiceType', 'yogurtType'])
    // The car, cotton-candy, hamburger and soda-water families are in none of the three lists, so
    // a new family that is missing here makes no test fail.
    expect(withCount(9)).toEqual(['weightType'])
  })
})

describe('an order line', () => {
  // detail_active_cid holds either a promotion's id, which has to equal the second argument, or
  // lanes, which have to include detail_channel_id. Lane 2 must not match 43002 just because its
  // digit occurs there. A promotion of 0 means that the order has none, and then even a matching
  // lane doesn't count.
  it.each([
    ['belongs to the promotion that it names', { detail_active_cid: '12' }, 12, true],
    [
      'belongs to a promotion that covers its lane, if the lanes arrive as a text',
      { detail_active_cid: '43002,43003', detail_channel_id: 43003 },
      12,
      true,
    ],
    [
      'belongs to a promotion that covers its lane, if the lanes arrive as a list',
      { detail_active_cid: [43002, 43003], detail_channel_id: '43003' },
      12,
      true,
    ],
    ["doesn't belong to a promotion for other lanes", { detail_active_cid: [43002], detail_channel_id: 2 }, 12, false],
    [
      "doesn't belong to a promotion for certain lanes if its own lane is unknown",
      { detail_active_cid: '43002' },
      12,
      false,
    ],
    [
      "doesn't belong to a promotion for other lanes, if these arrive as a text",
      { detail_active_cid: '43002,43003', detail_channel_id: 43004 },
      12,
      false,
    ],
    ["doesn't belong to any promotion if its order has none", { detail_active_cid: 0 }, 0, false],
    [
      "doesn't belong to its lane's promotion if its order has none",
      { detail_active_cid: [43002], detail_channel_id: 43002 },
      0,
      false,
    ],
  ])('%s', (_, line, promotion, takesPart) => {
    expect(isInPromotion(line, promotion)).toBe(takesPart)
  })
})

// The first 30 minutes cost 0.1 each and later ones 0.2, so 45 minutes cost 3 + 3 = 6.00. For 200
// minutes the sum of 37 is limited to the maximum of 20.
it.each([
  [20, '2.00'],
  [30, '3.00'],
  [45, '6.00'],
  ['200', '20.00'],
  ['', '0.00'],
])("%s minutes in a children's car cost %s", (minutes, fare) => {
  expect(carFare(minutes, { before_time: 30, before_money: 0.1, after_money: '0.2', top_money: 20 })).toBe(fare)
})
// An empty maximum means no limit, not a limit of 0: 30 × 0.1 + 170 × 0.2 = 37.00.
it('calculates a fare without a maximum', () => {
  expect(carFare(200, { before_time: 30, before_money: 0.1, after_money: 0.2, top_money: '' })).toBe('37.00')
})

// A rate of 8.5 means paying 85 percent. The result has to be exact, while (10 - 8.8) × 10 as
// floats falls just short of 12.
it.each([
  [8.5, 15],
  ['8.8', 12],
])('a member who pays %s tenths saves %i percent', (rate, percent) => {
  expect(percentOff(rate)).toBe(percent)
})

// Quantities are in grams: 5 × 250 / 500 + 12.9 × 1000 / 500 = 28.3. A discount price that is
// zero, empty or higher than the normal one is ignored, hence 14.22 + 4 + 4 + 4 = 26.22. One
// unknown price makes the whole total undefined, rather than a sum that is too low.
it.each([
  [
    'at prices per 500 g',
    [
      { goods_price: '5.00', detail_goods_num: '250' },
      { goods_price: 12.9, detail_goods_num: 1000 },
    ],
    28.3,
  ],
  [
    'at the discount price if that is lower',
    [
      { goods_price: '15.80', promo_price: '14.22', detail_goods_num: 500 },
      { goods_price: 4, promo_price: '0.00', detail_goods_num: 500 },
      { goods_price: 4, promo_price: 5, detail_goods_num: 500 },
      { goods_price: 4, promo_price: '', detail_goods_num: 500 },
    ],
    26.22,
  ],
  [
    'only if all prices are known',
    [
      { goods_price: 5, detail_goods_num: 250 },
      { goods_price: null, detail_goods_num: 10 },
    ],
    undefined,
  ],
  ['only if there are goods', [], undefined],
])('adds up goods of a weighing cabinet %s', (_, lines, total) => expect(weighedTotal(lines)).toBe(total))
