import { describe, expect, it } from 'vitest'
import type { LaneTemplate } from '@/api/lanes'
import {
  areMarked,
  batchLimit,
  isFixed,
  lanesOfTemplate,
  rowsOf,
  savedLanes,
  setMarked,
  startLanes,
  turn,
  turnMarks,
} from './cabinetTemplate'
import { newWeighingTemplate, savedDoors, trayCount, weighingTemplateOf, withDoors } from './weighingTemplate'

const [vending, fresh, pizza, fries, hamburgers] = [1, 2, 10, 15, 16]
const range = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, n) => first + n)
const sauces = range(121, 126)

it.each([
  ['vending', 0, vending, 10, range(1, 10), range(91, 100)],
  ['vending', 1, vending, 10, range(101, 110), range(191, 200)],
  ['pizza', 1, pizza, 24, range(121, 125), range(236, 240)],
  ['french fries', 0, fries, 11, range(1, 12), sauces],
  ['french fries', 1, fries, 11, range(127, 138), range(247, 252)],
  ['hamburgers', 0, hamburgers, 12, range(1, 5), range(56, 60)],
])('the grid of %s, cabinet %i', (_, cabinet, family, rows, first, last) => {
  const grid = rowsOf(family, cabinet)
  expect([grid.length, grid[0], grid.at(-1)]).toEqual([rows, first, last])
})

describe('choosing lanes', () => {
  const names = (lanes: ReturnType<typeof turn>) => savedLanes(lanes).channel_id

  it('people count them in the order of the machine', () => {
    const lanes = [100, 5, 10, 3].reduce((lanes, number) => turn(vending, lanes, [number]), startLanes(vending))
    expect(savedLanes(lanes)).toEqual({
      channel_id: '03,05,10,100',
      channel_id_show: '01,02,03,04',
      channel_style: '1,1,1,1',
      channel_capacity: '5,5,5,5',
      num: 4,
    })
  })
  it('a whole row is chosen with what is missing in it, and taken out when nothing is', () => {
    const row = range(1, 10)
    const one = turn(vending, [], [4]).map(lane => ({ ...lane, capacity: 7 }))
    const all = turn(vending, one, row)
    expect(savedLanes(all).channel_capacity).toBe('5,5,5,7,5,5,5,5,5,5')
    expect(turn(vending, all, row)).toEqual([])
  })
  it('french fries keep their sauces', () => {
    const lanes = startLanes(fries)
    expect(names(lanes)).toBe(sauces.join())
    expect(turn(fries, lanes, [121])).toEqual(lanes)
    const column = turn(fries, lanes, [1, 13, 121])
    expect(names(column)).toBe(`01,13,${sauces.join()}`)
    expect(names(turn(fries, column, [1, 13, 121]))).toBe(sauces.join())
  })
  it('a template keeps the order and the numbers of the server until lanes are chosen', () => {
    const lane = { channel_style: 2, channel_capacity: 1 }
    const lanes = lanesOfTemplate({
      temp_channel_new: [
        { ...lane, channel_id: '07', channel_id_show: '12' },
        { ...lane, channel_id: '02', channel_id_show: '11' },
      ],
    })
    expect(savedLanes(lanes)).toMatchObject({ channel_id: '07,02', channel_id_show: '12,11', channel_style: '2,2' })
    expect(savedLanes(turn(vending, lanes, [1]))).toMatchObject({ channel_id: '01,02,07', channel_id_show: '01,02,03' })
  })
})

describe('what is set for many lanes', () => {
  const lattice = { isLattice: true, capacity: 9 }
  it.each([
    ['vending, springs', vending, [1, 2], { isLattice: false, capacity: 9 }, { most: 99, styles: '1,1', holds: '9,9' }],
    ['vending, compartments', vending, [1, 2], lattice, { most: 99, styles: '2,2', holds: '1,1' }],
    ['fresh food has no kinds', fresh, [1, 2], lattice, { most: 99, styles: '1,1', holds: '9,9' }],
    ['pizza', pizza, [1, 2], { isLattice: false, capacity: 1 }, { most: 1, styles: '1,1', holds: '1,1' }],
    ['hamburgers', hamburgers, [1], { isLattice: false, capacity: 2 }, { most: 3, styles: '1', holds: '2' }],
    [
      'all sauces',
      fries,
      [],
      { isLattice: false, capacity: 9 },
      { most: 99, styles: '1,1,1,1,1,1', holds: '9,9,9,9,9,9' },
    ],
    [
      'sauces and fries',
      fries,
      [1],
      { isLattice: false, capacity: 1 },
      { most: 1, styles: '1,1,1,1,1,1,1', holds: '1,1,1,1,1,1,1' },
    ],
  ])('%s', (_, family, numbers, batch, { most, styles, holds }) => {
    const lanes = turn(family, startLanes(family), numbers)
    expect(batchLimit(family, lanes)).toBe(most)
    expect(savedLanes(setMarked(family, lanes, batch))).toMatchObject({
      channel_style: styles,
      channel_capacity: holds,
    })
  })
  it('only marked lanes change; all marks turn at once, but those of the sauces stay', () => {
    const lanes = turnMarks(fries, turn(fries, startLanes(fries), [1, 2]))
    expect(lanes.map(lane => lane.checked)).toEqual([false, false, ...sauces.map(() => true)])
    expect(savedLanes(setMarked(fries, lanes, { isLattice: false, capacity: 9 })).channel_capacity).toBe(
      '1,1,9,9,9,9,9,9',
    )
    expect(turnMarks(fries, lanes).every(lane => lane.checked)).toBe(true)
  })
  it('all are marked although a sauce is not', () => {
    const [first, ...others] = turn(fries, startLanes(fries), [1, 2]).reverse()
    const lanes = [{ ...first!, checked: false }, ...others]
    expect([areMarked(fries, lanes), areMarked(fries, turnMarks(fries, lanes))]).toEqual([true, false])
  })
  it.each([
    ['vending', vending, 1, false],
    ['pizza', pizza, 1, true],
    ['hamburgers', hamburgers, 1, true],
    ['french fries', fries, 1, true],
    ['a sauce', fries, 121, false],
  ])('%s: whether a lane always holds the same', (_, family, number, fixed) => {
    const lane = turn(family, startLanes(family), number > 120 ? [] : [number]).find(({ name }) => +name === number)!
    expect(isFixed(family, lane)).toBe(fixed)
  })
})

