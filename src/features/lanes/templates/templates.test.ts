import { describe, expect, it, vi } from 'vitest'
import type { LaneTemplate } from '@/api/lanes'
import {
  batchLimit,
  hasFixedCapacity,
  lanesOfTemplate,
  mergedLanes,
  rowsOf,
  savedLanes,
  startLanes,
  toggle,
  withSetting,
} from './cabinetTemplate'
import {
  mergedWeighing,
  newWeighingTemplate,
  savedDoors,
  trayCount,
  weighingTemplateOf,
  withDoors,
  type WeighingTemplate,
} from './weighingTemplate'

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
])('numbers the grid of %s, cabinet %i', (_, cabinet, family, rows, first, last) => {
  const grid = rowsOf(family, cabinet)
  expect([grid.length, grid[0], grid.at(-1)]).toEqual([rows, first, last])
})

describe('selecting lanes', () => {
  const names = (lanes: ReturnType<typeof toggle>) => savedLanes(lanes).channel_id

  it('sorts them by internal number, and displays them as 01, 02 and so on', () => {
    const lanes = [100, 5, 10, 3].reduce((lanes, number) => toggle(vending, lanes, [number]), startLanes(vending))
    expect(savedLanes(lanes)).toEqual({
      channel_id: '03,05,10,100',
      channel_id_show: '01,02,03,04',
      channel_style: '1,1,1,1',
      channel_capacity: '5,5,5,5',
      num: 4,
    })
  })
  it('adds the missing lanes of a row, or removes a complete row', () => {
    const row = range(1, 10)
    const one = toggle(vending, [], [4]).map(lane => ({ ...lane, capacity: 7 }))
    const all = toggle(vending, one, row)
    expect(savedLanes(all).channel_capacity).toBe('5,5,5,7,5,5,5,5,5,5')
    expect(toggle(vending, all, row)).toEqual([])
  })
  it('never deselects the sauces of french fries', () => {
    const lanes = startLanes(fries)
    expect(names(lanes)).toBe(sauces.join())
    expect(toggle(fries, lanes, [121])).toEqual(lanes)
    const column = toggle(fries, lanes, [1, 13, 121])
    expect(names(column)).toBe(`01,13,${sauces.join()}`)
    expect(names(toggle(fries, column, [1, 13, 121]))).toBe(sauces.join())
  })
  it("keeps the server's order and numbers until the selection changes", () => {
    const lane = { channel_style: 2, channel_capacity: 1 }
    const lanes = lanesOfTemplate({
      temp_channel_new: [
        { ...lane, channel_id: '07', channel_id_show: '12' },
        { ...lane, channel_id: '02', channel_id_show: '11' },
      ],
    })
    expect(savedLanes(lanes)).toMatchObject({ channel_id: '07,02', channel_id_show: '12,11', channel_style: '2,2' })
    expect(savedLanes(toggle(vending, lanes, [1]))).toMatchObject({
      channel_id: '01,02,07',
      channel_id_show: '01,02,03',
    })
  })
})

describe('setting the kind and capacity of lanes', () => {
  const lattice = { isCompartment: true, capacity: 9 }
  it.each([
    [
      'vending, springs',
      vending,
      [1, 2],
      { isCompartment: false, capacity: 9 },
      { most: 99, styles: '1,1', holds: '9,9' },
    ],
    ['vending, compartments', vending, [1, 2], lattice, { most: 99, styles: '2,2', holds: '1,1' }],
    ['fresh food, which has no kinds', fresh, [1, 2], lattice, { most: 99, styles: '1,1', holds: '9,9' }],
    ['pizza', pizza, [1, 2], { isCompartment: false, capacity: 1 }, { most: 1, styles: '1,1', holds: '1,1' }],
    ['hamburgers', hamburgers, [1], { isCompartment: false, capacity: 2 }, { most: 3, styles: '1', holds: '2' }],
    [
      'all sauces',
      fries,
      [],
      { isCompartment: false, capacity: 9 },
      { most: 99, styles: '1,1,1,1,1,1', holds: '9,9,9,9,9,9' },
    ],
    [
      'sauces and fries',
      fries,
      [1],
      { isCompartment: false, capacity: 1 },
      { most: 1, styles: '1,1,1,1,1,1,1', holds: '1,1,1,1,1,1,1' },
    ],
  ])(
    "limits the capacity, and stores it with each lane's kind: %s",
    (_, family, numbers, batch, { most, styles, holds }) => {
      const lanes = toggle(family, startLanes(family), numbers)
      expect(batchLimit(family, lanes)).toBe(most)
      expect(savedLanes(lanes.map(lane => withSetting(family, lane, batch)))).toMatchObject({
        channel_style: styles,
        channel_capacity: holds,
      })
    },
  )
  it.each([
    ['vending', vending, 1, false],
    ['pizza', pizza, 1, true],
    ['hamburgers', hamburgers, 1, true],
    ['french fries', fries, 1, true],
    ['a sauce', fries, 121, false],
  ])('knows whether the list of selected lanes shows the capacity read-only: %s', (_, family, number, fixed) => {
    const lane = toggle(family, startLanes(family), number > 120 ? [] : [number]).find(({ name }) => +name === number)!
    expect(hasFixedCapacity(family, lane)).toBe(fixed)
  })
})

