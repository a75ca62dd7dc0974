import { getMachineGoods } from '@/api/goods'
import { inSameGroup } from '@/api/request'
import { t } from '@/language'
import { price } from '@/shared/currency'
import type { useForm } from '@/shared/page/useForm'
import { candyDrinks, idOf } from './candyDrinks'
import { discounts, thresholds } from './offer'
import type { PromotionForm } from './promotionForm'

/** The question before a save if the discount exceeds a price, or if the new machines don't sell all goods. Asks only if sure. */
export async function offerQuestion(form: ReturnType<typeof useForm<PromotionForm>>): Promise<string | undefined> {
  const { offer, targets } = form.values
  const isMoved = form.isTouched('targets')
  const isMoneyOff = offer.threshold === thresholds.none && offer.discount === discounts.moneyOff
  if (!targets.goods.length || !(isMoved || (isMoneyOff && form.isTouched('offer')))) return undefined
  const ask = inSameGroup()
  const goods = await getMachineGoods({ machine_id: targets.ids.join(), active_range: targets.range })
  const candy = candyDrinks(targets)
  const prices = () => {
    const sold = [...(goods.ok ? goods.value : []), ...candy.drinks.value]
    const byId = new Map(sold.map(one => [String(idOf(one)), Number(one.goods_price)]))
    return targets.goods.map(id => byId.get(String(id)))
  }
  if (prices().includes(undefined)) await ask(() => candy.load(true))
  const cheapest = Math.min(...prices().filter(Boolean).map(Number))
  if (isMoneyOff && Number(offer.value) > cheapest)
    return t('own.offer.exceedsPrice', [price(offer.value), price(cheapest)])
  return isMoved && goods.ok && candy.isWhole() && prices().includes(undefined) ? t('own.offer.notSold') : undefined
}
