import type { Prices } from '@/domain/prices'
import type { TextKey } from '@/language'

/** The first error of a goods' prices. A discount or member price of 0 means that there is none. */
export function priceFault({ retail, discount, member }: Prices) {
  const [full, less, least] = [Number(retail), Number(discount), Number(member)]
  const faults: [boolean, keyof Prices, TextKey][] = [
    [!retail, 'retail', 'pages.goods.retailPriceTip1'],
    [full < 0.02, 'retail', 'pages.goods.retailPriceTip2'],
    [less >= full, 'discount', 'pages.goods.discountPriceTip1'],
    [less < 0, 'discount', 'pages.goods.discountPriceTip2'],
    [less !== 0 && least !== 0 && least >= less, 'member', 'pages.goods.membershipPriceTip1'],
    [least !== 0 && least >= full, 'member', 'pages.goods.membershipPriceTip2'],
    [least < 0, 'member', 'pages.goods.membershipPriceTip3'],
  ]
  const found = faults.find(([applies]) => applies)
  return found && { at: found[1], text: found[2] }
}
