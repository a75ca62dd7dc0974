import { getMachineGoods } from '@/api/goods'
import { inSameGroup } from '@/api/request'
import { t } from '@/language'
import { price } from '@/shared/currency'
import { candyDrinks, idOf } from './candyDrinks'
import { discounts, thresholds } from './offer'
import type { PromotionForm } from './promotionForm'

/**
 * The question before a save if an offer for everybody takes off more than goods cost or, after a change of `targets`, if some goods
 * aren't sold there. Undefined if that is unknown.
 */
export async function offerQuestion({ offer, targets }: PromotionForm, isMoved: boolean): Promise<string | undefined> {
  const isMoneyOff = offer.threshold === thresholds.none && offer.discount === discounts.moneyOff
  if (!targets.goods.length || !(isMoneyOff || isMoved)) return undefined
  const ask = inSameGroup()
  const goods = await getMachineGoods({ machine_id: targets.ids.join(), active_range: targets.range })
  if (!goods.ok) return undefined
  const candy = candyDrinks(targets)
  const prices = () => {
    const sold = [...goods.value, ...candy.drinks.value]
    const byId = new Map(sold.map(one => [String(idOf(one)), Number(one.goods_price)]))
    return targets.goods.map(id => byId.get(String(id)))
  }
  if (prices().includes(undefined)) await ask(() => candy.load(true))
  const cheapest = Math.min(...prices().filter(Boolean).map(Number))
  if (isMoneyOff && Number(offer.value) > cheapest)
    return t('own.offer.exceedsPrice', [price(offer.value), price(cheapest)])
  return isMoved && candy.isWhole() && prices().includes(undefined) ? t('own.offer.notSold') : undefined
}
