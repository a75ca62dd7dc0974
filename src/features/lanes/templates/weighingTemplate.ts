import type { LaneTemplate } from '@/api/lanes'
import { isNothing } from '@/api/oddReplies'
import { byKind, inParts, type Merge } from '@/shared/page/merges'

/** A tray, stored as a lane: its displayed number ("09") and its capacity in kg. */
export interface Tray {
  shown: string
  capacity: number
}

type Doors = Omit<LaneTemplate, 'temp_name' | 'temp_channel_new'>

/** The fields that count the trays. For a double lock there are two: left and right. */
function countsOf(doors: Doors) {
  const b = Number(doors.temp_b_door_lock)
  return [
    ...(Number(doors.temp_a_door_lock) === 1
      ? (['temp_a_stock_num'] as const)
      : (['temp_a_left_stock_num', 'temp_a_right_stock_num'] as const)),
    ...(b === 1 ? (['temp_b_stock_num'] as const) : []),
    ...(b === 2 ? (['temp_b_left_stock_num', 'temp_b_right_stock_num'] as const) : []),
  ]
}
export const trayCount = (doors: Doors): number =>
  countsOf(doors).reduce((sum, count) => sum + (Number(doors[count]) || 0), 0)

/** Fills in missing counts: distributes the uncounted trays among them. */
export function withEveryCount<Template extends Omit<LaneTemplate, 'temp_name'>>(saved: Template): Template {
  const missing = countsOf(saved).filter(count => isNothing(saved[count]))
  let uncounted = Math.max(0, saved.temp_channel_new.length - trayCount(saved))
  const counts = missing.map((count, at) => {
    const share = Math.ceil(uncounted / (missing.length - at))
    uncounted -= share
    return [count, share]
  })
  return { ...saved, ...Object.fromEntries(counts) }
}

interface CabinetA {
  /** Whether it has two locks. */
  isDouble: boolean
  /** The number of trays behind a single lock (`total`), or behind each of two (`left`, `right`). */
  total: number
  left: number
  right: number
}
/** Some machines have a cabinet B. Its doors can't be edited, and are sent back unchanged. */
export interface WeighingTemplate {
  cabinetA: CabinetA
  cabinetB: Pick<Doors, 'temp_b_door_lock' | 'temp_b_stock_num' | 'temp_b_left_stock_num' | 'temp_b_right_stock_num'>
  trays: readonly Tray[]
}

export const savedDoors = ({
  cabinetA: { isDouble, total, left, right },
  cabinetB,
}: Pick<WeighingTemplate, 'cabinetA' | 'cabinetB'>): Doors => ({
  temp_a_door_lock: isDouble ? 2 : 1,
  temp_a_stock_num: isDouble ? 0 : total,
  temp_a_left_stock_num: isDouble ? left : 0,
  temp_a_right_stock_num: isDouble ? right : 0,
  ...cabinetB,
})

/** The capacity of a new tray, in kg. */
export const usualWeight = 20
const newTray = (n: number): Tray => ({ shown: String(n + 1).padStart(2, '0'), capacity: usualWeight })

/** Adds or removes trays to match the doors' counts. */
function withTrays(template: WeighingTemplate): WeighingTemplate {
  const there = new Map(template.trays.map(tray => [tray.shown, tray]))
  const trays = Array.from({ length: trayCount(savedDoors(template)) }, (_, n) => {
    const tray = newTray(n)
    return there.get(tray.shown) ?? tray
  })
  return { ...template, trays }
}
export const withDoors = (template: WeighingTemplate, doors: Partial<CabinetA>): WeighingTemplate =>
  withTrays({ ...template, cabinetA: { ...template.cabinetA, ...doors } })

export const newWeighingTemplate = withTrays({
  cabinetA: { isDouble: false, total: 5, left: 5, right: 5 },
  cabinetB: { temp_b_door_lock: 0, temp_b_stock_num: 0, temp_b_left_stock_num: 0, temp_b_right_stock_num: 0 },
  trays: [],
})

/** Merges tray by tray, even trays that only one of the two people has. */
const mergedTrays: Merge<readonly Tray[]> = (mine, base, theirs, onConflict) =>
  Array.from({ length: Math.max(mine.length, theirs.length) }, (_, n) => {
    const tray = newTray(n)
    return inParts<Tray>()(mine[n] ?? tray, base[n] ?? tray, theirs[n] ?? tray, onConflict)
  })
const mergedParts = inParts<WeighingTemplate>({
  cabinetA: byKind(({ isDouble }) => isDouble, inParts()),
  trays: mergedTrays,
})
export const mergedWeighing: Merge<WeighingTemplate> = (mine, base, theirs, onConflict) => {
  const merged = withTrays(mergedParts(mine, base, theirs, onConflict))
  const isGone = ({ capacity }: Tray, n: number) =>
    n >= merged.trays.length && capacity !== (base.trays[n] ?? newTray(n)).capacity
  if (mine.trays.some(isGone)) onConflict()
  return merged
}

/** Converts a template from the server. Its lanes are the trays, in order. */
export function weighingTemplateOf(stored: LaneTemplate): WeighingTemplate {
  const saved = withEveryCount(stored)
  const cabinetB = {
    temp_b_door_lock: Number(saved.temp_b_door_lock) || 0,
    temp_b_stock_num: Number(saved.temp_b_stock_num) || 0,
    temp_b_left_stock_num: Number(saved.temp_b_left_stock_num) || 0,
    temp_b_right_stock_num: Number(saved.temp_b_right_stock_num) || 0,
  }
  const isDouble = Number(saved.temp_a_door_lock) === 2
  const template = withDoors(
    { ...newWeighingTemplate, cabinetB },
    isDouble
      ? { isDouble, left: Number(saved.temp_a_left_stock_num) || 0, right: Number(saved.temp_a_right_stock_num) || 0 }
      : { isDouble, total: Number(saved.temp_a_stock_num) || 1 },
  )
  const capacityAt = (n: number) => Number(saved.temp_channel_new[n]?.channel_capacity) || usualWeight
  return { ...template, trays: template.trays.map((tray, n) => ({ ...tray, capacity: capacityAt(n) })) }
}
