/*
 * Checks that amounts follow the chosen currency, first in the formatting functions and then on
 * the pages that use them. Most tests open the page before they set `currency`, so they also prove
 * that what is on screen changes without being opened again.
 */
import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { timeAgo } from '../../stand-in/clock'
import { anOrder } from '../../stand-in/records/sales'
import { currency, price, typedMoney } from './currency'

it('shows money in the chosen currency or, by default, in that of the language, which may have no sign', async () => {
  await openApp('profile/bank/bank', { language: 'en' })
  // English has no sign to put before a price, so `price` gives the bare number, while
  // `typedMoney` puts the unit after it.
  expect([price(3.5), typedMoney(20)]).toEqual(['3.50', '20 USD'])
  currency.value = { name: '港币', value: 'HK$' }
  expect([price('3.5'), typedMoney(20)]).toEqual(['HK$3.50', 'HK$20'])
})

it.each([
  'managementItem_12/couponAdd/couponAdd',
  'managementItem_12/salesPromotionAdd/salesPromotionAdd',
  'managementItem_12/payGift/payGiftDetail',
] as const)('shows the chosen currency in the editor %s', async page => {
  const app = await openApp(page, { language: 'en' })
  await app.see('USD')
  currency.value = { name: '欧元', value: '€' }
  await app.miss('USD')
  expect(app.shows('€')).toBe(true)
})

it.each([
  ['pages/index/index', '营业额 €'],
  ['managementItem_1/revenueStatistics/revenueStatistics', '营收 €'],
  ['managementItem_1/goodsStatistics/goodsStatistics', '销售额： €'],
  ['managementItem_14/messageReminder/messageReminder', '营收 €'],
] as const)('shows sales in the chosen currency on %s', async (page, says) => {
  const app = await openApp(page, { orders: [anOrder({ machine_id: 43, time: timeAgo(0) })] })
  // Without this check, a label that had the sign from the start would pass too.
  expect(app.shows(says)).toBe(false)
  currency.value = { name: '欧元', value: '€' }
  await app.see(says)
})

it('focuses the field of an amount when its currency sign is tapped', async () => {
  const app = await openApp('managementItem_12/couponAdd/couponAdd')
  currency.value = { name: '欧元', value: '€' }
  await app.tap('€')
  // The field is recognised by its decimal keyboard.
  expect(document.activeElement).toHaveProperty('inputMode', 'decimal')
})
