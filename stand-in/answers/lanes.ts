import { sameId } from '../../src/domain/records'
import { ids, list, ok, refuse, type Answers, type Ask } from '../answer'
import { one, paged, whole } from '../general'
import { isMaterial } from '../records/goods'
import { bind, lanesOfMachine, lanes as laneTable, type Lane } from '../records/lanes'
import type { Machine } from '../records/machines'
import { known } from '../table'
import type { World } from '../world'

/** What lies in the lanes of a machine; looking alone keeps nothing, for there may be thousands of machines. */
export const lanesIn = (world: World, machine: Machine): Lane[] =>
  world.lanes[machine.machine_id] ??
  lanesOfMachine(
    machine,
    world.goods.filter(one => !isMaterial(one)),
    world.goods.filter(isMaterial),
  )

/** The lanes of a machine, to be changed; they are kept from the first time on that somebody asks for them. */
export function lanesOf(world: World, machine_id: unknown): Lane[] {
  const machine = world.machines.find(one => sameId(one.machine_id, machine_id))
  return machine ? (world.lanes[machine.machine_id] ??= lanesIn(world, machine)) : []
}

/** A lane by the names of the older list. */
const older = (lane: Lane, family: number) => ({
  ...Object.fromEntries(
    Object.entries(lane).map(([name, value]) => [
      name.replace(/^goods_(?!master|size|water|tax)/, 'channel_goods_'),
      value,
    ]),
  ),
  new_channel_name: lane.channel_name_show,
  channel_device_type: family,
})

/** Fills lanes of machines that all have a clerk, and settles the clerks' orders for them. */
function restock(world: World, chosen: number[], capacities?: Map<number, number>) {
  const served = new Set(world.clerks.flatMap(clerk => ids(clerk.machine_id)))
  if (!chosen.every(machine => served.has(machine))) return refuse('未分配补货员')
  for (const machine of world.machines) if (chosen.includes(machine.machine_id)) fill(world, machine, capacities)
  return ok()
}
function fill(world: World, machine: Machine, capacities?: Map<number, number>) {
  const { machine_id } = machine
  const lanes = lanesOf(world, machine_id)
  for (const lane of lanes) {
    const capacity = capacities ? capacities.get(lane.channel_id) : lane.channel_capacity
    if (capacity === undefined) continue
    lane.channel_stock = capacity || lane.channel_capacity
    lane.channel_state = lane.machine_is_warn = 1
  }
  if (lanes.some(lane => lane.machine_is_warn !== 1)) return
  machine.machine_is_warn = machine.machine_is_state = 1
  for (const order of world.restockOrders) if (order.machine_id === machine_id) order.rep_state = 2
}

/** Names under which the lane editor saves, beside those that a lane has itself. */
const savedAs: Record<string, string> = {
  show_name: 'channel_name_show',
  state: 'channel_state',
  price: 'goods_price',
  prom_price: 'goods_promotion_price',
  menb_price: 'goods_member_price',
  cost_price: 'goods_cost_price',
  cold_price: 'goods_cold_price',
  stock: 'channel_stock',
  capacity: 'channel_capacity',
  warn: 'channel_warn',
  rate: 'channel_goods_discount_rate',
  size: 'goods_size',
  water_size: 'goods_water_size',
}

/** Binds library goods to one lane or to several and keeps what the editor set. */
function setLanes({ fields, world }: Ask) {
  const { machine_id, channel_id, name, master_id } = fields
  const chosen = channel_id ? ids(channel_id) : undefined
  const lanes = lanesOf(world, machine_id).filter(lane =>
    chosen ? chosen.includes(lane.channel_id) : lane.channel_name === name,
  )
  const goods = world.goods.find(one => sameId(one.master_id, master_id))
  if (!lanes.length || !goods) return refuse('货道未绑定商品')
  const {
    channel_id: _,
    goods_id: __,
    channel_name_show,
    ...changes
  } = known(laneTable.blank, fields, sent => savedAs[sent] ?? sent)
  for (const lane of lanes) {
    Object.assign(
      lane,
      bind(goods, lane.channel_id),
      changes,
      lanes.length === 1 && channel_name_show && { channel_name_show },
    )
    lane.machine_is_warn = lane.channel_stock > lane.channel_warn ? 1 : 0
  }
  return ok()
}

export const laneAnswers: Answers = {
  '/nomall/channel/index'({ fields, world }) {
    const machine = world.machines.find(one => sameId(one.machine_id, fields.machine_id))
    return list(lanesOf(world, fields.machine_id).map(lane => older(lane, machine!.machine_has_type)))
  },
  '/new_admin/channel/list': ({ fields, world }) => list(lanesOf(world, fields.machine_id)),
  '/new_admin/channel/info'({ fields, world }) {
    const machine = Math.floor(Number(fields.channel_id) / 1000)
    const lane = [...lanesOf(world, machine), ...Object.values(world.lanes).flat()].find(one =>
      sameId(one.channel_id, fields.channel_id),
    )
    return lane ? list(lane) : refuse('货道不存在')
  },
  '/new_admin/channel/create': setLanes,
  '/new_admin/channel/update': setLanes,
  '/new_admin/channel/set': setLanes,
  '/new_admin/ketchup/create': setLanes,
  '/new_admin/ketchup/update': setLanes,
  '/nomall/network/getOrdersMachine': ({ fields }) =>
    ok(ids(fields.channel_id).map(channel_id => ({ channel_id, use: channel_id % 3 ? 0 : 1 }))),

  '/nomall/replenishment/index': whole('clerks'),
  '/nomall/replenishment/replenishment_info': whole('clerks', {
    keep: (clerk, { fields }) => ids(clerk.machine_id).includes(Number(fields.machine_id)),
  }),
  '/nomall/replenishment/replenishment_machine'({ fields, world }) {
    const clerk = world.clerks.find(one => sameId(one.staff_id, fields.staff_id))
    if (!clerk) return refuse('补货员不存在')
    clerk.machine_id = ids(fields.machine_id).join()
    return ok()
  },
  '/new_admin/channel/stock'({ fields, world }) {
    const capacities = ids(fields.capacity)
    const filled = new Map(ids(fields.channel_id).map((lane, n) => [lane, capacities[n] ?? 0]))
    return restock(world, ids(fields.machine_id), filled)
  },
  '/new_admin/channel/stock_machine': ({ fields, world }) => restock(world, ids(fields.machine_id)),
  '/nomall/replenishment/replenishment_order_status': ({ fields, world }) =>
    list({
      count: world.restockOrders.filter(one => sameId(one.staff_id, fields.staff_id) && one.rep_state !== 2).length,
    }),
  '/nomall/replenishment/replenishment_machine_detail'({ fields, world }) {
    const machine = world.machines.find(one => sameId(one.machine_id, fields.machine_id))
    if (!machine) return refuse('设备不存在')
    const place = world.places.find(one => one.place_id === machine.machine_place_id)
    return list(
      { ...machine, place_title: place?.place_title ?? '' },
      { order: world.restockOrders.filter(one => one.machine_id === machine.machine_id) },
    )
  },
  '/nomall/replenishorders/index': paged('restockOrders'),
  '/nomall/replenishorders/orders_detail': one('restockOrders'),
}
