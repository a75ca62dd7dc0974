import { expect, it } from 'vitest'
import type { GoodsRecord } from '@/api/goods'
import { goodsFault, noGoods, sellAs, setPrice, setDiscountRate, type DrinkGoods } from './goods'
import { drinkOf } from './testDrinks'

const goods = (more: Partial<DrinkGoods>): DrinkGoods => ({ ...noGoods(), title: 'Tea', price: '10.00', ...more })

it.each([
  [{ title: '' }, { at: 'title', text: 'pages.goods.goodsTip' }],
  [{ price: '0.00' }, { at: 'price', text: 'pages.goods.retailPriceTip1' }],
  [{ discount: '10.00' }, { at: 'discount', text: 'pages.goods.discountPriceTip1' }],
  [
    { discount: 9.5, member: '9.50' },
    { at: 'member', text: 'pages.goods.membershipPriceTip1' },
  ],
  [
    { discount: '0.00', member: '0.00' },
    { at: 'member', text: 'pages.goods.membershipPriceTip1' },
  ],
  [{ member: 10 }, { at: 'member', text: 'pages.goods.membershipPriceTip2' }],
  [{ discount: '9.50', member: '9.00' }, undefined],
  [{ price: '100.00', member: '20.00' }, undefined],
] as const)('checks title and prices: %j gives the error %j', (more, fault) =>
  expect(goodsFault(goods(more))).toEqual(fault),
)

it.each([
  ['3.50', '3.50'],
  ['0.00', ''],
  ['', ''],
  ['-3.00', ''],
])('stores the typed price "%s" as "%s"', (typed, price) => {
  const one = goods({ discount: 9 })
  setPrice(one, 'discount', typed)
  expect(one.discount).toBe(price)
})

it.each([
  ['80.00', { rate: '80.00', discount: '8.00' }],
  ['0.00', { rate: '0.00', discount: '' }],
  ['100.00', { rate: '0.00', discount: '' }],
  ['-5.00', { rate: '0.00', discount: '' }],
])('sets the discount rate and price when %s percent are typed', (rate, expected) => {
  const one = goods({ discount: 9 })
  setDiscountRate(one, rate)
  expect(one).toMatchObject(expected)
})

const chosen: GoodsRecord = {
  master_id: 3,
  master_title: 'Milk',
  master_cover: '/3.png',
  master_cate: 0,
  goods_cate_name: '-',
  master_cost_price: 2,
  master_price: 10,
  master_promotion_price: 9,
  master_member_price: 8,
  master_discount_rate: 0,
  goods_tax: 6,
}
it.each([
  ['plan', 'milkTeaI', { master_member_price: 0 }, { rate: '90.00', member: '', category: '', smallPrice: 10 }],
  [
    'machine',
    'coffeeV',
    { master_discount_rate: 85, master_cate: 4, goods_cate_name: 'Dairy' },
    { rate: '85.00', tax: 6, category: 'Dairy' },
  ],
  ['machine', 'milkTeaI', {}, { rate: '', tax: 13 }],
  ['plan', 'coffeeI', { master_price: 0, master_promotion_price: 0 }, { rate: '0.00', price: '', discount: '' }],
] as const)('copies title and prices of the chosen goods to a drink of a %s (%s)', (context, model, more, expected) => {
  const drink = drinkOf(context, model, [])
  Object.assign(drink.goods, { disabled: true, tax: 13 })
  sellAs(drink.goods, { ...chosen, ...more }, drink.editor)
  const copied = { id: 3, title: 'Milk', picture: '/3.png', cost: 2, price: 10, discount: 9, member: 8 }
  expect(drink.goods).toMatchObject({ ...copied, disabled: true, ...expected })
})
