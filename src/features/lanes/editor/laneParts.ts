import { allMachineDev } from '@/deployment/devices'
import { layoutOf } from '@/shared/lanes/laneLayouts'
import { hasWaterChannel, isBeansChannel, isHotNoodleChannel, isVolumeChannel } from '@/shared/lanes/laneRules'
import type { EditedLanes } from './editedLanes'
import { sauceCapacity, type LaneForm } from './laneForm'

const {
  iceCreamType,
  juiceType,
  milkTeaType,
  weightType,
  coffeeType,
  shareCarType,
  pizzaType,
  noodleType,
  cottonCandyType,
  frenchFriesType,
  hamburgerType,
  frenchFriesSodaWaterType,
} = allMachineDev
const { iceCreamI, iceCreamIII } = allMachineDev

/**
 * The parts of the editor. `pick`: a button to change the goods; `goods`: their name and picture; `prices`: cost, discount and
 * member price.
 */
export type Part =
  | ('locker' | 'pick' | 'number' | 'goods' | 'cupLid' | 'price' | 'prices' | 'coldPrice' | 'category')
  | ('stock' | 'capacity' | 'threshold' | 'volume' | 'water' | 'beans' | 'fare' | 'car' | 'state' | 'weighing')

export const sellsCupLids = ({ model, number }: EditedLanes): boolean => layoutOf(model).soldLids === Number(number)

/** On a cotton-candy machine, lane 5 stands for the cotton candies. Its goods and prices are read-only. */
export const isForCandies = ({ family, number }: EditedLanes): boolean =>
  family === cottonCandyType && Number(number) === 5

/** Whether this is a virtual lane (see `LaneLayout`) without a stock. */
function isUnstockedVirtual({ model }: EditedLanes, lane: number): boolean {
  const { virtual } = layoutOf(model)
  return virtual !== undefined && !virtual.stocked && lane >= virtual.from
}

/** The visible parts. */
export function partsOf(lanes: EditedLanes, { isLocker, goods }: Pick<LaneForm, 'isLocker' | 'goods'>): Part[] {
  const { family, model, number, isBatch, isVirtual, styles } = lanes
  const is = (...families: number[]) => families.includes(family)
  const lane = Number(number) // NaN for several lanes, so every comparison is false, except `!==`
  const isCompartment = styles.includes(2)

  const keepsGoods = is(coffeeType) && (isVirtual || isUnstockedVirtual(lanes, lane) || lane > 19)
  const picks = !isLocker || !goods.name // even a locker can't be saved without goods
  const hasGoods = !isLocker && (!isBatch || Boolean(goods.id))
  const hasPrice =
    hasGoods &&
    !is(milkTeaType, coffeeType, shareCarType) &&
    !(is(iceCreamType) && lane === 8) &&
    !(is(juiceType) && lane !== 1)
  const hasStock =
    !isLocker &&
    !is(shareCarType) &&
    !(is(iceCreamType) && (lane === 1 || model === iceCreamI)) &&
    !(is(juiceType) && lane !== 1) &&
    !isUnstockedVirtual(lanes, lane)

  const shown: Record<Part, boolean> = {
    locker: isCompartment && !(isBatch && styles.includes(1)),
    pick: picks && !isForCandies(lanes) && !keepsGoods,
    number: picks && !isForCandies(lanes),
    goods: hasGoods,
    cupLid: hasGoods && sellsCupLids(lanes),
    price: hasPrice,
    prices: hasPrice && !isBatch,
    coldPrice: hasPrice && !isBatch && is(pizzaType, hamburgerType),
    category: hasGoods && !isForCandies(lanes),
    stock: hasStock && !isBatch,
    capacity: hasStock && !isCompartment && !(isBatch && hasFixedStock(lanes)),
    threshold: hasStock && !isCompartment && !isBatch,
    volume: isVolumeChannel(family, model, number),
    water: isVolumeChannel(family, model, number) && hasWaterChannel(model).includes(number),
    beans: isBeansChannel(family, model, number),
    fare: is(shareCarType),
    car: is(shareCarType) && !isBatch,
    state: !isLocker && !isBatch && !isUnstockedVirtual(lanes, lane),
    weighing: is(weightType),
  }
  return (Object.keys(shown) as Part[]).filter(part => shown[part])
}

/** Whether the stock and the capacity of the machine's lanes are read-only. */
export const hasFixedStock = ({ family }: EditedLanes): boolean =>
  [pizzaType, hamburgerType, frenchFriesType, frenchFriesSodaWaterType].some(one => one === family)

/** Whether the lane's stock, capacity and threshold are in ml. */
export function isMeasured({ family, model, number }: EditedLanes): boolean {
  const lane = Number(number)
  return (
    (family === iceCreamType && model !== iceCreamIII && lane >= 2 && lane <= 7) ||
    (family === milkTeaType && lane >= 5) ||
    (family === coffeeType && lane >= 6)
  )
}

export function maxCapacity(lanes: EditedLanes): number {
  const { family, numbers, styles } = lanes
  const lane = Number(lanes.number)
  if (family === iceCreamType)
    return lane >= 2 && lane <= 4 ? 1800 : lane >= 5 && lane <= 7 ? 1000 : lane === 8 ? 100 : 1
  if (family === noodleType) return numbers.some(isHotNoodleChannel) ? 1 : 10
  if (family === weightType) return 20000
  if (family === pizzaType) return 1
  if (family === frenchFriesType || family === frenchFriesSodaWaterType) return sauceCapacity(lanes) ?? 1
  return styles.includes(2) ? 1 : 99999
}
