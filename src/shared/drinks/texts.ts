import { asIs, phrase, t } from '@/language'
import { baseOf, canReduce, type Bounds } from './amounts'
import { shownMl } from './doses'
import { coffeeStand, hasGoods, type Drink, type DrinkLane, type Levels } from './drink'
import type { Cup } from './editors'
import type { PriceName } from './goods'

export const laneTitle = ({ name, title }: DrinkLane): string =>
  name === coffeeStand ? t('pages.machine.coffeeStand') : `${name} ${title}`.trim()
export const mlText = (ml: number): string => phrase(asIs(shownMl(ml)), asIs('ml'))

/** A read-only amount with its unit; undefined if the user can change it. */
export const amountText = ({ editor }: Drink, amount: number, { step }: Bounds): string | undefined =>
  editor.context === 'cloud'
    ? t(step < 1 ? 'own.counted.seconds' : 'own.counted.times', [Number(amount.toFixed(2))])
    : undefined

/** Whether the editor shows the reductions of these levels. */
export const showsReductions = (drink: Drink, levels: Levels): boolean =>
  levels.levels.length > 0 &&
  (drink.editor.context === 'cloud'
    ? Boolean(drink.editor.milkTea) && (levels.rates.length > 0 || levels.levels.some(one => one.reductions.length > 0))
    : canReduce(drink))
/** Whether a lane has anything to reduce. In read-only drinks, a lane with goods is enough. */
export const canBeReduced = (drink: Drink, lane: DrinkLane): boolean =>
  hasGoods({ lane }) && (drink.editor.context === 'cloud' || baseOf(drink, lane) > 0)

export const cupName = (cup: Cup): 'pages.machine.smallCup' | 'pages.machine.bigCup' =>
  cup.endsWith('small') ? 'pages.machine.smallCup' : 'pages.machine.bigCup'

/** Adds the cup size to a title. */
export const ofCup = (title: string, cup: Cup): string =>
  t(cup.endsWith('small') ? 'own.drink.ofSmallCup' : 'own.drink.ofBigCup', [title])

/** The prices in display order. `cups`: a retail price for each cup size. */
export const priceRows = (cups = false): { name: PriceName; title: string }[] => [
  { name: 'cost', title: phrase('pages.goods.costPrice') },
  ...(cups
    ? ([
        { name: 'price', title: ofCup(phrase('pages.goods.retailPrice'), 'cold_big') },
        { name: 'smallPrice', title: ofCup(phrase('pages.goods.retailPrice'), 'cold_small') },
      ] as const)
    : [{ name: 'price' as const, title: phrase('pages.goods.retailPrice') }]),
  { name: 'discount', title: phrase('pages.goods.discountPrice') },
  { name: 'member', title: phrase('pages.goods.membershipPrice') },
]
