import { dayFromNow, never, timeAgo } from '../clock'
import { table, type RecordOf } from '../table'
import type { Machine } from './machines'

/** Goods or a drink that a pick-up code gives out. */
export interface CodeLine {
  goods_cover: string
  goods_title: string
  cost_price: number
  goods_price: number
  promo_price: number
  member_price: number
  detail_goods_num: number
  detail_name: string
  detail_name_new: string
  add?: { goods_title: string; goods_price: number }[]
  detail_temp?: number
  detail_sweet?: number
}

/** `self_status`: 0 not used, 1 used, 2 expired, 3 void. */
export const pickupCodes = table(
  'self_id',
  {
    self_id: 0,
    self_orders_id: 0,
    machine_id: 0,
    self_code: '',
    self_goods_num: 1,
    self_status: 0,
    self_create_time: '',
    self_vali_time: never,
    self_time: never,
    /** Initial codes have none. Replies contain some of the machine's goods instead. */
    lines: [] as CodeLine[],
  },
  id => ({ self_orders_id: 90_000 + id, self_code: String(10_000_000 + id * 7919).slice(-8) }),
)
export type PickupCode = RecordOf<typeof pickupCodes>

/** Whether a machine accepts pick-up codes, which customers type on its screen. */
export const takesCodes = (machine: Machine): boolean =>
  [1, 2, 3, 4, 5, 10, 15, 16, 18].includes(machine.machine_has_type) &&
  !(machine.machine_has_type === 1 && machine.machine_has_screen === 2) &&
  !(machine.machine_has_type === 5 && machine.machine_has_dev === 306)

export const pickupCodeRecords = (machines: readonly Machine[]) => ({
  pickupCodes: machines
    .filter(takesCodes)
    .slice(0, 32)
    .map(({ machine_id }, n) =>
      pickupCodes.make({
        self_id: n + 1,
        machine_id,
        self_goods_num: 1 + (n % 3),
        self_status: n < 13 ? 0 : n % 4,
        self_create_time: timeAgo(90 + n * 700),
        self_vali_time: n % 3 ? `${dayFromNow(n < 13 || n % 4 === 0 ? n + 1 : -1)} 23:59:59` : never,
        self_time: n >= 13 && n % 4 === 1 ? timeAgo(60) : never,
      }),
    ),
})
