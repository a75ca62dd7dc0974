/*
 * Tests the rules for pickup codes without rendering a page: which machines take codes, which
 * lanes or drinks can be selected, and what order results. The selection is passed in and a new
 * one returned, so most cases are a table of machine, lane and pieces with the expected result.
 * Machines that sell from lanes and machines that mix drinks have separate rules and separate
 * orders. The helpers build small records whose ids, names and internal numbers differ, so that a
 * mix-up of them shows in the result.
 */
import { describe, expect, it } from 'vitest'
import type { CollocationRecord } from '@/api/drinks'
import type { ChannelRecord } from '@/api/lanes'
import type { DrinkChoice } from '@/api/members'
import { allMachineDev } from '@/deployment/devices'
import * as rules from './codeRules'
import {
  canToggleAddOn,
  drinkOrder,
  isLocked,
  isMarked,
  laneFault,
  laneOrder,
  mostOf,
  stillInLanes,
  stillMixed,
  takesCodes,
  temperaturesOf,
  withLaneToggled,
  type CodeMachine,
  type Piece,
} from './codeRules'

const { milkTeaI, milkTeaII, milkTeaIII, milkTeaV, milkTeaIX, iceCreamII, iceCreamIII } = allMachineDev

/**
 * The model defaults to 0, for families where the case doesn't depend on it.
 */
const machine = (type: number, dev = 0): CodeMachine => ({ code: 'A7', id: 7, type, dev })
/** A lane whose internal number is 20 more than the displayed one. */
const lane = (new_channel_name: string, more: Partial<ChannelRecord> = {}) =>
  ({
    new_channel_name,
    channel_name: String(Number(new_channel_name) + 20),
    channel_id: Number(new_channel_name) + 70,
    channel_goods_id: 5,
    channel_stock: 3,
    channel_state: 1,
    ...more,
  }) as ChannelRecord
/**
 * Builds a selection in the given sequence, which matters because some orders keep it.
 */
const pieces = (...chosen: (readonly [name: string, num: number])[]): Piece[] =>
  chosen.map(([name, num]) => ({ lane: lane(name), num }))
/**
 * One piece from each of the lanes 01 to 10, which is exactly the limit. Lane 11 is therefore the
 * first one outside the selection.
 */
const ten = pieces(...Array.from({ length: 10 }, (_, n) => [String(n + 1).padStart(2, '0'), 1] as const))

it('allows codes only for certain families, models and screens', () => {
  // Tries the families 0 to 18 with a screen, so that a family allowed by mistake would appear in
  // the list.
  const taking = Array.from({ length: 19 }, (_, type) => type).filter(type => takesCodes({ type, dev: 0, screen: 1 }))
  expect(taking).toEqual([1, 2, 3, 4, 5, 10, 15, 16, 18])
  // Without a screen, family 1 is refused but family 2 still takes codes. In family 5 the model
  // decides.
  expect([1, 2].map(type => takesCodes({ type, dev: 1, screen: 2 }))).toEqual([false, true]) // 2: no screen
  expect([milkTeaI, milkTeaII].map(dev => takesCodes({ type: 5, dev }))).toEqual([true, false])
})

describe('the state of a lane', () => {
  // Each row has the machine, the lane, the pieces selected so far, the expected look and the
  // expected fault. The same full selection has three outcomes for lane 11: a message on a vending
  // machine, a locked lane for pizza, and no limit for hamburgers. A lane that is itself among the
  // ten stays unlocked, so that it can be deselected. Parts that belong to each portion, such as
  // cups, are marked and locked together.
  it.each([
    ['of a vending machine', machine(1), lane('01'), [], '', ''],
    ['that is out of order', machine(2), lane('01', { channel_state: 2 }), [], '', ''],
    ['without goods', machine(15), lane('01', { channel_goods_id: 0 }), [], '', 'pages.machine.channelUnBindGoods'],
    ['that is a locker', machine(1), lane('01', { channel_self: 1 }), [], 'locked', ''],
    ['that is a locker of fresh food', machine(2), lane('01', { channel_self: 1 }), [], 'locked', ''],
    [
      'with ten pieces selected from another lane',
      machine(1),
      lane('11'),
      pieces(['01', 10]),
      '',
      'pages.market.maxSelectGoodsTip',
    ],
    ['with one of ten selected pieces', machine(1), lane('01'), ten, 'marked', ''],
    ['with the ice cream', machine(3, iceCreamII), lane('01'), [], 'marked locked', ''],
    ['with the cups', machine(3, iceCreamII), lane('08'), [], 'marked locked', ''],
    ['with a sauce', machine(3, iceCreamII), lane('02'), [], '', ''],
    ['with a sauce that every ice cream has', machine(3, iceCreamIII), lane('02'), [], 'marked locked', ''],
    ['with the fruit of a juice', machine(4), lane('02'), [], 'marked locked', ''],
    ['with a pizza', machine(10), lane('11'), pieces(['01', 1]), '', ''],
    ['that has no pizza left', machine(10), lane('11', { channel_stock: 0 }), [], 'locked', ''],
    ['with ten pizzas selected from other lanes', machine(10), lane('11'), ten, 'locked', ''],
    ['with one of ten selected pizzas', machine(10), lane('10'), ten, 'marked', ''],
    ['with ten hamburgers selected from other lanes', machine(16), lane('11'), ten, '', ''],
  ])('%s', (_, machine, lane, chosen, looks, fault) => {
    const look = [isMarked(machine, lane, chosen) && 'marked', isLocked(machine, lane, chosen) && 'locked']
    expect(look.filter(Boolean).join(' ')).toBe(looks)
    // No fault is undefined, which becomes the empty text of the table.
    expect(laneFault(machine, lane, chosen) ?? '').toBe(fault)
  })
  // A tap on a new lane appends it with one piece. A tap on a selected lane removes it whatever
  // its number, so the 3 pieces of lane 01 go at once.
  it('changes with each tap', () => {
    const marked = withLaneToggled(lane('02'), pieces(['01', 3]))
    expect(marked).toEqual(pieces(['01', 3], ['02', 1]))
    expect(withLaneToggled(lane('01'), marked)).toEqual(pieces(['02', 1]))
  })
  it('stays "selected" unless the lane has other goods, or no pizza left', () => {
    const lanes = [lane('01', { channel_stock: 0 }), lane('02', { channel_goods_id: 6 }), lane('03')]
    // The selection has goods 5 throughout. Lane 02 now has goods 6 and lane 04 is gone, so both
    // are dropped. Lane 01 is empty, which matters for pizza (10) but not for a vending machine
    // (1). The numbers and the sequence of the rest are kept.
    const kept = (type: number) =>
      stillInLanes(machine(type), lanes, pieces(['03', 2], ['02', 1], ['01', 1], ['04', 1])).map(
        ({ lane, num }) => `${lane.new_channel_name} × ${num}`,
      )
    expect([kept(1), kept(10)]).toEqual([['03 × 2', '01 × 1'], ['03 × 2']])
  })
})

