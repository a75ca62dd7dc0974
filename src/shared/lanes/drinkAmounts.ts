// Drinks store the amount of a lane in portions or in ml. Their editors show portions.
import type { Amount } from '@/api/records'
import { mathTime } from '@/domain/numbers'
import { layoutOf } from './laneLayouts'
import { decChannel, hasWaterChannel } from './laneRules'

/** The amount of a lane in a drink. Some lanes also give water: `time` then has the portions of both, such as "3,2". */
export interface StoredAmount {
  channel_name: string
  time: Amount
}

/** Converts a stored amount to portions of `volume` ml: `num` for the lane, `num1` for its water. */
export function readAmount(
  model: number,
  { channel_name, time }: StoredAmount,
  volume: Amount,
): { num: Amount; num1?: Amount } {
  if (layoutOf(model).portions) {
    if (!hasWaterChannel(model).includes(channel_name)) return { num: time }
    const [num, num1] = String(time).split(',')
    return { num: num || 0, num1: num1 || 0 }
  }
  const stored = Number(time) || 0
  return { num: decChannel(model).includes(channel_name) ? mathTime(stored, Number(volume)) : Math.trunc(stored) }
}

/** How much less a lane gives when something is added to a drink: `rate` percent of the added ml, in portions and rounded up. */
export function reducedAmount(reduction: {
  /** In ml. */
  added: number
  rate: Amount
  /** The ml of a portion. */
  volume: Amount
  /** The portions in the recipe. */
  base: Amount
  /** The lane gives whole portions only. */
  whole: boolean
}): number {
  const { added, rate, volume, base, whole } = reduction
  if (!(Number(volume) > 0)) return 0
  const tenths = Number(((added * Number(rate)) / 10 / Number(volume)).toFixed(9)) // 3.0000000000000004 would be rounded up
  return Math.min(whole ? Math.ceil(tenths / 10) : Math.ceil(tenths) / 10, Number(base))
}
