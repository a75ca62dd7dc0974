import { watch } from 'vue'
import { getMachineGoods } from '@/api/goods'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { price } from '@/shared/currency'
import type { useForm } from '@/shared/page/useForm'
import { candyDrinks, idOf } from './candyDrinks'
import { discounts, thresholds } from './offer'
import type { PromotionForm } from './promotionForm'

/**
 * The question before a save if the discount exceeds a price, or if the new machines don't sell all goods. Asks only if sure. The
 * prices load while the user edits, so no save waits for them.
 */
export function useOfferQuestion({ values, isTouched }: ReturnType<typeof useForm<PromotionForm>>) {
  const isMoneyOff = () => values.offer.discount === discounts.moneyOff && values.offer.threshold !== thresholds.money
  /** What the prices are loaded for. */
  const subject = () => JSON.stringify([isMoneyOff(), values.targets])
  let known = { of: '', cheapest: Infinity, isMissing: false }
  watch(subject, async of => {
    const { range, ids, goods } = values.targets
    if (!goods.length || !(isMoneyOff() || isTouched('targets'))) return
    const sold = await getMachineGoods({ machine_id: ids.join(), active_range: range })
    const candy = candyDrinks({ range, ids })
    const all = () => [...(sold.ok ? sold.value : []), ...candy.drinks.value]
    const found = () => goods.map(id => all().find(one => sameId(idOf(one), id)))
    if (found().includes(undefined)) await candy.load(true)
    const cheapest = Math.min(...found().map(one => Number(one?.goods_price) || Infinity))
    known = { of, cheapest, isMissing: sold.ok && candy.isWhole() && found().includes(undefined) }
  })
  return () => {
    const { least, value } = values.offer
    if (known.of !== subject() || !(isTouched('targets') || isTouched('offer'))) return undefined
    if (isMoneyOff() && Number(value) > known.cheapest * (Number(least) || 1))
      return t('own.offer.exceedsPrice', [price(value), price(known.cheapest)])
    return known.isMissing && isTouched('targets') ? t('own.offer.notSold') : undefined
  }
}
