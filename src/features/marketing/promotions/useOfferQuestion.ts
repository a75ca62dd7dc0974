import { watch } from 'vue'
import { getMachineGoods } from '@/api/goods'
import { times } from '@/domain/money'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { price } from '@/shared/currency'
import type { useForm } from '@/shared/page/useForm'
import { candyDrinks, idOf, type Offered } from './candyDrinks'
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
  let known = { of: '', prices: [] as number[], isMissing: false }
  watch(subject, async of => {
    const { range, ids, goods } = values.targets
    if (!goods.length || !(isMoneyOff() || isTouched('targets'))) return
    const findIn = (rows: readonly Offered[]) => goods.map(id => rows.find(row => sameId(idOf(row), id)))
    const answer = await getMachineGoods({ machine_id: ids.join(), active_range: range })
    const sold = answer.ok ? answer.value : []
    const candy = candyDrinks({ range, ids })
    if (findIn(sold).includes(undefined)) await candy.load(true)
    const found = findIn([...sold, ...candy.drinks.value])
    const prices = found.flatMap(one => Number(one?.goods_price) || [])
    if (of === subject()) known = { of, prices, isMissing: answer.ok && candy.isWhole() && found.includes(undefined) }
  })
  return () => {
    const { least, value } = values.offer
    if (known.of !== subject() || !(isTouched('targets') || isTouched('offer'))) return undefined
    const tooLow = known.prices.map(one => times(one, Number(least) || 1)).filter(cost => Number(value) > cost)
    if (isMoneyOff() && tooLow.length) return t('own.offer.exceedsPrice', [price(value), price(Math.min(...tooLow))])
    return known.isMissing && isTouched('targets') ? t('own.offer.notSold') : undefined
  }
}
