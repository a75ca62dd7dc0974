import type { Amount, Id } from '@/api/records'
import { machineFamilies } from '@/domain/machineFamilies'
import { typedNumber } from '@/domain/numbers'
import { amountOf } from '@/domain/prices'
import { layoutOf } from '@/shared/lanes/laneLayouts'
import { getSauceChannel, isBeansChannel } from '@/shared/lanes/laneRules'
import { coffeeDefaults, getChannelDefaultValue } from '@/shared/machines/laneDefaults'
import { byMeaning, type Merges } from '@/shared/page/merges'
import { isSetUp, type EditedLanes, type ReadLane } from './editedLanes'
import { mergedGoods, noGoods, type LaneGoods } from './goodsOfLane'

const { coffeeType } = machineFamilies

/** Whether a weighing cabinet sells by the piece, and the weight of a piece ("250g"). */
export interface Weighing {
  byPiece: boolean | undefined
  pieceWeight: string
}
/** The editor's values. For several lanes a choice is undefined until the user makes it, since the lanes may differ. */
export interface LaneForm {
  /** Customers collect their orders from the lane. */
  isLocker: boolean | undefined

  goods: LaneGoods

  /**
   * If `setsStock`, a save stores `stock`. If the user switches `setsStock` off, `stock` becomes `keptStock`: the stored stock, or a
   * full lane of sauce. The same goes for the capacity.
   */
  setsStock: boolean
  stock: number
  keptStock: number
  setsCapacity: boolean
  capacity: number
  keptCapacity: number
  /** The stock that counts as low. */
  threshold: Amount

  /** In ml per second or dose: the goods, the water added to them, and the three waters of coffee beans. */
  volume: Amount
  waterVolume: Amount
  injectedWater: Amount
  hotWater: Amount
  coldWater: Amount
  calorie: Amount

  state: number

  weighing: Weighing

  heatingTime: Amount
  heatingTemperature: Amount

  /** The fare of a children's car: minutes of the first period, price per minute during and after it, daily limit. */
  firstMinutes: Amount
  firstPrice: Amount
  laterPrice: Amount
  highestFare: Amount
  carId: Id
  boardId: Id
}

export type IsTouched = (field: keyof LaneForm) => boolean

export const blankForm: LaneForm = {
  isLocker: undefined,
  goods: noGoods,
  setsStock: true,
  stock: 0,
  keptStock: 0,
  setsCapacity: true,
  capacity: 0,
  keptCapacity: 0,
  threshold: 0,
  volume: '',
  waterVolume: '',
  injectedWater: 10,
  hotWater: 10,
  coldWater: 10,
  calorie: '',
  state: 1,
  weighing: { byPiece: undefined, pieceWeight: '' },
  heatingTime: '',
  heatingTemperature: '',
  firstMinutes: '',
  firstPrice: '',
  laterPrice: '',
  highestFare: '',
  carId: '',
  boardId: '',
}

export const laneMerges: Merges<LaneForm> = {
  goods: mergedGoods,
  // The weight of a piece has no effect while the goods are sold by weight.
  weighing: byMeaning(({ byPiece, pieceWeight }) => byPiece && pieceWeight),
}

/** Several lanes start without goods, and keep their capacities until the user sets one for all, starting at the smallest. */
export const formOfLanes = ({ stock, capacities }: EditedLanes): LaneForm => ({
  ...blankForm,
  ...sameStock(stock),
  setsCapacity: false,
  ...sameCapacity(Math.min(...capacities)),
})

