import type { PickupCodeRecord } from '@/api/members'
import { openDay } from '@/domain/dates'
import type { TextKey } from '@/language'
import { machineTypes } from '@/shared/machines/kinds'

/** The server's time for "never". */
export const neverExpires = `${openDay} 00:00:00`

/** Converts a code for the list, which passes it to the code's page. */
export const pickupCode = (code: PickupCodeRecord) => ({
  id: code.self_id,
  ordersId: code.self_orders_id,
  ordersNum: code.orders_out,
  /** The family of the machine. */
  ordersType: code.self_type,
  code: code.self_code,
  num: Number(code.num) || code.self_goods_num,
  /** A position in `codeStates`. */
  state: code.self_status,
  createdTime: code.self_create_time,
  /** Can be `neverExpires`. */
  expireTime: code.self_vali_time,
  /** Empty if unused. */
  useTime: code.self_time === neverExpires ? '' : code.self_time,
  machineTitle: code.machine_title,
  machineCode: code.machine_code,
  machineType: machineTypes(code.self_type, code.machine_has_dev, code.machine_has_screen),
})
export type PickupCode = ReturnType<typeof pickupCode>

export const codeStates = [
  'pages.machine.unuse',
  'pages.machine.used',
  'pages.advertisement.expired',
  'pages.market.obsolete',
] as const satisfies TextKey[]
