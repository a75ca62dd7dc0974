import type { LaneTemplate } from '@/api/lanes'
import type { Id } from '@/api/records'
import { machineFamilies } from '@/domain/machineFamilies'
import { get_machine_template_capacity } from '@/domain/numbers'
import { getSauceChannel } from '@/shared/lanes/laneRules'
import { byKind, byIds, inParts, type Merge } from '@/shared/page/merges'

const { freshType, pizzaType, frenchFriesType, hamburgerType } = machineFamilies

export interface TemplateLane {
  /** The lane's internal number and its displayed one, both such as "09". */
  name: string
  shown: string
  isCompartment: boolean
  capacity: number
}

/** The grid of a cabinet's lanes. The numbers in cabinet B continue those in A. */
export interface Grid {
  columns: number
  /** The number of lanes. */
  cells: number
}
const grids: Partial<Record<number, Grid>> = {
  [pizzaType]: { columns: 5, cells: 120 },
  [frenchFriesType]: { columns: 12, cells: 126 },
  [hamburgerType]: { columns: 5, cells: 60 },
}
export const gridOf = (family: number): Grid => grids[family] ?? { columns: 10, cells: 100 }

/** The internal numbers in a cabinet (0: A, 1: B), row by row. */
export function rowsOf(family: number, cabinet: number): number[][] {
  const { columns, cells } = gridOf(family)
  const first = cabinet * cells + 1
  return Array.from({ length: Math.ceil(cells / columns) }, (_, row) =>
    Array.from({ length: Math.min(columns, cells - row * columns) }, (_, column) => first + row * columns + column),
  )
}

const text = (number: number) => String(number).padStart(2, '0')

const sauces = getSauceChannel(frenchFriesType)
/** The lanes that every template of this family has. */
export const requiredLanes = (family: number): readonly number[] => (family === frenchFriesType ? sauces : [])
export const isSauce = (family: number, { name }: TemplateLane): boolean => requiredLanes(family).includes(Number(name))

export const startLanes = (family: number): TemplateLane[] =>
  family === frenchFriesType ? toggle(family, [], sauces) : []

/** Sorts the lanes by internal number, and gives them new displayed numbers from 1. */
const numbered = (lanes: readonly TemplateLane[]): TemplateLane[] =>
  [...lanes]
    .sort((one, other) => Number(one.name) - Number(other.name))
    .map((lane, place) => ({ ...lane, shown: text(place + 1) }))

const newLane = (family: number, number: number): TemplateLane => ({
  name: text(number),
  shown: '',
  isCompartment: false,
  capacity: get_machine_template_capacity(family),
})

/** Selects these lanes or, if all of them are selected, deselects them. */
export function toggle(family: number, lanes: readonly TemplateLane[], numbers: readonly number[]): TemplateLane[] {
  const chosen = new Set(lanes.map(({ name }) => Number(name)))
  const missing = numbers.filter(number => !chosen.has(number))
  const next = missing.length
    ? [...lanes, ...missing.map(number => newLane(family, number))]
    : lanes.filter(lane => !numbers.includes(Number(lane.name)) || isSauce(family, lane))
  if (next.length === lanes.length) return [...lanes] // sauces can't be deselected
  return numbered(next)
}

/** Whether the user can choose between springs and compartments. */
export const hasKinds = (family: number): boolean =>
  ![freshType, pizzaType, frenchFriesType, hamburgerType].some(one => one === family)

/** Whether the list of selected lanes shows this lane's capacity read-only. A batch setting may still change it. */
export const hasFixedCapacity = (family: number, lane: TemplateLane): boolean =>
  lane.isCompartment ||
  family === pizzaType ||
  family === hamburgerType ||
  (family === frenchFriesType && !isSauce(family, lane))

/** A compartment holds one piece. */
export const withKind = (lane: TemplateLane, isCompartment: boolean): TemplateLane => ({
  ...lane,
  isCompartment,
  capacity: isCompartment ? 1 : lane.capacity,
})

type Setting = Pick<TemplateLane, 'isCompartment' | 'capacity'>
const settingOf = ({ isCompartment, capacity }: TemplateLane): Setting => ({ isCompartment, capacity })
const mergedSetting = byKind<Setting>(({ isCompartment }) => isCompartment, inParts())

const byNumber = (lanes: readonly TemplateLane[]) => new Map(lanes.map(lane => [Number(lane.name), lane]))
const numbersOf = (lanes: readonly TemplateLane[]) => lanes.map(({ name, shown }) => `${name} ${shown}`).join()
/** Merges the selected lanes and their settings. Renumbers them if the user has changed the selection. */
export const mergedLanes =
  (family: number): Merge<readonly TemplateLane[]> =>
  (mine, base, theirs, onConflict) => {
    const [myLanes, baseLanes, theirLanes] = [byNumber(mine), byNumber(base), byNumber(theirs)]
    const lanes = byIds([...myLanes.keys()], [...baseLanes.keys()], [...theirLanes.keys()]).map(number => {
      const added = newLane(family, number)
      const other = theirLanes.get(number) ?? added
      const [my, old] = [myLanes.get(number) ?? added, baseLanes.get(number) ?? added]
      return { ...other, ...mergedSetting(settingOf(my), settingOf(old), settingOf(other), onConflict) }
    })
    const isGone = (old: TemplateLane, number: number) => {
      const my = myLanes.get(number)
      return my && !theirLanes.has(number) && (my.isCompartment !== old.isCompartment || my.capacity !== old.capacity)
    }
    if ([...baseLanes].some(([number, old]) => isGone(old, number))) onConflict()
    return numbersOf(mine) === numbersOf(base) ? lanes : numbered(lanes)
  }

/** The highest capacity that a batch setting can give the marked lanes. */
export function batchLimit(family: number, marked: readonly TemplateLane[]): number {
  const onlySauces = marked.length === sauces.length && marked.every(lane => isSauce(family, lane))
  if (family === pizzaType || (family === frenchFriesType && !onlySauces)) return 1
  return family === hamburgerType ? 3 : 99
}

/** Applies a batch setting to a lane. */
export const withSetting = (family: number, lane: TemplateLane, { isCompartment, capacity }: Setting): TemplateLane =>
  withKind({ ...lane, capacity }, hasKinds(family) ? isCompartment : lane.isCompartment)

/** Restores the leading 0 if the server sends a number instead of a text. */
const numberText = (number: Id) => (typeof number === 'number' ? text(number) : number)
/** A template's lanes, with the server's order and numbers. */
export const lanesOfTemplate = ({ temp_channel_new }: Pick<LaneTemplate, 'temp_channel_new'>): TemplateLane[] =>
  temp_channel_new.map(lane => ({
    name: numberText(lane.channel_id),
    shown: numberText(lane.channel_id_show ?? ''),
    isCompartment: Number(lane.channel_style) === 2,
    capacity: Number(lane.channel_capacity),
  }))

export function savedLanes(lanes: readonly TemplateLane[]) {
  const joined = (value: (lane: TemplateLane) => string | number) => lanes.map(value).join(',')
  return {
    channel_id: joined(lane => lane.name),
    channel_id_show: joined(lane => lane.shown),
    channel_style: joined(lane => (lane.isCompartment ? 2 : 1)),
    channel_capacity: joined(lane => lane.capacity),
    num: lanes.length,
  }
}
