import { picked } from '@/domain/records'
import { aList, needed, neededNumber, neededRows, optional } from './oddReplies'
import { bare, list, one, post, put, read, rows, shaped } from './operation'
import type { Amount, Id } from './records'

/** A machine's lane. */
export interface ChannelRecord {
  channel_id: Id
  /** The internal number, in two digits. */
  channel_name: string
  /** The displayed number. The app's rules for lanes refer to it. */
  new_channel_name: string
  /**
   * 1 normal, 2 disabled, 3 timed out, 4 material low, 5 material empty, 6 cups low, 7 cups empty, 8 no lids, 9 no straws,
   * 10 no film.
   */
  channel_state: number
  /** 1 spring, 2 compartment. */
  channel_style?: number
  /** 1: a locker from which customers collect their orders. */
  channel_self?: number
  channel_stock: number
  channel_capacity: number
  /** The stock that counts as low. */
  channel_warn?: number
  /** 1: enough stock. */
  machine_is_warn?: number
  /** The machine's family and model, only from `getCargoWayList`. */
  channel_device_type?: number
  channel_device_dev?: number
  /** The machine's own id for the goods. 0: none. */
  channel_goods_id: Id
  /** Their id in the operator's library. */
  goods_master_id?: Id
  channel_goods_title: string
  channel_goods_cover: string
  channel_goods_price: Amount
  channel_goods_promotion_price: Amount
  channel_goods_member_price: Amount
  channel_goods_cost_price: Amount
  channel_goods_discount_rate?: Amount
  goods_tax?: Amount
  /** The title of their category. */
  cate?: string
  /** Ml of goods per second or dose. */
  goods_size?: Amount
  /** Ml of water per second or dose. */
  goods_water_size?: Amount
  /** The same for coffee beans: brewing, hot and cold water. */
  water1_size?: Amount
  water2_size?: Amount
  water3_size?: Amount
  goods_calorie?: Amount
  /** Weighing cabinets: 1 sold by weight, 2 by piece, with a piece's weight in grams. */
  channel_compute_type?: number
  channel_compute_weight?: Amount
  /** Heating time in seconds, and temperature in °C. */
  channel_hot?: Amount
  channel_temp?: Amount
  /**
   * The fare of a children's car: minutes of the first period, price per minute during and after it, highest fare ("Daily limit" on
   * the screen).
   */
  channel_before_time?: Amount
  channel_before_money?: Amount
  channel_after_money?: Amount
  channel_top_money?: Amount
  /** The ids of the children's car and its control board. */
  channel_cid?: Id
  channel_mid?: Id
}
/** Removes the comma from "1,234". In counts, it always separates thousands. */
const plainCount = (count: unknown) =>
  typeof count === 'string' && /^\d{1,3}(,\d{3})+$/.test(count) ? count.replaceAll(',', '') : count
function withPlainCounts<Lane extends ChannelRecord>(lane: Lane): Lane {
  const counts = picked<ChannelRecord, keyof ChannelRecord>(lane, ['channel_stock', 'channel_capacity', 'channel_warn'])
  return { ...lane, ...Object.fromEntries(Object.entries(counts).map(([name, count]) => [name, plainCount(count)])) }
}
export const getCargoWayList = read(
  '/nomall/channel/index',
  'machine_id machine_dev',
  shaped(list<ChannelRecord>(), lanes => lanes.map(withPlainCounts)),
)

/** The names that `getCargoWayListNew` uses for fields of `ChannelRecord`. */
interface NewerNames {
  channel_name_show: string
  goods_id: Id
  goods_title: string
  goods_cover: string
  goods_price: Amount
  goods_promotion_price: Amount
  goods_member_price: Amount
  goods_cost_price: Amount
}
/** A machine's lanes. `getChannelDetail` returns more fields for the lane editor. */
export const getCargoWayListNew = read(
  '/new_admin/channel/list',
  'machine_id machine_dev',
  shaped(list<ChannelRecord & NewerNames>(), lanes =>
    lanes.map(lane => ({
      ...withPlainCounts(lane),
      new_channel_name: lane.channel_name_show,
      channel_goods_id: lane.goods_id,
      channel_goods_title: lane.goods_title,
      channel_goods_cover: lane.goods_cover,
      channel_goods_price: lane.goods_price,
      channel_goods_promotion_price: lane.goods_promotion_price,
      channel_goods_member_price: lane.goods_member_price,
      channel_goods_cost_price: lane.goods_cost_price,
    })),
  ),
)

/** More data on a lane's goods. */
export interface ChannelDetail {
  goods_cold_price: Amount
  goods_master_id: Id
  goods_id: Id
  goods_size: Amount
  goods_water_size: Amount
  water1_size: Amount
  water2_size: Amount
  water3_size: Amount
}
/** Lanes without goods have no details. */
export const getChannelDetail = read(
  '/new_admin/channel/info',
  'channel_id goods_id',
  one<ChannelDetail>({
    goods_size: optional(0),
    goods_water_size: optional(0),
    water1_size: optional(0),
    water2_size: optional(0),
    water3_size: optional(0),
  }),
)

