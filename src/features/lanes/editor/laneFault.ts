import { allMachineDev } from '@/deployment/devices'
import type { TextKey } from '@/language'
import type { EditedLanes } from './editedLanes'
import { isSet, type LaneGoods } from './goodsOfLane'
import { sauceCapacity, type IsTouched, type LaneForm } from './laneForm'
import { partsOf, type Part } from './laneParts'

const { milkTeaType, coffeeType, weightType, shareCarType, cottonCandyType } = allMachineDev

/** The field at which each error shows. */
const fields: Partial<Record<TextKey, keyof LaneForm | keyof LaneGoods>> = {
  'pages.goods.carIDTip': 'carId',
  'pages.goods.remoteControlIDTip': 'boardId',
  'pages.goods.retailPriceTip1': 'price',
  'pages.goods.retailPriceTip2': 'price',
  'pages.goods.discountPriceTip1': 'discountPrice',
  'pages.goods.discountPriceTip2': 'discountPrice',
  'pages.goods.membershipPriceTip1': 'memberPrice',
  'pages.goods.membershipPriceTip2': 'memberPrice',
  'pages.goods.weightTip': 'weighing',
  'pages.goods.stockLessThanCapacity': 'stock',
}
export const fieldOf = (fault: TextKey): string | undefined => fields[fault]

/** The first error that prevents saving. Hidden fields aren't checked, since the user couldn't fix them. */
export function faultOf(lanes: EditedLanes, form: LaneForm, isTouched: IsTouched): TextKey | undefined {
  const parts = partsOf(lanes, form)
  return (
    goodsFault(lanes, form, parts) ??
    weightFault(lanes, form, isTouched) ??
    (parts.includes('stock') || parts.includes('capacity') ? stockFault(lanes, form, isTouched) : undefined)
  )
}

function goodsFault(lanes: EditedLanes, form: LaneForm, parts: readonly Part[]): TextKey | undefined {
  const { family, isBatch } = lanes
  if (!form.goods.name && parts.includes('pick')) return 'pages.goods.goodsTip'
  if (family === shareCarType) return carFault(lanes, form)
  if ([milkTeaType, coffeeType, cottonCandyType].some(one => one === family)) return undefined
  return !isBatch && sauceCapacity(lanes) ? undefined : priceFault(form.goods, parts)
}

function carFault({ isBatch }: EditedLanes, form: LaneForm): TextKey | undefined {
  const fare = [form.firstMinutes, form.firstPrice, form.laterPrice, form.highestFare]
  if (!fare.every(Number)) return 'pages.goods.unsetBillRule'
  if (isBatch) return undefined
  if (!form.carId) return 'pages.goods.carIDTip'
  return form.boardId ? undefined : 'pages.goods.remoteControlIDTip'
}

function priceFault(goods: LaneGoods, parts: readonly Part[]): TextKey | undefined {
  if (!parts.includes('price')) return undefined
  const [price, discount, member] = [Number(goods.price), Number(goods.discountPrice), Number(goods.memberPrice)]
  if (!price) return 'pages.goods.retailPriceTip1'
  if (price < 0.02) return 'pages.goods.retailPriceTip2'
  if (!parts.includes('prices')) return undefined
  if (isSet(goods.discountPrice)) {
    if (discount >= price) return 'pages.goods.discountPriceTip1'
    if (discount <= 0) return 'pages.goods.discountPriceTip2'
  }
  if (!isSet(goods.memberPrice)) return undefined
  if (discount && member && member >= discount) return 'pages.goods.membershipPriceTip1'
  return member >= price ? 'pages.goods.membershipPriceTip2' : undefined
}

const weightFault = (
  { family }: EditedLanes,
  { weighing: { byPiece, pieceWeight } }: LaneForm,
  isTouched: IsTouched,
) =>
  family === weightType && byPiece && !parseInt(pieceWeight) && isTouched('weighing')
    ? 'pages.goods.weightTip'
    : undefined

/** A stock above the capacity is accepted only if the save changes neither. */
function stockFault({ isBatch }: EditedLanes, form: LaneForm, isTouched: IsTouched): TextKey | undefined {
  const changes = isBatch ? form.setsCapacity : isTouched('stock') || isTouched('capacity')
  return changes && form.stock > form.capacity ? 'pages.goods.stockLessThanCapacity' : undefined
}