describe('a weighing cabinet', () => {
  const capacities = ({ trays }: typeof newWeighingTemplate) => trays.map(tray => tray.capacity)
  const numbers = ({ trays }: typeof newWeighingTemplate) => trays.map(tray => tray.shown).join()
  const saved = {
    temp_name: '',
    temp_a_door_lock: 1,
    temp_a_stock_num: 4,
    temp_a_left_stock_num: 0,
    temp_a_right_stock_num: 0,
    temp_b_door_lock: 2,
    temp_b_stock_num: 0,
    temp_b_left_stock_num: 3,
    temp_b_right_stock_num: 2,
    temp_channel_new: range(1, 9).map(channel_capacity => ({
      channel_id: '',
      channel_id_show: '',
      channel_style: 1,
      channel_capacity,
    })),
  }

  it('starts with five trays behind one lock, and no cabinet B', () => {
    expect(numbers(newWeighingTemplate)).toBe('01,02,03,04,05')
    expect(savedDoors(newWeighingTemplate)).toMatchObject({
      temp_a_door_lock: 1,
      temp_a_stock_num: 5,
      temp_a_left_stock_num: 0,
      temp_a_right_stock_num: 0,
      temp_b_door_lock: 0,
      temp_b_stock_num: 0,
    })
  })
  it('with more doors it has more trays; those that stay keep what they hold', () => {
    const trays = newWeighingTemplate.trays.map(tray => ({ ...tray, capacity: 7 }))
    const double = withDoors({ ...newWeighingTemplate, trays }, { isDouble: true })
    expect(capacities(double)).toEqual([7, 7, 7, 7, 7, 20, 20, 20, 20, 20])
    expect(savedDoors(double)).toMatchObject({ temp_a_door_lock: 2, temp_a_stock_num: 0, temp_a_left_stock_num: 5 })
    const fewer = withDoors(double, { left: 1, right: 1 })
    expect(capacities(withDoors(fewer, { right: 2 }))).toEqual([7, 7, 20])
  })
  it('cabinet B goes back as it came, and its trays stand among the others', () => {
    const template = weighingTemplateOf(saved)
    expect(numbers(template)).toBe('01,02,03,04,05,06,07,08,09')
    expect(capacities(template)).toEqual(range(1, 9))
    expect(savedDoors(template)).toMatchObject({
      temp_b_door_lock: 2,
      temp_b_left_stock_num: 3,
      temp_b_right_stock_num: 2,
    })
  })
  it('without a cabinet B all its fields go out as 0', () => {
    const { temp_name, temp_a_door_lock, temp_a_stock_num, temp_channel_new } = saved
    const plain = { temp_name, temp_a_door_lock, temp_a_stock_num, temp_channel_new } as LaneTemplate
    expect(savedDoors(weighingTemplateOf(plain))).toMatchObject({
      temp_b_door_lock: 0,
      temp_b_stock_num: 0,
      temp_b_left_stock_num: 0,
      temp_b_right_stock_num: 0,
    })
  })
  it('one without a tray behind its lock has one', () =>
    expect(weighingTemplateOf({ ...saved, temp_a_stock_num: 0 }).total).toBe(1))
  it.each([
    [{}, 9],
    [{ temp_a_door_lock: 2, temp_a_left_stock_num: 6, temp_b_door_lock: 0 }, 6],
    [{ temp_b_door_lock: 1, temp_b_stock_num: 1 }, 5],
  ])('counts its trays: %j', (doors, count) => expect(trayCount({ ...saved, ...doors })).toBe(count))
})
