import { sameId } from '../../src/domain/records'
import { ids, list, ok, parts, refuse, stirred, type Answers, type Context } from '../answer'
import { one, paged, whole } from '../general'
import { goodsFields, lanesOfMachine, lanes as laneTable, type Lane } from '../records/lanes'
import type { Machine } from '../records/machines'
import { knownFields } from '../table'
import type { World } from '../world'

/** A machine's lanes, for reading only. Doesn't store them, since there may be thousands of machines. */
export const lanesToRead = (world: World, machine: Machine): Lane[] =>
  world.lanes[machine.machine_id] ?? lanesOfMachine(machine, world.goods)

/** A machine's lanes. Stores them on first use, so that they can be changed. */
export function storedLanes(world: World, machine_id: unknown): Lane[] {
  const machine = world.machines.find(one => sameId(one.machine_id, machine_id))
  return machine ? (world.lanes[machine.machine_id] ??= lanesToRead(world, machine)) : []
}

/** A lane with the field names of the older path, `/nomall/channel/index`. */
export const withOlderNames = (lane: Lane, family: number) => ({
  ...Object.fromEntries(
    Object.entries(lane).map(([name, value]) => [
      name.replace(/^goods_(?!master|size|water|tax|calorie)/, 'channel_goods_'),
      value,
    ]),
  ),
  new_channel_name: lane.channel_name_show,
  channel_device_type: family,
})

/** Restocks machines. Each needs a clerk. `capacities`: the new stock by lane id (0 fills the lane). Default: fills all lanes. */
function restock(world: World, chosen: number[], capacities?: Map<number, number>) {
  const served = new Set(world.clerks.flatMap(clerk => ids(clerk.machine_id)))
  if (!chosen.every(machine => served.has(machine))) return refuse('未分配补货员')
  for (const machine of world.machines) if (chosen.includes(machine.machine_id)) fill(world, machine, capacities)
  world.nextId++ // numbers the restocking: a second one isn't the same
  return ok()
}
function fill(world: World, machine: Machine, capacities?: Map<number, number>) {
  for (const lane of storedLanes(world, machine.machine_id)) {
    const capacity = capacities ? capacities.get(lane.channel_id) : lane.channel_capacity
    if (capacity === undefined) continue
    lane.channel_stock = capacity || lane.channel_capacity
    lane.channel_state = 1
    checkStock(lane)
  }
  updateStockState(world, machine)
}
/** `machine_is_warn` 1 means enough stock, for lanes and machines. */
const checkStock = (lane: Lane) => (lane.machine_is_warn = lane.channel_stock > lane.channel_warn ? 1 : 0)
/** Marks a machine as short of goods if one of its lanes is. Otherwise completes its restocking orders. */
function updateStockState(world: World, machine: Machine) {
  const { machine_id } = machine
  machine.machine_is_warn = storedLanes(world, machine_id).some(lane => lane.goods_id && !lane.machine_is_warn) ? 0 : 1
  if (!machine.machine_is_warn) return
  machine.machine_is_state = 1
  for (const order of world.restockOrders) if (order.machine_id === machine_id) order.rep_state = 2
}

/** The lane editor's own names for some fields. */
const savedAs: Record<string, string> = {
  show_name: 'channel_name_show',
  state: 'channel_state',
  channel_status: 'channel_state',
  price: 'goods_price',
  prom_price: 'goods_promotion_price',
  menb_price: 'goods_member_price',
  cost_price: 'goods_cost_price',
  stock: 'channel_stock',
  capacity: 'channel_capacity',
  warn: 'channel_warn',
  rate: 'channel_goods_discount_rate',
  goods_discount_rate: 'channel_goods_discount_rate',
  size: 'goods_size',
  water_size: 'goods_water_size',
}

