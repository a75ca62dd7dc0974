import { recordsOf } from './oddReplies'
import { list, one, post, put, read, shaped } from './operation'
import type { Id, Joined } from './records'

/** A clerk, who restocks machines. */
export interface StaffRecord {
  staff_id: Id
  staff_title: string
  /** Shown if there is no title. */
  staff_name: string
  machine_id: Joined
}
export const getReplenishStaff = read('/nomall/replenishment/index', 'agent_id', list<StaffRecord>())
/** Replaces a clerk's machines. `machine_id` joins their ids by commas, or is -1 for none. */
export const allocateMachineStaff = put('/nomall/replenishment/replenishment_machine', 'agent_id staff_id machine_id')

/**
 * Fills lanes of a machine. `channel_id` and `capacity` join the lanes' ids and capacities by commas. If the machine has no clerk,
 * the server refuses with the `msg` "未分配补货员".
 */
export const replenishChannel = post('/new_admin/channel/stock', 'machine_id capacity channel_id')
/** Fills all lanes of machines. Each machine needs a clerk. */
export const replenishMachine = post('/new_admin/channel/stock_machine', 'machine_id')

export interface RestockOrder {
  rep_id: Id
  rep_out: string
  /** 1 untreated, 2 done, 3 in progress, 4 cancelled. */
  rep_state: number
  rep_update_time: string
  /** The number of goods. */
  count: number
}
export interface ClerkMachine {
  machine_code: string
  machine_title: string
  /** 2 online, 1 offline. */
  machine_off_state: number
  /** 1 normal, others abnormal. */
  machine_state: number
  place_title: string
  machine_address: string
  machine_street: string
}
export const getMachineRepOrder = read('/nomall/replenishment/replenishment_machine_detail', 'staff_id machine_id', {
  from(body) {
    const machine = one<ClerkMachine>().from(body)
    return machine && { machine, orders: recordsOf<RestockOrder>(body.data?.order) }
  },
})

// Unused from here on
export const getMachineStaff = read(
  '/nomall/replenishment/replenishment_info',
  'agent_id machine_id',
  list<StaffRecord>(),
)
/** The number of a clerk's open restocking orders. */
export const getIndexReplenish = read(
  '/nomall/replenishment/replenishment_order_status',
  'staff_id',
  shaped(one<{ count: number }>(), ({ count }) => count),
)
export const addReplenishStaff = post(
  '/nomall/replenishment/replenishment_create',
  'agent_id staff_title staff_name staff_mobile mobile staff_password staff_remark email staff_type',
)
export const changeReplenishStaff = put(
  '/nomall/replenishment/replenishment_update',
  'agent_id staff_id staff_title staff_name staff_mobile mobile email staff_remark staff_type',
)
export const delReplenishStaff = post('/nomall/replenishment/replenishment_delete', 'agent_id staff_id')
export const changeStaffPwd = put(
  '/nomall/replenishment/replenishment_password_update',
  'ident staff_id password password_confirm',
)
export const replenishOperate = post(
  '/nomall/channel/set_replenishment',
  'agent_id from_id machine_id staff_id machine_has_type channel_status goods_id channel_name channel_capacity channel_stock set_type rep_stock',
)
export const replenishRecord = read(
  '/nomall/replenishorders/index',
  'agent_id page staff_id keywords machine_id machine_place_id machine_group_id is_screen machine_has_type machine_has_dev',
)
export const replenishOrderDetail = read('/nomall/replenishorders/orders_detail', 'agent_id rep_id')
export const openCupboard = post('/nomall/replenishorders/unlocking', 'staff_id machine_id lock')
export const staffReplenish = post(
  '/nomall/replenishment/replenishment_update_detail',
  'agent_id staff_id code detail_id detail_state remark shopp_arr',
)
export const weightReplenish = post(
  '/nomall/replenishment/replenishment_weight_update_detail',
  'agent_id staff_id code detail_id num detail_state remark',
)
export const weightMachineMsg = read('/freshmall/Userapplet/getMachineInfo', 'sn')
