import { typedNumber } from '@/domain/numbers'
import type { TextKey } from '@/language'

/** The prices of a goods as their fields show them; empty: not set. One of 0 counts as none. */
export interface Prices {
  cost: string
  retail: string
  discount: string
  member: string
}

/** To hundredths, from the value as a binary number holds it. */
const hundredths = (amount: number): string => amount.toFixed(2)

/** What a price becomes when its field is left with this text: nothing typed keeps it, what is no number stays to be seen. */
export function settledPrice(text: string, before: string): string {
  const amount = typedNumber(text)
  return amount === undefined ? text.trim() || before : hundredths(amount)
}

/** The discount price in percent of the retail price. */
export function discountRate({ retail, discount }: Pick<Prices, 'retail' | 'discount'>): string {
  if (!retail) return '100'
  const rate = (Number(discount) / Number(retail)) * 100
  return hundredths(Number.isFinite(rate) ? rate : 0)
}

/** The discount price that a typed rate makes; no rate stands for the whole retail price. */
export function discountAt(rate: string, { retail, discount }: Pick<Prices, 'retail' | 'discount'>): string {
  const percent = rate.trim() ? typedNumber(rate) : 100
  if (percent === undefined || Number.isNaN(Number(retail))) return discount
  return hundredths((Number(retail) * Number(hundredths(percent))) / 100)
}

/** The first fault of the prices: where it is, and the texts that together say it. */
export function priceFault({ cost, retail, discount, member }: Prices) {
  const notNumber = (price: string) => price !== '' && typedNumber(price) === undefined
  const [full, less, least] = [Number(retail), Number(discount), Number(member)]
  const faults: [boolean, keyof Prices, ...TextKey[]][] = [
    [notNumber(cost), 'cost', 'pages.goods.costPrice', 'pages.goods.isNotNumber'],
    [notNumber(retail), 'retail', 'pages.goods.retailPrice', 'pages.goods.isNotNumber'],
    [!retail, 'retail', 'pages.goods.retailPriceTip1'],
    [full < 0.02, 'retail', 'pages.goods.retailPriceTip2'],
    [notNumber(discount), 'discount', 'pages.goods.discountPrice', 'pages.goods.isNotNumber'],
    [less >= full, 'discount', 'pages.goods.discountPriceTip1'],
    [less < 0, 'discount', 'pages.goods.discountPriceTip2'],
    [notNumber(member), 'member', 'pages.goods.membershipPrice', 'pages.goods.isNotNumber'],
    [less !== 0 && least !== 0 && least >= less, 'member', 'pages.goods.membershipPriceTip1'],
    [least !== 0 && least >= full, 'member', 'pages.goods.membershipPriceTip2'],
    [least < 0, 'member', 'pages.goods.membershipPriceTip3'],
  ]
  const found = faults.find(([applies]) => applies)
  if (!found) return undefined
  const [, price, ...texts] = found
  return { price, texts }
}