it('restores the leading 0 of lane numbers that arrive as numbers', () => {
  const temp_channel_new = [9, 10].map((channel_id, at) => ({
    channel_id,
    channel_id_show: at + 1,
    channel_style: 1,
    channel_capacity: 5,
  }))
  const saved = savedLanes(lanesOfTemplate({ temp_channel_new }))
  expect(saved).toMatchObject({ channel_id: '09,10', channel_id_show: '01,02' })
})

describe('merging the lanes of two people', () => {
  const base = lanesOfTemplate({
    temp_channel_new: ['07', '02'].map((channel_id, at) => ({
      channel_id,
      channel_id_show: String(11 + at),
      channel_style: 1,
      channel_capacity: 5,
    })),
  })
  type Change = (lanes: typeof base) => typeof base
  const choose =
    (...numbers: number[]): Change =>
    lanes =>
      toggle(vending, lanes, numbers)
  const set =
    (name: string, to: { isCompartment?: boolean; capacity: number }): Change =>
    lanes =>
      lanes.map(lane => (lane.name === name ? { ...lane, ...to } : lane))
  const both =
    (one: Change, other: Change): Change =>
    lanes =>
      other(one(lanes))
  const nothing: Change = lanes => lanes

  it.each<[string, Change, Change, lanes: string, shown: string, holds: string, hasConflict?: boolean]>([
    ['only the colleague selects a lane', nothing, choose(1), '01,02,07', '01,02,03', '5,5,5'],
    ['the user selects a lane, the colleague deselects another', choose(1), choose(7), '01,02', '01,02', '5,5'],
    [
      'the user selects a lane, the colleague changes another',
      choose(1),
      set('07', { capacity: 8 }),
      '01,02,07',
      '01,02,03',
      '5,5,8',
    ],
    [
      'the user changes a lane, the colleague selects another',
      set('07', { capacity: 8 }),
      choose(1),
      '01,02,07',
      '01,02,03',
      '5,5,8',
    ],
    ['both select different lanes', choose(9), choose(1), '01,02,07,09', '01,02,03,04', '5,5,5,5'],
    [
      'both select the same lane',
      choose(1),
      both(choose(1), set('01', { capacity: 8 })),
      '01,02,07',
      '01,02,03',
      '8,5,5',
    ],
    [
      'the user changes a lane that the colleague deselects',
      set('07', { capacity: 8 }),
      choose(7),
      '02',
      '01',
      '5',
      true,
    ],
    ['the user deselects a lane that the colleague changes', choose(7), set('07', { capacity: 8 }), '02', '01', '5'],
    ['both change different lanes', set('07', { capacity: 8 }), set('02', { capacity: 9 }), '07,02', '11,12', '8,9'],
    [
      'the user changes the capacity of a lane that the colleague makes a compartment',
      set('07', { capacity: 8 }),
      set('07', { isCompartment: true, capacity: 1 }),
      '07,02',
      '11,12',
      '1,5',
      true,
    ],
  ])('%s', (_, mine, theirs, channel_id, channel_id_show, channel_capacity, hasConflict = false) => {
    const onConflict = vi.fn()
    const lanes = savedLanes(mergedLanes(vending)(mine(base), base, theirs(base), onConflict))
    expect(lanes).toMatchObject({ channel_id, channel_id_show, channel_capacity })
    expect(onConflict.mock.calls.length > 0).toBe(hasConflict)
  })
})

