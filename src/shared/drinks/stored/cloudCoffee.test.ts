import { expect, it } from 'vitest'
import type { CoffeeDrinkSettings } from '@/api/recipes'
import { sweetnessBounds } from '../amounts'
import { mlOf, mlOfRecipe } from '../doses'
import { drinkOf, lanes } from '../testDrinks'
import { readCloudCoffee } from './cloudCoffee'

const goods = {
  title: 'Latte',
  cover: '/1.png',
  cate_title: '',
  state: 1,
  cost_price: 2,
  price: 10,
  promotion_price: 8,
  member_price: 0,
}
const step = (channel_name: string, goods_title: string) => ({ channel_name, goods_title })

it("shows a coffee of a platform's plan as the reply describes it, even if the plan no longer has its lanes", () => {
  const drink = drinkOf('cloud', 'coffeeVII', lanes(7, 10, 12, 13))
  const settings: CoffeeDrinkSettings = {
    ...goods,
    cold_big: [
      { ...step('13', 'Cocoa'), time: 4, size: 92 },
      { ...step('12', 'Milk'), time: 2, size: 0 },
      { ...step('15', 'Oats'), time: 3 }, // the plan no longer has the lanes 15 and 16
    ],
    cold_big_water: [{ channel_name: '13', time: 2, size: 30 }],
    cold_small_foam: [{ channel_name: '16', p10: 20, p11: 70, p12: 40 }],
    cold_small: [{ ...step('16', 'Milk'), time: 2 }],
    temp_big: [
      { type: 4, time: 3, size: 31 },
      { type: 0, time: 2, size: 19 },
    ],
    temp_small: [{ type: 4, time: 1, size: 11 }],
    sweet_big: [{ type: 1, time: 5, size: 25 }],
    sweet_small: [{ type: 1, time: 4, size: 20 }],
    make: [step('13', 'Cocoa'), step('07', 'Ice')],
  }
  readCloudCoffee(drink, settings)
  const { recipe, temperature, sweetness, making } = drink
  expect(recipe.cold_big.map(row => [row.lane.title, row.amount, mlOf(row), row.foam])).toEqual([
    ['Cocoa', 4, 92, undefined],
    ['Milk', 2, 0, undefined],
    ['Oats', 3, 0, undefined],
  ])
  expect(mlOfRecipe(recipe.cold_big)).toBe(122)
  expect(recipe.cold_small[0]).toMatchObject({ foam: { bubbleRate: 20, motorRate: 70, hotTemperature: 40 } })
  expect([recipe.hot_big, making.order.map(({ title }) => title)]).toEqual([[], ['Cocoa', 'Ice']])
  expect(temperature.levels.map(level => [level.amount, mlOf(level), level.smallMl])).toEqual([
    [2, 19, undefined],
    [0, 0, undefined],
    [0, 0, undefined],
    [0, 0, undefined],
    [3, 31, 11],
  ])
  expect(sweetness.levels[1]).toMatchObject({ amount: 5, ml: 25, small: 4, smallMl: 20 })
})

it('doses in tenths of a portion or in whole portions, depending on the lane', () => {
  const drink = drinkOf('cloud', 'coffeeI', lanes(10, 14, 18))
  readCloudCoffee(drink, {
    ...goods,
    cold_big: [
      { ...step('10', 'Syrup'), time: '12.50', size: 12.5 }, // stored in ml: 2.5 portions of 5 ml
      { ...step('18', 'Beans'), time: '2.0', size: 20 },
    ],
    sweet_opt: { opt: 1, type: 0, channel_type: '14' },
  })
  expect(drink.recipe.cold_big.map(({ amount }) => amount)).toEqual([2.5, 2])
  const units = (['14', '18'] as const).map(syrup => {
    drink.sweetness.syrup = syrup
    return sweetnessBounds(drink).step
  })
  expect(units).toEqual([0.1, 1])
})
