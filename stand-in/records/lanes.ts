import { drinksModels, isCoffee, modelIds, type DrinksModel } from '../../src/deployment/models'
import { table, type RecordOf } from '../table'
import { goodsInLane } from './assortments'
import type { Goods } from './goods'
import type { Machine } from './machines'

/** A lane and its goods, with the field names of `/new_admin/channel/list`. `goods_id` 0: no goods. */
export const lanes = table(
  'channel_id',
  {
    channel_id: 0,
    /** The internal number, and the displayed one. */
    channel_name: '',
    channel_name_show: '',
    /** 1 normal, 4 low on ingredients. */
    channel_state: 1,
    /** 1 spring, 2 compartment. */
    channel_style: 1,
    /** 1: a locker for picking up orders. */
    channel_self: 0,
    channel_stock: 6,
    channel_capacity: 8,
    channel_warn: 2,
    /** 1: enough stock. */
    machine_is_warn: 1,
    goods_id: 0,
    goods_master_id: 0,
    goods_title: '',
    goods_cover: '',
    goods_price: 0,
    goods_promotion_price: 0,
    goods_member_price: 0,
    goods_cost_price: 0,
    cold_price: 0,
    channel_goods_discount_rate: 0,
    goods_tax: 0,
    goods_calorie: 0,
    goods_size: 0,
    goods_water_size: 0,
    water1_size: 0,
    water2_size: 0,
    water3_size: 0,
    /** A weighing cabinet sells by weight (1) or by piece (2). */
    channel_compute_type: 0,
    channel_compute_weight: 0,
    /** Heating: the seconds, and the temperature in °C. */
    channel_hot: 0,
    channel_temp: 0,
    /** A children's car: its fare, and the ids of the car and its control board. */
    channel_before_time: 0,
    channel_before_money: 0,
    channel_after_money: 0,
    channel_top_money: 0,
    channel_cid: '',
    channel_mid: '',
  },
  id => {
    const name = String(id % 1000).padStart(2, '0')
    return { channel_name: name, channel_name_show: name }
  },
)
export type Lane = RecordOf<typeof lanes>
export const aLane = lanes.make

/** The number of lanes in machines that mix drinks. */
const mixingLanes: Record<DrinksModel, number> = {
  milkTeaI: 27,
  milkTeaII: 23,
  milkTeaIII: 29,
  milkTeaIV: 22,
  milkTeaV: 24,
  milkTeaVI: 25,
  milkTeaVII: 25,
  milkTeaVIII: 26,
  milkTeaIX: 24,
  milkTeaX: 20,
  coffeeI: 20,
  coffeeII: 22,
  coffeeIII: 16,
  coffeeIV: 14,
  coffeeV: 7,
  coffeeVI: 12,
  coffeeVII: 16,
  coffeeVIII: 18,
  coffeeIX: 10,
  coffeeX: 17,
}
/** 4 is the `developmentMode` of `deployments/example.json`. */
const ids = modelIds(4)
const mixing = Object.fromEntries(drinksModels.map(model => [ids[model], mixingLanes[model]]))

/** By family. `usual` applies to models that `models` lacks. */
const laneCounts: Record<number, [models: Record<number, number>, usual: number]> = {
  1: [{}, 40],
  2: [{ 6: 24, 7: 48 }, 30],
  3: [{ 1634: 3 }, 8],
  4: [{}, 3],
  5: [mixing, 23],
  6: [{}, 8],
  7: [{}, 24],
  8: [mixing, 12],
  9: [{}, 6],
  10: [{}, 14],
  12: [{}, 6],
  13: [{}, 24],
  14: [{}, 4],
  15: [{}, 2],
  18: [{}, 16],
}
export const isCoffeeModel = (id: unknown): boolean =>
  drinksModels.some(model => isCoffee(model) && ids[model] === Number(id))
/** The numbers of the sauce lanes in machines for French fries. */
const sauceLanes = [121, 122, 123, 124, 125, 126]
/** Families that sell what their lanes hold. The lanes of other families hold ingredients, or a children's car. */
const sellsFromLanes = [1, 2, 6, 7, 10, 15, 16, 18]

/** Fields that differ by family. */
const special: Record<number, (number: number, model: number) => Partial<Lane>> = {
  1: number => (number > 30 ? lattice : {}),
  2: (number, model) => (model === 9 && number > 24 ? { ...lattice, channel_self: 1 } : {}),
  6: number => ({
    channel_compute_type: number % 4 ? 1 : 2,
    channel_compute_weight: number % 4 ? 500 : 250,
  }),
  7: () => ({ channel_hot: 90 }),
  9: number => ({
    channel_before_time: 30,
    channel_before_money: 0.5,
    channel_after_money: 0.3,
    channel_top_money: 40,
    channel_cid: `C${number}`,
    channel_mid: `K${number}`,
  }),
  13: number =>
    number > 18 ? { channel_hot: 60, channel_capacity: 1, channel_warn: 0 } : { channel_capacity: 10, channel_warn: 2 },
  15: () => ({ channel_hot: 120, channel_temp: 180 }),
}
/** A compartment for one piece. */
const lattice: Partial<Lane> = { channel_style: 2, channel_capacity: 1, channel_warn: 0 }

/** The initial lanes of a machine. */
export function lanesOfMachine(machine: Machine, goods: readonly Goods[]): Lane[] {
  const { machine_id, machine_has_type: family, machine_has_dev: model } = machine
  const [models, usual] = laneCounts[family] ?? [{}, 12]
  const count = models[model] ?? usual
  const numbers = [...Array.from({ length: count }, (_, n) => n + 1), ...(family === 15 ? sauceLanes : [])]
  const sells = sellsFromLanes.includes(family)
  const short = !machine.machine_is_warn

  return numbers.map((number, n) => {
    const isFree = sells && number === count && count > 6
    const kind = isFree ? undefined : goodsInLane(n, family, machine_id, goods)
    const more = special[family]?.(number, model) ?? {}
    const capacity = more.channel_capacity ?? (sells ? 6 + (n % 3) * 2 : 100)
    const empty = kind && short && n % 9 === 3 % count
    const channel_id = machine_id * 1000 + number
    return aLane({
      channel_id,
      channel_capacity: capacity,
      channel_warn: sells ? 2 : 10,
      channel_stock: empty ? (capacity > 1 ? n % 2 : 0) : capacity - ((machine_id + n * 5) % Math.ceil(capacity / 2)),
      channel_state: empty && !sells ? 4 : 1,
      machine_is_warn: empty ? 0 : 1,
      goods_size: sells ? 0 : 10,
      ...(family === 8 && { goods_water_size: 5, water1_size: 1, water2_size: 5, water3_size: 30 }),
      ...more,
      ...(kind && goodsFields(kind, channel_id)),
    })
  })
}

/** The fields that a lane takes from its goods. */
export const goodsFields = (goods: Goods, channel_id: number): Partial<Lane> => ({
  goods_id: 500_000 + channel_id,
  goods_master_id: goods.master_id,
  goods_title: goods.master_title,
  goods_cover: goods.master_cover,
  goods_price: goods.master_price,
  goods_promotion_price: goods.master_promotion_price,
  goods_member_price: goods.master_member_price,
  goods_cost_price: goods.master_cost_price,
  channel_goods_discount_rate: goods.master_discount_rate,
  goods_tax: goods.goods_tax,
})
