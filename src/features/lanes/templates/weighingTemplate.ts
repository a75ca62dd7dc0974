import type { LaneTemplate } from '@/api/lanes'

/** One tray, which is a lane: its number as people see it ("09", "10") and the kilograms that it holds. */
export interface Tray {
  shown: string
  capacity: number
  /** What is set for many trays at once is set for this one. */
  checked: boolean
}

type Doors = Omit<LaneTemplate, 'temp_name' | 'temp_channel_new'>

/** How many trays lie behind the doors: behind one lock they are counted together, behind two left and right. */
export function trayCount(doors: Doors): number {
  const a = Number(doors.temp_a_door_lock) === 1
  const b = Number(doors.temp_b_door_lock)
  const counts = [
    ...(a ? [doors.temp_a_stock_num] : [doors.temp_a_left_stock_num, doors.temp_a_right_stock_num]),
    ...(b === 1 ? [doors.temp_b_stock_num] : []),
    ...(b === 2 ? [doors.temp_b_left_stock_num, doors.temp_b_right_stock_num] : []),
  ]
  return counts.reduce((sum, count) => sum + (Number(count) || 0), 0)
}

/** A weighing cabinet. What stands in it as cabinet B goes back to the server as it came. */
export interface WeighingTemplate {
  /** Cabinet A has two locks. */
  isDouble: boolean
  /** Its trays behind one lock, and behind two. */
  total: number
  left: number
  right: number
  cabinetB: Pick<Doors, 'temp_b_door_lock' | 'temp_b_stock_num' | 'temp_b_left_stock_num' | 'temp_b_right_stock_num'>
  trays: readonly Tray[]
}

/** The fields of the doors as they are saved. */
export const savedDoors = ({ isDouble, total, left, right, cabinetB }: WeighingTemplate): Doors => ({
  temp_a_door_lock: isDouble ? 2 : 1,
  temp_a_stock_num: isDouble ? 0 : total,
  temp_a_left_stock_num: isDouble ? left : 0,
  temp_a_right_stock_num: isDouble ? right : 0,
  ...cabinetB,
})

/** What a new tray holds. */
export const usualWeight = 20

/** Changes the locks or counts; there are always as many trays as these say. */
export function withDoors(
  template: WeighingTemplate,
  doors: Partial<Pick<WeighingTemplate, 'isDouble' | 'total' | 'left' | 'right'>>,
): WeighingTemplate {
  const next = { ...template, ...doors }
  const trays = Array.from(
    { length: trayCount(savedDoors(next)) },
    (_, n) => template.trays[n] ?? { shown: String(n + 1).padStart(2, '0'), capacity: usualWeight, checked: true },
  )
  return { ...next, trays }
}

export const newWeighingTemplate = withDoors(
  {
    isDouble: false,
    total: 5,
    left: 5,
    right: 5,
    trays: [],
    cabinetB: { temp_b_door_lock: 0, temp_b_stock_num: 0, temp_b_left_stock_num: 0, temp_b_right_stock_num: 0 },
  },
  {},
)

/** A template as the server has it. Its lanes say by their order which tray holds how much. */
export function weighingTemplateOf(saved: LaneTemplate): WeighingTemplate {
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