/** Gives a lane its first goods. `master_id` is their id in the operator's library. */
export const createGoodsCargoWayNew = post(
  '/new_admin/channel/create',
  'name show_name state price prom_price menb_price cost_price cold_price= stock capacity warn master_id rate machine_id agent_id channel_id size= water_size= water1_size= water2_size= water3_size=',
)
/** Changes a lane with goods. `goods_id` is the machine's own id for them. */
export const bindGoodsCargoWayNew = put(
  '/new_admin/channel/update',
  'name show_name state price prom_price menb_price cost_price cold_price= stock capacity warn master_id rate machine_id agent_id channel_id goods_id size= water_size= water1_size= water2_size= water3_size=',
)
/** Gives several lanes the same goods. `channel_id` joins their ids. */
export const batchGoodsCargoWayNew = post(
  '/new_admin/channel/set',
  'name price capacity show_name master_id agent_id machine_id channel_id goods_id',
)
/** Gives a sauce lane, or a lane that sells cup lids, its first goods. */
export const createSauceChannelGoods = post(
  '/new_admin/ketchup/create',
  'name state price prom_price menb_price cost_price cold_price stock capacity warn show_name master_id rate agent_id machine_id size water_size',
)
export const updateSauceChannelGoods = put(
  '/new_admin/ketchup/update',
  'name state price prom_price menb_price cost_price cold_price stock capacity warn show_name master_id rate agent_id machine_id size water_size channel_id goods_id',
)
/** Which of these lockers are in use (`use` 1). `channel_id` joins their ids. */
export const checkCabinetCanUse = read(
  '/nomall/network/getOrdersMachine',
  'machine_id channel_id',
  rows<{ channel_id: Id; use: number }>(),
)
/**
 * Copies a machine's lanes and drinks to other machines. `goods_id`, `channel_name` and `status` each have one value per lane,
 * joined by commas.
 */
export const copyMsgToMachine = post(
  '/nomall/goods/collocation_copy',
  'machine_id type goods_id channel_name status tar_machine_id is_copy',
)
/** An older way to save a lane, for what the newer ones don't store, such as `channel_self` or a children's car's fare. */
export const bindGoodsCargoWay = post(
  '/nomall/channel/channel_machine_goods',
  'agent_id machine_id machine_has_type channel_name_show channel_name channel_capacity channel_stock goods_id channel_status goods_price goods_promotion_price goods_member_price goods_cost_price goods_discount_rate goods_size goods_calorie channel_warn default_capacity channel_self channel_compute_type channel_compute_weight channel_hot channel_before_time channel_before_money channel_after_money channel_top_money channel_cid channel_mid channel_temp goods_tax goods_water_size cold_price',
)

interface TemplateLane {
  channel_id: Id
  channel_id_show: Id
  channel_style: number
  channel_capacity: number
}
/** A layout of lanes, or of a weighing cabinet's trays, to assign to machines. */
export interface LaneTemplate {
  temp_name: string
  temp_channel_new: TemplateLane[]
  /** The locks of a weighing cabinet's doors A and B: 1 one lock, 2 left and right, 0 no such door. */
  temp_a_door_lock: number
  temp_b_door_lock: number
  /** The number of trays behind a door: in all if it has one lock, otherwise left and right. */
  temp_a_stock_num: number
  temp_b_stock_num: number
  temp_a_left_stock_num: number
  temp_b_left_stock_num: number
  temp_a_right_stock_num: number
  temp_b_right_stock_num: number
}
export interface ListedTemplate extends LaneTemplate {
  temp_id: Id
  /** 1 lanes, otherwise trays. */
  temp_type: number
  /** The machine family. */
  temp_type_id: number
  /** 2 in effect, 1 and 3 stopped. */
  temp_status: number
  /** The machines that use it, and their number. */
  machine_id: Id[]
  count: number
}
export const getChannelFormworkList = read(
  '/nomall/template/template_index',
  'agent_id',
  list<ListedTemplate>('temp_name', { temp_channel_new: aList, machine_id: aList }),
)
/** Capacities are required, because a save without them would empty the template. */
const capacity = (count: unknown) => neededNumber<number>(plainCount(count))
const templateLanes = neededRows<TemplateLane>({ channel_id: needed, channel_capacity: capacity })
/** Trays have no ids: their order identifies them. */
const templateTrays = neededRows<TemplateLane>({ channel_capacity: capacity })
const templatePath = '/nomall/template/template_detail'
export const getFormworkDetail = {
  lanes: read(templatePath, 'temp_id', one<LaneTemplate>('temp_name', { temp_channel_new: templateLanes })),
  trays: read(
    templatePath,
    'temp_id',
    one<LaneTemplate>('temp_name', {
      temp_channel_new: templateTrays,
      temp_a_door_lock: neededNumber,
      temp_b_door_lock: optional(0),
    }),
  ),
}
/** `temp_id` 0 creates a template. `channel_id` to `channel_capacity` each have one value per lane, joined by commas. */
export const changeChannelFormwork = post(
  '/nomall/template/template_add',
  'agent_id temp_id channel_id channel_id_show channel_style channel_capacity type temp_name num',
)
export const changeWeighFormwork = post(
  '/nomall/template/template_weigh_add',
  'agent_id type:6 temp_id temp_name temp_a_door_lock temp_b_door_lock temp_a_stock_num temp_b_stock_num temp_a_left_stock_num temp_b_left_stock_num temp_a_right_stock_num temp_b_right_stock_num channel_id channel_capacity',
)
/** `status`: 2 activates, -1 deletes. */
export const statusChannelFormwork = post('/nomall/template/template_status', 'temp_id status')
/** Deactivates a template. `id` is its `temp_id`. */
export const stopFormwork = post('/new_admin/channel_template/stop', 'agent_id id')
/** Assigns a template to more machines. */
export const allocateMachineFormwork = put(
  '/nomall/template/template_machine',
  'temp_id machine_id',
  bare<object>(), // some servers confirm without a state
)

// Unused from here on
export const openCabinet = post('/nomall/network/setOrdersMachine', 'orders_id machine_id machine_code channel_id')
