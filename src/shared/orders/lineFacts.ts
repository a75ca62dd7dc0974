import type { OrderLine } from '@/api/records'
import { machineFamilies } from '@/domain/machineFamilies'
import { money2 } from '@/domain/money'
import { shippedCount } from '@/domain/orders'
import { asIs, phrase, t, type TextKey } from '@/language'
import { sweetnessNames, temperatureNames } from '../drinkLevels'
import { facts } from '../facts/facts'

const { milkTeaType, coffeeType, weightType } = machineFamilies

const isChosen = (position: unknown) => position !== null && position !== '' && Number(position) >= 0
const level = (names: readonly TextKey[], position: unknown) => {
  const name = names[Number(position)]
  return name && t(name)
}

/** "Dispensed 1 of 3". */
export const shippedOf = (shipped: number, ordered: unknown): string =>
  t('own.shipped.all', { shipped, ordered: Number(ordered) || 0 })

export const priceFacts = (
  {
    goods_title,
    cost_price,
    goods_price,
    promo_price,
    member_price,
  }: Pick<OrderLine, 'goods_title' | 'cost_price' | 'goods_price' | 'promo_price' | 'member_price'>,
  write: (amount: unknown) => string = money2,
) =>
  facts(
    ['pages.goods.goodsName', goods_title],
    ['pages.goods.costPrice', write(cost_price)],
    ['pages.goods.retailPrice', write(goods_price)],
    ['pages.goods.discountPrice', write(promo_price)],
    ['pages.goods.membershipPrice', write(member_price)],
  )

/** The facts of an order line. `promotion`: the promotion's type; 3 adds free pieces. */
export function lineFacts(line: OrderLine, family: number, promotion: number) {
  const isWeighed = family === weightType
  const isDrink = family === milkTeaType || family === coffeeType
  const each = (amount: unknown) => money2(amount) + (isWeighed ? '/500g' : '')
  const ordered = line.detail_goods_num || 0
  const amount = isWeighed ? `${ordered} g` : ordered
  const gifts = promotion === 3 ? Number(line.active_num) || 0 : 0
  const additives = family === milkTeaType ? (line.add ?? []) : []
  const more = facts(
    ['pages.market.goodsNum', gifts ? t('own.shipped.withGifts', [amount, gifts]) : amount],
    ['pages.market.goodsChannel', line.detail_name_new || line.detail_name],
    additives.length > 0 && [
      'pages.machine.addMaterial',
      phrase(
        ...additives.flatMap(({ goods_title, goods_price }, at) => [
          ...(at ? (['，'] as const) : []),
          ...([asIs(goods_title), '(', 'pages.goods.unitPrice', '：', asIs(money2(goods_price)), ')'] as const),
        ]),
      ),
    ],
    isDrink && isChosen(line.detail_temp) && ['pages.machine.temperature', level(temperatureNames, line.detail_temp)],
    isDrink && isChosen(line.detail_sweet) && ['pages.machine.sweetness', level(sweetnessNames, line.detail_sweet)],
    ['pages.market.shipmentStatus', shippedOf(shippedCount(family, line), ordered)],
  )
  return [...priceFacts(line, each), ...more]
}