describe('a template for weighing machines', () => {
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
  it('gets more trays with a second lock, and keeps the capacities of the existing ones', () => {
    const trays = newWeighingTemplate.trays.map(tray => ({ ...tray, capacity: 7 }))
    const double = withDoors({ ...newWeighingTemplate, trays }, { isDouble: true })
    expect(capacities(double)).toEqual([7, 7, 7, 7, 7, 20, 20, 20, 20, 20])
    expect(savedDoors(double)).toMatchObject({ temp_a_door_lock: 2, temp_a_stock_num: 0, temp_a_left_stock_num: 5 })
    const fewer = withDoors(double, { left: 1, right: 1 })
    expect(capacities(withDoors(fewer, { right: 2 }))).toEqual([7, 7, 20])
  })
  describe('merges the doors and trays of two people', () => {
    const double = withDoors(newWeighingTemplate, { isDouble: true, left: 2, right: 2 })
    const having = (doors: Parameters<typeof withDoors>[1], weights: Record<string, number> = {}): WeighingTemplate => {
      const template = withDoors(double, doors)
      return { ...template, trays: template.trays.map(tray => ({ ...tray, capacity: weights[tray.shown] ?? 20 })) }
    }
    it.each<[string, WeighingTemplate, WeighingTemplate, WeighingTemplate, hasConflict: boolean]>([
      [
        'both change the number of trays behind different doors, and the capacity of different trays',
        having({ left: 3 }, { '03': 7 }),
        having({ right: 1 }, { '02': 9 }),
        having({ left: 3, right: 1 }, { '02': 9, '03': 7 }),
        false,
      ],
      [
        'both add a tray (05), and the colleague sets its capacity',
        having({ left: 3 }),
        having({ left: 3 }, { '05': 9 }),
        having({ left: 3 }, { '05': 9 }),
        false,
      ],
      [
        'the user adds trays, the colleague removes some',
        having({ left: 4 }, { '04': 7 }),
        having({ right: 1 }),
        having({ left: 4, right: 1 }, { '04': 7 }),
        false,
      ],
      [
        'the user changes a tray that the colleague removes',
        having({}, { '02': 9, '04': 7 }),
        having({ right: 1 }),
        having({ right: 1 }, { '02': 9 }),
        true,
      ],
    ])('%s', (_, mine, theirs, both, hasConflict) => {
      const onConflict = vi.fn()
      expect(mergedWeighing(mine, double, theirs, onConflict)).toEqual(both)
      expect(onConflict.mock.calls.length > 0).toBe(hasConflict)
    })
  })
  it('sends cabinet B back unchanged, and lists its trays after those of cabinet A', () => {
    const template = weighingTemplateOf(saved)
    expect(numbers(template)).toBe('01,02,03,04,05,06,07,08,09')
    expect(capacities(template)).toEqual(range(1, 9))
    expect(savedDoors(template)).toMatchObject({
      temp_b_door_lock: 2,
      temp_b_left_stock_num: 3,
      temp_b_right_stock_num: 2,
    })
  })
  it('sends all fields of cabinet B as 0 if there is none', () => {
    const { temp_name, temp_a_door_lock, temp_a_stock_num, temp_channel_new } = saved
    const plain = { temp_name, temp_a_door_lock, temp_a_stock_num, temp_channel_new } as LaneTemplate
    expect(savedDoors(weighingTemplateOf(plain))).toMatchObject({
      temp_b_door_lock: 0,
      temp_b_stock_num: 0,
      temp_b_left_stock_num: 0,
      temp_b_right_stock_num: 0,
    })
  })
  it('has at least one tray behind its lock', () =>
    expect(weighingTemplateOf({ ...saved, temp_a_stock_num: 0 }).cabinetA.total).toBe(1))
  it.each<[doors: object, cabinetA: object]>([
    [{ temp_a_stock_num: null }, { total: 4 }],
    [
      { temp_a_door_lock: 2, temp_a_left_stock_num: undefined, temp_a_right_stock_num: '' },
      { left: 2, right: 2 },
    ],
    [
      { temp_a_door_lock: 2, temp_a_left_stock_num: 1, temp_a_right_stock_num: null },
      { left: 1, right: 3 },
    ],
    [{ temp_b_door_lock: 1, temp_b_stock_num: null }, { total: 4 }],
  ])('keeps its trays if counts are missing: %j', (doors, cabinetA) => {
    const template = weighingTemplateOf({ ...saved, ...doors })
    expect(template.cabinetA).toMatchObject(cabinetA)
    expect(capacities(template)).toEqual(range(1, 9))
  })
  it.each([
    [{}, 9],
    [{ temp_a_door_lock: 2, temp_a_left_stock_num: 6, temp_b_door_lock: 0 }, 6],
    [{ temp_b_door_lock: 1, temp_b_stock_num: 1 }, 5],
  ])('counts its trays: %j', (doors, count) => expect(trayCount({ ...saved, ...doors })).toBe(count))
})
