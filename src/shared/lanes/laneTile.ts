import type { ChannelRecord } from '@/api/lanes'
import type { Amount } from '@/api/records'
import { imgUrl } from '@/deployment'
import { allMachineDev } from '@/deployment/devices'
import { valueOrDash } from '@/domain/valueOrDash'
import { labelled, locale, phrase, t, type TextKey } from '@/language'
import { goodsPrice } from '../currency'
import { getSauceChannel } from './laneRules'

const { iceCreamType, juiceType, milkTeaType, coffeeType, shareCarType, iceCreamIII } = allMachineDev

interface Figure {
  label: string
  value: string | number
}
/** The content of a tile. */
export interface TileContent {
  /** The picture's address, or ''. */
  picture?: string
  /** A text in place of the picture. */
  instead?: string
  title?: string
  /** A label, such as "Sauce". */
  mark?: string
  figures: Figure[]
  /** In red, such as "Sauce 2" on ice-cream machines. */
  warning?: string
  /** At the foot, such as the number and the state of a lane. */
  name?: string
  state?: { text: string; tone?: 'good' | 'bad' }
}

/** Whether a lane is a locker from which customers collect their orders. */
export const isLocker = (lane: ChannelRecord): boolean => Number(lane.channel_self) === 1

const price = (label: TextKey, short: TextKey, amount: Amount): Figure => ({
  label: t(locale.value === 'zh' ? label : short),
  value: goodsPrice(amount),
})
export const salePrices = (retail: Amount, discount: Amount, member: Amount): Figure[] => [
  price('pages.goods.retailPrice', 'pages.goods.retailPriceShort', retail),
  price('pages.goods.discountPrice', 'pages.goods.discountPriceShort', discount),
  price('pages.goods.membershipPrice', 'pages.goods.membershipPriceShort', member),
]
export const priceFigures = (lane: ChannelRecord): Figure[] =>
  salePrices(lane.channel_goods_price, lane.channel_goods_promotion_price, lane.channel_goods_member_price)
export const stockFigure = (lane: ChannelRecord): Figure => ({
  label: phrase('pages.goods.stock', '/', 'pages.goods.capacity'),
  value: `${valueOrDash(lane.channel_stock)}/${valueOrDash(lane.channel_capacity)}`,
})

/** Whether the tile of a lane shows prices. Supplies have none. */
function hasPrices(family: number, model: number, lane: number): boolean {
  if ([milkTeaType, coffeeType, shareCarType].some(one => one === family)) return false
  if (family === juiceType || (family === iceCreamType && model === iceCreamIII)) return lane === 1
  return family !== iceCreamType || lane !== 8
}

function topping(lane: number): string {
  if (lane >= 2 && lane <= 4) return phrase('pages.machine.sauce', lane - 1)
  return lane >= 5 && lane <= 7 ? phrase('pages.machine.accessories', lane - 4) : ''
}

export const laneName = (number: string): string => labelled('own.lane.number', number)

const good = (text: string) => ({ text, tone: 'good' }) as const
const bad = (text: string) => ({ text, tone: 'bad' }) as const

/** The tile of a lane. `stockOnly` hides number, state and capacity. `use` is for a locker: 1 in use, 0 free, undefined unknown. */
export function laneTile(lane: ChannelRecord, { stockOnly = false, use }: { stockOnly?: boolean; use?: number } = {}) {
  const family = Number(lane.channel_device_type)
  const number = Number(lane.new_channel_name)
  const tile: TileContent = { figures: [] }
  if (getSauceChannel(family).includes(number)) tile.mark = t('pages.machine.sauce')
  if (!stockOnly) tile.name = laneName(lane.new_channel_name)

  if (isLocker(lane)) {
    tile.instead = t('pages.machine.takeLattice')
    const free = t('pages.machine.unuse')
    if (!stockOnly) tile.state = use === 1 ? good(t('pages.machine.used')) : use === 0 ? bad(free) : { text: free }
    return tile
  }

  tile.picture = lane.channel_goods_cover && imgUrl + lane.channel_goods_cover
  tile.title = Number(lane.channel_goods_id) ? lane.channel_goods_title : t('pages.market.selectGoods')
  if (!stockOnly) tile.state = Number(lane.channel_state) === 1 ? good(t('common.normal')) : bad(t('common.abnormal'))
  if (!hasPrices(family, Number(lane.channel_device_dev), number)) return tile

  tile.figures = priceFigures(lane)
  if (family === iceCreamType) tile.warning = topping(number)
  else tile.figures.push(stockOnly ? { label: t('pages.goods.stock'), value: lane.channel_stock } : stockFigure(lane))
  return tile
}