it('limits all kinds together to ten pieces', () => {
  const chosen = pieces(['01', 3], ['02', 5])
  // 3 + 5 leaves 2 of the 10 pieces. Each kind may grow by these 2, so the limits are 3 + 2 = 5
  // and 5 + 2 = 7.
  expect(chosen.map(one => mostOf(one, chosen, 10))).toEqual([5, 7])
})

describe('an order', () => {
  // Lane 03 has the channel id 73 and the internal number 23. In the expected orders,
  // `channel_name` has the displayed names, the goods have the ids, and `stock_json` has the
  // internal numbers as its keys.
  const lanes = ['01', '02', '03', '05', '08'].map(name => lane(name))
  const goods = (...lanes: number[]) => lanes.map(channel_id => ({ channel_id, goods_id: 5 }))
  const one = (...lanes: number[]) => goods(...lanes).map(line => ({ ...line, goods_num: 1 }))
  it.each<[expected: string, CodeMachine, Piece[], object | undefined]>([
    [
      'contains the number of each kind, in the sequence of selection',
      machine(1),
      pieces(['03', 4], ['01', 1]),
      {
        channel_name: '03,01',
        shopp_arr: { orderReqs: [{ channel_id: 73, goods_id: 5, goods_num: 4 }, ...one(71)] },
      },
    ],
    ...[10, 15, 16, 18].map((type): [string, CodeMachine, Piece[], object] => [
      `contains the lanes in the sequence of the machine (family ${type})`,
      machine(type),
      pieces(['03', 1], ['01', 1]),
      { channel_name: '01,03', shopp_arr: { orderReqs: one(71, 73) }, stock_json: { 21: 1, 23: 1 } },
    ]),
    [
      'contains the sauces and toppings of an ice cream',
      machine(3, iceCreamII),
      pieces(['05', 1], ['02', 1]),
      { goods_num: 2, channel_name: '02,05', shopp_arr: goods(72, 75), stock_json: { 22: 2, 25: 2 } },
    ],
    [
      'contains no topping for a plain ice cream',
      machine(3, iceCreamII),
      [],
      { goods_num: 2, channel_name: '', shopp_arr: [], stock_json: {} },
    ],
    [
      'contains all toppings on a model that always adds them',
      machine(3, iceCreamIII),
      [],
      {
        goods_num: 2,
        channel_name: '02,03,05',
        shopp_arr: goods(72, 73, 75),
        stock_json: { 22: 2, 23: 2, 25: 2 },
      },
    ],
    ['contains the number of juices', machine(4), [], { goods_num: 2, channel_name: '01' }],
    ["isn't created if no goods are selected", machine(2), [], undefined],
    ["isn't created if no pizza is selected", machine(10), [], undefined],
  ])('%s', (_, machine, chosen, expected) => {
    // The last argument is the number of portions. It counts for ice cream and juice, where 2
    // portions take 2 from each topping's lane; elsewhere the selected pieces have their own
    // numbers.
    const order = laneOrder(machine, lanes, chosen, 2)
    // The goods and the stock are sent as JSON text. They are parsed here, so that the comparison
    // doesn't depend on the spacing or on the sequence of keys.
    const read = Object.entries(order ?? {}).map(([name, value]) => [
      name,
      name.includes('_arr') || name.includes('json') ? JSON.parse(String(value)) : value,
    ])
    expect(order && Object.fromEntries(read)).toEqual(expected)
  })
})

