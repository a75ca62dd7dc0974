import type { LaneTemplate } from '@/api/lanes'
import type { Id } from '@/api/records'
import { machineFamilies } from '@/domain/machineFamilies'
import { get_machine_template_capacity } from '@/domain/numbers'
import { getSauceChannel } from '@/shared/lanes/laneRules'
import { byKind, byMembers, inParts, type Merge } from '@/shared/page/merges'

const { freshType, pizzaType, frenchFriesType, hamburgerType } = machineFamilies

/** One lane of a template. */
export interface TemplateLane {
  /** The number in the machine, and the one that people see: "09", "10". */
  name: string
  shown: string
  isLattice: boolean
  capacity: number
}

/** Lanes are chosen on two grids, A and B; the numbers run on from one to the other. */
export interface Grid {
  columns: number
  /** Of each cabinet. */
  cells: number
}
const grids: Partial<Record<number, Grid>> = {
  [pizzaType]: { columns: 5, cells: 120 },
  [frenchFriesType]: { columns: 12, cells: 126 },
  [hamburgerType]: { columns: 5, cells: 60 },
}
export const gridOf = (family: number): Grid => grids[family] ?? { columns: 10, cells: 100 }

/** The numbers of a cabinet (0 A, 1 B), row by row. */
export function rowsOf(family: number, cabinet: number): number[][] {
  const { columns, cells } = gridOf(family)
  const first = cabinet * cells + 1
  return Array.from({ length: Math.ceil(cells / columns) }, (_, row) =>
    Array.from({ length: Math.min(columns, cells - row * columns) }, (_, column) => first + row * columns + column),
  )
}

const text = (number: number) => String(number).padStart(2, '0')

/** French fries always come with their six sauces. */
const sauces = getSauceChannel(frenchFriesType)
/** The lanes that no template of this family is without. */
export const alwaysThere = (family: number): readonly number[] => (family === frenchFriesType ? sauces : [])
export const isSauce = (family: number, { name }: TemplateLane): boolean => alwaysThere(family).includes(Number(name))

/** What a new template starts with. */
export const startLanes = (family: number): TemplateLane[] =>
  family === frenchFriesType ? turn(family, [], sauces) : []

/** In the order of the machine, where people count them from 1. */
const numbered = (lanes: readonly TemplateLane[]): TemplateLane[] =>
  [...lanes]
    .sort((one, other) => Number(one.name) - Number(other.name))
    .map((lane, place) => ({ ...lane, shown: text(place + 1) }))

const newLane = (family: number, number: number): TemplateLane => ({
  name: text(number),
  shown: '',
  isLattice: false,
  capacity: get_machine_template_capacity(family),
})

/** Chooses these lanes or, when all of them are chosen, takes them out again. */
export function turn(family: number, lanes: readonly TemplateLane[], numbers: readonly number[]): TemplateLane[] {
  const chosen = new Set(lanes.map(({ name }) => Number(name)))
  const missing = numbers.filter(number => !chosen.has(number))
  const next = missing.length
    ? [...lanes, ...missing.map(number => newLane(family, number))]
    : lanes.filter(lane => !numbers.includes(Number(lane.name)) || isSauce(family, lane))
  if (next.length === lanes.length) return [...lanes] // only sauces were touched
  return numbered(next)
}

/** Only vending machines have springs and compartments to choose from. */
export const hasKinds = (family: number): boolean =>
  ![freshType, pizzaType, frenchFriesType, hamburgerType].some(one => one === family)

/** Whether a lane always holds the same number of pieces. */
export const isFixed = (family: number, lane: TemplateLane): boolean =>
  lane.isLattice ||
  family === pizzaType ||
  family === hamburgerType ||
  (family === frenchFriesType && !isSauce(family, lane))

/** A compartment holds one piece. */
export const withKind = (lane: TemplateLane, isLattice: boolean): TemplateLane => ({
  ...lane,
  isLattice,
  capacity: isLattice ? 1 : lane.capacity,
})

/** What a lane is set to. */
type Setting = Pick<TemplateLane, 'isLattice' | 'capacity'>
const settingOf = ({ isLattice, capacity }: TemplateLane): Setting => ({ isLattice, capacity })
const mergedSetting = byKind<Setting>(({ isLattice }) => isLattice, inParts())

const byNumber = (lanes: readonly TemplateLane[]) => new Map(lanes.map(lane => [Number(lane.name), lane]))
const numbersOf = (lanes: readonly TemplateLane[]) => lanes.map(({ name, shown }) => `${name} ${shown}`).join()
/** What two people have made of the lanes. Where the user has chosen others, those of both are counted anew. */
export const mergedLanes =
  (family: number): Merge<readonly TemplateLane[]> =>
  (mine, base, theirs, onConflict) => {
    const [myLanes, baseLanes, theirLanes] = [byNumber(mine), byNumber(base), byNumber(theirs)]
    const lanes = byMembers([...myLanes.keys()], [...baseLanes.keys()], [...theirLanes.keys()]).map(number => {
      const added = newLane(family, number)
      const other = theirLanes.get(number) ?? added
      const [my, old] = [myLanes.get(number) ?? added, baseLanes.get(number) ?? added]
      return { ...other, ...mergedSetting(settingOf(my), settingOf(old), settingOf(other), onConflict) }
    })
    const isGone = (old: TemplateLane, number: number) => {
      const my = myLanes.get(number)
      return my && !theirLanes.has(number) && (my.isLattice !== old.isLattice || my.capacity !== old.capacity)
    }
    if ([...baseLanes].some(([number, old]) => isGone(old, number))) onConflict()
    return numbersOf(mine) === numbersOf(base) ? lanes : numbered(lanes)
  }

/** The most that can be set for the marked lanes at once. */
export function batchLimit(family: number, marked: readonly TemplateLane[]): number {
  const onlySauces = marked.length === sauces.length && marked.every(lane => isSauce(family, lane))
  if (family === pizzaType || (family === frenchFriesType && !onlySauces)) return 1
  return family === hamburgerType ? 3 : 99
}

/** Gives a lane what is set for many: a kind, where there are kinds, and a capacity. */
export const withSetting = (family: number, lane: TemplateLane, { isLattice, capacity }: Setting): TemplateLane =>
  withKind({ ...lane, capacity }, hasKinds(family) ? isLattice : lane.isLattice)

/** A number has lost the 0 before it. */
const numberText = (number: Id) => (typeof number === 'number' ? text(number) : number)
/** A template's lanes, in the order and with the numbers that they have on the server. */
export const lanesOfTemplate = ({ temp_channel_new }: Pick<LaneTemplate, 'temp_channel_new'>): TemplateLane[] =>
  temp_channel_new.map(lane => ({
    name: numberText(lane.channel_id),
    shown: numberText(lane.channel_id_show ?? ''),
    isLattice: Number(lane.channel_style) === 2,
    capacity: Number(lane.channel_capacity),
  }))

/** The lanes as they are saved: lists in one order. */
export function savedLanes(lanes: readonly TemplateLane[]) {
  const joined = (value: (lane: TemplateLane) => string | number) => lanes.map(value).join(',')
  return {
    channel_id: joined(lane => lane.name),
    channel_id_show: joined(lane => lane.shown),
    channel_style: joined(lane => (lane.isLattice ? 2 : 1)),
    channel_capacity: joined(lane => lane.capacity),
    num: lanes.length,
  }
}