/** Puts goods into a lane and saves its settings. -1 leaves a field unchanged. */
function setLane({ fields, world }: Pick<Context, 'fields' | 'world'>) {
  const { machine_id, channel_id, goods_id: _, master_id, ...sent } = fields
  const lane = storedLanes(world, machine_id).find(one =>
    Number(channel_id) ? sameId(one.channel_id, channel_id) : one.channel_name === (sent.name ?? sent.channel_name),
  )
  const goods = world.goods.find(one => sameId(one.master_id, master_id))
  if (!lane || !(goods || (master_id === '-1' && lane.goods_id))) return refuse('This lane has no product')
  lane.channel_id ||= world.nextId++ // the lane had never been set up
  const changes = Object.fromEntries(Object.entries(sent).filter(([, value]) => value !== '-1'))
  Object.assign(
    lane,
    goods && goodsFields(goods, lane.channel_id),
    knownFields(laneTable.blank, changes, name => savedAs[name] ?? name),
  )
  checkStock(lane)
  updateStockState(
    world,
    world.machines.find(one => sameId(one.machine_id, machine_id))!,
  )
  return ok()
}

/**
 * Saves several lanes. `named`: the request's field that lists them. `sent`: fields with one value for all lanes, or one for each,
 * joined by commas.
 */
function setLanes({ fields, world }: Context, named: string, sent: Record<string, string | undefined>) {
  const replies = parts(fields[named]).map((name, n) => {
    const own = Object.entries(sent).map(([field, value]) => [field, parts(value)[n] ?? value ?? ''])
    return setLane({
      world,
      fields: { machine_id: fields.machine_id ?? '', ...Object.fromEntries(own), [named]: name },
    })
  })
  return replies.at(-1) ?? refuse('This lane doesn’t exist')
}

/** Adds the category of the lane's goods. */
const withCategory = (lane: Lane, { goods, categories }: World) => {
  const cate_id = goods.find(one => one.master_id === lane.goods_master_id)?.master_cate
  return { ...lane, cate: categories.find(one => one.cate_id === cate_id)?.cate_title ?? '' }
}

export const laneAnswers: Answers = {
  '/nomall/channel/index'({ fields, world }) {
    const machine = world.machines.find(one => sameId(one.machine_id, fields.machine_id))
    return list(storedLanes(world, fields.machine_id).map(lane => withOlderNames(lane, machine!.machine_has_type)))
  },
  '/new_admin/channel/list': ({ fields, world }) =>
    list(stirred(storedLanes(world, fields.machine_id)).map(lane => withCategory(lane, world))),
  '/new_admin/channel/info'({ fields, world }) {
    const machine = Math.floor(Number(fields.channel_id) / 1000) // lane 43002 belongs to machine 43
    const lane = [...storedLanes(world, machine), ...Object.values(world.lanes).flat()].find(one =>
      sameId(one.channel_id, fields.channel_id),
    )
    return lane ? list({ ...lane, goods_cold_price: lane.cold_price }) : refuse('This lane doesn’t exist')
  },
  '/new_admin/channel/create': setLane,
  '/new_admin/channel/update': setLane,
  '/new_admin/ketchup/create': setLane,
  '/new_admin/ketchup/update': setLane,
  '/new_admin/channel/set': context => {
    const { name, price, capacity, master_id } = context.fields
    return setLanes(context, 'channel_id', { name, price, capacity, master_id })
  },
  '/nomall/channel/channel_machine_goods': context => {
    const { channel_name_show: _, goods_id: master_id, ...sent } = context.fields
    return setLanes(context, 'channel_name', { ...sent, master_id })
  },
  /** Which lockers are in use (`use` 1). Each locker is a lane. */
  '/nomall/network/getOrdersMachine': ({ fields }) =>
    ok(ids(fields.channel_id).map(channel_id => ({ channel_id, use: channel_id % 3 ? 0 : 1 }))),

  '/nomall/replenishment/index': whole('clerks'),
  '/nomall/replenishment/replenishment_info': whole('clerks', {
    keep: (clerk, { fields }) => ids(clerk.machine_id).includes(Number(fields.machine_id)),
  }),
  '/nomall/replenishment/replenishment_machine'({ fields, world }) {
    const clerk = world.clerks.find(one => sameId(one.staff_id, fields.staff_id))
    if (!clerk) return refuse('This clerk doesn’t exist')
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
    if (!machine) return refuse('This machine doesn’t exist')
    const place = world.places.find(one => one.place_id === machine.machine_place_id)
    return list(
      { ...machine, place_title: place?.place_title ?? '' },
      { order: world.restockOrders.filter(one => one.machine_id === machine.machine_id) },
    )
  },
  '/nomall/replenishorders/index': paged('restockOrders'),
  '/nomall/replenishorders/orders_detail': one('restockOrders'),
}
