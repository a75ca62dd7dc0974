import {
  batchGoodsCargoWayNew,
  bindGoodsCargoWay,
  bindGoodsCargoWayNew,
  createGoodsCargoWayNew,
  createSauceChannelGoods,
  updateSauceChannelGoods,
} from '@/api/lanes'
import type { Answer } from '@/api/operation'
import type { Amount } from '@/api/records'
import { allMachineDev } from '@/deployment/devices'
import { isBeansChannel, isHotNoodleChannel, isVolumeChannel } from '@/shared/lanes/laneRules'
import { isSetUp, type EditedLanes } from './editedLanes'
import { sauceCapacity, type IsTouched, type LaneForm } from './laneForm'
import { sellsCupLids } from './laneParts'

const { riceType, noodleType, weightType, shareCarType, frenchFriesType } = allMachineDev

/** Tells the server to keep a value. */
const unchanged = -1

/** All values of the lanes, by the field names of the older request, `bindGoodsCargoWay`. */
function recordOf(lanes: EditedLanes, form: LaneForm) {
  const { family, model, number, isBatch, lacksGoods, stock, capacities } = lanes
  const { goods, weighing } = form
  const is = (...families: number[]) => families.includes(family)
  const only = (when: boolean, value: Amount | undefined) => (when ? value || 0 : '')

  /** A value that the page shows only for a single lane. Several lanes keep theirs. */
  const ofOne = (value: Amount) => (isBatch ? unchanged : value)
  /** Keeps an unchanged count, since customers buy meanwhile. A lane that was never set up has none to keep. */
  const counted = (shown: number, read: number | undefined) => (isSetUp(lanes) && shown === read ? unchanged : shown)
  const chosen = (choice: boolean | undefined, yes: number, no: number) =>
    choice === undefined ? unchanged : choice ? yes : no
  const hasVolume = isVolumeChannel(family, model, number)
  const isWeighed = is(weightType)
  const isCar = is(shareCarType)
  const isHeated = is(riceType, frenchFriesType) || (is(noodleType) && isHotNoodleChannel(lanes.numbers))

  return {
    machine_id: lanes.machine_id,
    machine_has_type: family,
    channel_name_show: number,
    channel_name: lanes.names.join(','),
    channel_capacity: form.setsCapacity ? counted(form.capacity, capacities[0]) : unchanged,
    channel_stock: isBatch ? unchanged : form.setsStock ? counted(form.stock, stock) : lacksGoods ? 0 : unchanged,
    goods_id: goods.id,
    channel_status: ofOne(form.state),
    goods_price: sellsCupLids(lanes) ? goods.cupLidPrice || 0 : isBatch ? goods.price || 0 : goods.price,
    goods_promotion_price: goods.discountPrice || 0,
    goods_member_price: goods.memberPrice || 0,
    goods_cost_price: goods.cost || 0,
    goods_discount_rate: goods.rate || 0,
    goods_tax: goods.tax || 0,
    cold_price: ofOne(goods.coldPrice || 0),
    goods_size: only(hasVolume, form.volume),
    goods_water_size: only(hasVolume, form.waterVolume),
    goods_calorie: only(hasVolume, form.calorie),
    channel_warn: ofOne(form.threshold || 0),
    default_capacity: isBatch
      ? capacities.map(own => (form.setsCapacity ? form.capacity : own)).join(',')
      : form.setsCapacity
        ? form.capacity
        : form.keptCapacity,
    channel_self: chosen(form.isLocker, 1, 0),
    channel_compute_type: only(isWeighed, chosen(weighing.byPiece, 2, 1)),
    channel_compute_weight: only(isWeighed, chosen(weighing.byPiece, parseInt(weighing.pieceWeight), 500)),
    channel_hot: isHeated ? ofOne(form.heatingTime) : '',
    channel_temp: is(frenchFriesType) ? ofOne(form.heatingTemperature) : '',
    channel_before_time: only(isCar, form.firstMinutes),
    channel_before_money: only(isCar, form.firstPrice),
    channel_after_money: only(isCar, form.laterPrice),
    channel_top_money: only(isCar, form.highestFare),
    channel_cid: only(isCar, ofOne(form.carId)),
    channel_mid: only(isCar, ofOne(form.boardId)),
  }
}

/** Sauces, and cup lids for sale, have their own requests. */
export const isSauce = (lanes: EditedLanes): boolean =>
  !lanes.isBatch && (sauceCapacity(lanes) !== undefined || sellsCupLids(lanes))

type Save = () => Promise<Answer<void>>

function saveGoods(lanes: EditedLanes, form: LaneForm, record: ReturnType<typeof recordOf>): ReturnType<Save> {
  const { family, model, number, isBatch, ids, machineGoodsIds } = lanes
  const { machine_id } = record
  const channel_id = ids.join(',')
  const goods_id = machineGoodsIds.join(',')
  const shared = {
    name: record.channel_name,
    show_name: number,
    price: record.goods_price,
    master_id: record.goods_id,
    machine_id,
  }
  if (isBatch) return batchGoodsCargoWayNew({ ...shared, capacity: record.default_capacity, channel_id, goods_id })

  const lane = {
    ...shared,
    state: record.channel_status,
    prom_price: record.goods_promotion_price,
    menb_price: record.goods_member_price,
    cost_price: record.goods_cost_price,
    cold_price: record.cold_price,
    stock: record.channel_stock,
    capacity: record.channel_capacity,
    warn: record.channel_warn,
    rate: record.goods_discount_rate,
    size: record.goods_size || '',
    water_size: record.goods_water_size || '',
  }
  if (isSauce(lanes))
    return isSetUp(lanes) ? updateSauceChannelGoods({ ...lane, channel_id, goods_id }) : createSauceChannelGoods(lane)

  const hasBeans = isBeansChannel(family, model, number)
  const waters = {
    water1_size: hasBeans ? form.injectedWater || '' : '',
    water2_size: hasBeans ? form.hotWater || '' : '',
    water3_size: hasBeans ? form.coldWater || '' : '',
  }
  return isSetUp(lanes)
    ? bindGoodsCargoWayNew({ ...lane, ...waters, channel_id, goods_id })
    : createGoodsCargoWayNew({ ...lane, ...waters, channel_id })
}

/** The editable fields that only the older request stores. Some machine families have more: `keptByOlderToo`. */
const keptByOlder: readonly (keyof LaneForm)[] = ['isLocker']
const keptByOlderToo: Partial<Record<number, readonly (keyof LaneForm)[]>> = {
  [weightType]: ['weighing'],
  [shareCarType]: ['firstMinutes', 'firstPrice', 'laterPrice', 'highestFare', 'carId', 'boardId'],
}

/** The requests that save the lanes, in sequence. `held` is called once, so that all send the same values. */
export function* savesOf(held: () => { lanes: EditedLanes; form: LaneForm }, isTouched: IsTouched): Generator<Save> {
  const { lanes, form } = held()
  const record = recordOf(lanes, form)
  const needsOlder = [...keptByOlder, ...(keptByOlderToo[lanes.family] ?? [])].some(isTouched)
  yield () => saveGoods(lanes, form, record)
  if (needsOlder) yield () => bindGoodsCargoWay(record)
}