export function formOfLane(lanes: EditedLanes, lane: ReadLane): LaneForm {
  const piece = Number(lane.channel_compute_type) === 2
  return {
    ...blankForm,
    isLocker: Number(lane.channel_self) === 1,
    goods: {
      id: lane.goods_master_id || 0,
      name: lane.channel_goods_title ?? '',
      category: lane.cate ?? '',
      picture: lane.channel_goods_cover ?? '',
      tax: amountOf(lane.goods_tax),
      cost: amountOf(lane.channel_goods_cost_price),
      price: amountOf(lane.channel_goods_price),
      discountPrice: amountOf(lane.channel_goods_promotion_price),
      rate: amountOf(lane.channel_goods_discount_rate, 0),
      keepsRate: false,
      memberPrice: amountOf(lane.channel_goods_member_price),
      coldPrice: amountOf(lane.cold_price),
      cupLidPrice: amountOf(lane.channel_goods_price),
    },
    ...amounts(lanes, lane),
    ...volumes(lanes, lane),
    state: Number(lane.channel_state) || blankForm.state, // a lane that was never set up may have none
    weighing: {
      byPiece: piece,
      pieceWeight: piece && lane.channel_compute_weight ? `${lane.channel_compute_weight}g` : '',
    },
    heatingTime: lane.channel_hot || '',
    heatingTemperature: lane.channel_temp || '',
    firstMinutes: amountOf(lane.channel_before_time),
    firstPrice: amountOf(lane.channel_before_money),
    laterPrice: amountOf(lane.channel_after_money),
    highestFare: amountOf(lane.channel_top_money),
    carId: lane.channel_cid ?? '',
    boardId: lane.channel_mid ?? '',
  }
}

/** The capacity of a sauce lane, by its position; undefined for other lanes. */
export function sauceCapacity({ family, number }: Pick<EditedLanes, 'family' | 'number'>): number | undefined {
  const place = getSauceChannel(family).indexOf(Number(number))
  return place < 0 ? undefined : place < 3 ? 38 : 24
}

/** Stock, capacity (fixed for sauces) and threshold as stored, even if 0. A lane that was never set up starts with defaults. */
function amounts(lanes: EditedLanes, lane: ReadLane) {
  const { family, model, number } = lanes
  const stock = Number(lane.channel_stock) || 0
  const own = Number(lane.channel_capacity) || 0
  const threshold = Number(lane.channel_warn) || 0
  const sauce = sauceCapacity(lanes)
  if (sauce) return { stock, keptStock: sauce, ...sameCapacity(sauce), threshold }
  if (isSetUp(lanes)) return { ...sameStock(stock), ...sameCapacity(own), threshold }

  const isCoffee = family === coffeeType
  const capacity = own || layoutOf(model, family).capacity || (isCoffee ? 900 : 0)
  const { warns, refills } = coffeeDefaults(model)
  if (!isCoffee || !warns) return { ...sameStock(stock), ...sameCapacity(capacity), threshold }

  const { volume: usual } = getChannelDefaultValue(family, model, number)
  return {
    ...sameStock(stock || (refills && usual?.stock) || 0),
    ...sameCapacity(own || (refills && usual?.capacity) || capacity),
    threshold: threshold || (refills && usual?.threshold) || 10,
  }
}
const sameStock = (stock: number) => ({ stock, keptStock: stock })
const sameCapacity = (capacity: number) => ({ capacity, keptCapacity: capacity })

/** A stored 0 counts only if the lane has goods; otherwise defaults apply. */
function volumes(lanes: EditedLanes, lane: ReadLane) {
  const { family, model, number } = lanes
  const { volume: usual } = getChannelDefaultValue(family, model, number)
  const beans = isBeansChannel(family, model, number)
  const amount = (stored: Amount | undefined, start: number) =>
    amountOf(stored, isSetUp(lanes) && typedNumber(stored) === 0 ? 0 : start)
  return {
    volume: amount(lane.goods_size, usual?.volume ?? 0),
    waterVolume: amount(lane.goods_water_size, usual?.volume1 ?? 10),
    calorie: amountOf(lane.goods_calorie),
    ...(beans && {
      injectedWater: amount(lane.water1_size, usual?.volume2 ?? 10),
      hotWater: amount(lane.water2_size, usual?.volume3 ?? 10),
      coldWater: amount(lane.water3_size, usual?.volume4 ?? 10),
    }),
  }
}