// Family 3 returns no order without lanes, whereas a juice (4) needs no information from them and
// is still ordered.
it('creates no order for ice cream if the server returns no lanes, since toppings could be missing', () =>
  expect([3, 4].map(type => Boolean(laneOrder(machine(type), [], [], 2)))).toEqual([false, true]))

describe('a drink', () => {
  const drink = (id: number, channel_name = '06,08') =>
    ({ cate_id: id, coll_goods_id: id + 100, cate_title: `Drink ${id}`, channel_name }) as CollocationRecord
  const addOn = (name: string) => ({
    goods_title: `Pearls ${name}`,
    channel_id: Number(name),
    goods_id: 9,
    channel_name: name,
  })
  // The recipe allows one add-on (`coll_set`) out of two. In `sweet` and `temp`, `type` is the
  // preset number, and `opt` tells whether the buyer may change it.
  const choice = {
    add: [addOn('13'), addOn('14')],
    coll_set: 1,
    sweet: { type: 2, opt: 1 },
    temp: { type: 4, opt: 0 },
  }

  // Has the same name as the tested function, which is why that one is called through `rules`. It
  // adds a machine of family 5.
  const chosenDrink = (drink: CollocationRecord, options: DrinkChoice, dev = milkTeaI) =>
    rules.chosenDrink(drink, options, machine(5, dev))

  it('starts with the options of its recipe, and takes no more add-ons than the recipe allows', () => {
    const chosen = chosenDrink(drink(1), choice)
    expect(chosen).toMatchObject({
      num: 1,
      sweetness: { number: 2, isOpen: true },
      temperature: { number: 4, isOpen: false },
    })
    const [first, second] = chosen.addOns
    // With a limit of one, the second add-on is available until the first is chosen. The chosen
    // one can still be toggled, or it could never be removed again. A limit of 0 blocks add-ons
    // from the start.
    expect(canToggleAddOn(chosen, second!)).toBe(true)
    first!.isChosen = true
    expect([first!, second!].map(one => canToggleAddOn(chosen, one))).toEqual([true, false])
    expect(canToggleAddOn(chosenDrink(drink(1), { add: choice.add, coll_set: 0 }), second!)).toBe(false)
  })
  it('is sent with its options, and with the amount from each lane', () => {
    // The comma at the end of '08,' must not produce a lane without a name.
    const [tea, milk] = [
      chosenDrink(drink(1), choice),
      { ...chosenDrink(drink(2, '08,'), { add: [], coll_set: 0 }), num: 3 },
    ]
    tea.addOns[0]!.isChosen = true
    const { shopp_arr, stock_json, ...others } = drinkOrder(machine(5, milkTeaI), [tea, milk])!
    // A drink order has just the two JSON fields, unlike an order from lanes, which also names its
    // lanes or its number.
    expect(others).toEqual({})
    // The one tea takes 1 each from 06 and 08, and 1 from 13 for its pearls. The three milk drinks
    // take 3 more from 08, which makes 4.
    expect(JSON.parse(stock_json!)).toEqual({ '06': 1, '08': 4, '13': 1 })
    const fixed = { active_discount: 0, active_id: 0 }
    expect(JSON.parse(shopp_arr!)).toEqual({
      code: 'A7',
      type: 5,
      orderReqs: [
        { ...fixed, coll_goods_id: 101, goods_num: 1, sweet: 2, temp: 4, detail: [{ channel_id: 13, goods_id: 9 }] },
        { ...fixed, coll_goods_id: 102, goods_num: 3, sweet: 0, temp: 0, detail: [] },
      ],
    })
    // An empty selection gives no order at all, rather than one with an empty list.
    expect(drinkOrder(machine(5, milkTeaI), [])).toBeUndefined()
  })
  it('is dropped if the machine no longer mixes it', () => {
    const chosen = [drink(1), drink(2)].map(one => chosenDrink(one, choice))
    // The drinks on offer are new objects, so they have to be matched by an id and not by
    // identity. What is returned is the earlier choice with its options, not the fresh record.
    expect(stillMixed([drink(2), drink(3)], chosen)).toEqual([chosen[1]])
  })
  it('that is only served hot stays hot, although some models store another number for that', () => {
    // The number arrives as text here, and has to be converted before it is compared. Three of the
    // models turn this 3 into 4, the number for hot, and the last one keeps it.
    const fourth = { ...choice, temp: { type: '3' as never, opt: 0 } }
    const models = [milkTeaI, milkTeaV, milkTeaIX, milkTeaIII]
    const temperatures = models.map(dev => chosenDrink(drink(1), fourth, dev).temperature.number)
    expect(temperatures).toEqual([4, 4, 4, 3]) // 3 is room temperature
  })
  it("can't have room temperature on one model", () => {
    expect([milkTeaI, milkTeaV].map(dev => temperaturesOf(machine(5, dev)))).toEqual([
      [0, 1, 2, 3, 4],
      [0, 1, 2, 4],
    ])
  })
})
