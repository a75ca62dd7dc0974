import { describe, expect, it } from 'vitest'
import type { ChannelRecord } from '@/api/lanes'
import { canBeChosen, dispenseCommand, mostLanes } from './dispensing'

const lane = (new_channel_name: string, more: Partial<ChannelRecord> = {}) =>
  ({
    new_channel_name,
    channel_id: Number(new_channel_name),
    channel_goods_id: 5,
    channel_state: 1,
    ...more,
  }) as ChannelRecord

// Machine families: 1 vending machines, 2 fresh-food cabinets, 3 ice cream, 4 juice, 7 boxed meals, 10 pizza, 18 fries and soda.

describe('the command to dispense', () => {
  const lines = (...lanes: number[]) => lanes.map(channel_id => ({ channel_id, goods_id: 5 }))
  const pieces = (...lanes: number[]) => lines(...lanes).map(line => ({ ...line, goods_num: 1 }))
  it.each([
    [
      'orders a piece from each lane',
      1,
      ['02', '01'],
      { channel_name: '02,01', shopp_arr: pieces(2, 1), goods_num: null },
    ],
    ['includes sauces', 18, ['11'], { channel_name: '11', shopp_arr: pieces(11), goods_num: null }],
    ['is missing if nothing is selected', 10, [], undefined],
    [
      'names the toppings of an ice cream',
      3,
      ['01', '02', '05', '08'],
      { channel_name: '02,05', shopp_arr: lines(2, 5), goods_num: 1 },
    ],
    ['names no lane for plain ice cream', 3, ['01', '08'], { channel_name: '', shopp_arr: [], goods_num: 1 }],
    [
      'always names the first lane for juice',
      4,
      ['01', '02', '03'],
      { channel_name: '01', shopp_arr: null, goods_num: 1 },
    ],
    [
      'is empty for a machine without remote dispensing',
      7,
      ['01'],
      { channel_name: null, shopp_arr: [], goods_num: null },
    ],
  ])('%s', (_, family, lanes, command) =>
    expect(
      dispenseCommand(
        family,
        lanes.map(name => lane(name)),
      ),
    ).toEqual(command),
  )
})

it('limits the lanes that dispense together only for vending machines', () =>
  expect([1, 2, 3, 10].map(mostLanes)).toEqual([10, 0, 0, 0]))

it.each([
  ['a working lane', 1, lane('01'), true],
  ['a lane that is out of order', 2, lane('01', { channel_state: 2 }), false],
  ["a vending machine's locker", 1, lane('01', { channel_self: 1 }), false],
  ["a fresh-food cabinet's locker", 2, lane('01', { channel_self: 1 }), true],
  ['the ice cream itself', 3, lane('01'), false],
  ['the sauce of an ice cream', 3, lane('02'), true],
  ['the fruit of a juice', 4, lane('01'), false],
])('decides whether the user can select %s', (_, family, one, can) => expect(canBeChosen(family, one)).toBe(can))
