import { expect, it } from 'vitest'
import { mlOf, mlOfAll } from '../doses'
import { readCloudMilkTea } from './cloudMilkTea'
import { showsReductions } from '../texts'
import { drinkOf, lanes } from '../testDrinks'

it('shows a milk tea of the platform with its amounts in portions and in ml', () => {
  const drink = drinkOf('cloud', 'milkTeaI', lanes(5, 6, 12))
  const portion = { channel_name: '07', goods_title: 'Milk', size: '12.50', time: '2.5' }
  const level = { size: 20, time: 4, detail: [portion] }
  const levels = { opt: 1, type: 2, use_pre: 1, pre_set: [{ channel_name: '07', goods_title: 'Milk', pre: '30.00' }] }
  readCloudMilkTea(drink, {
    title: 'Tea',
    cover: '/1.png',
    cate_title: '',
    state: 1,
    cost_price: 2,
    price: 10,
    promotion_price: 8,
    member_price: 0,
    info: {
      formula: [
        { ...portion, channel_goods_id: 3 },
        { channel_name: '08', goods_title: '', channel_goods_id: 0, size: 0, time: 0 },
      ],
      add: { ...levels, add_set: 2, add: [{ ...portion, cost_price: 1, price: 2, detail: [] }] },
      temp: { ...levels, temp: [level] },
      sweet: { ...levels, channel_type: '12', temp: [level, level] },
      make: { rock: 1, order: [portion] },
    },
  })
  const { goods, recipe, addOns, temperature, sweetness, making } = drink
  expect(goods).toMatchObject({ title: 'Tea', rate: '80.00', disabled: false })
  expect(recipe.cold_big.map(row => [row.lane.title, row.amount, mlOf(row)])).toEqual([['Milk', 2.5, 12.5], ['', 0, 0]]) // prettier-ignore
  expect(addOns).toMatchObject({
    most: 2,
    levels: [{ amount: 2.5, lane: { name: '07', title: 'Milk', cost: 1, price: 2 } }],
  })
  expect(temperature).toMatchObject({ customerChooses: true, chosen: 2, useRates: true, rates: [{ rate: '30.00' }] })
  expect(temperature.levels[0]!.reductions).toMatchObject([{ lane: { name: '07', title: 'Milk' } }])
  expect([mlOf(temperature.levels[0]!), mlOfAll(temperature.levels[0]!.reductions)]).toEqual([20, 12.5])
  expect(sweetness).toMatchObject({ syrup: '12', levels: [{ amount: 4 }, { amount: 4 }] })
  expect(making).toMatchObject({ shake: true, order: [{ name: '07' }] })
})

it.each([[null], [''], [[]]])('treats parts that are stored as %j as empty, and shows the others', empty => {
  const none = empty as never
  const levels = { opt: 1, type: 2, use_pre: 1, pre_set: none, temp: none }
  const goods = {
    title: 'Tea',
    cover: none,
    cate_title: none,
    state: 1,
    cost_price: 2,
    price: 10,
    promotion_price: 8,
    member_price: 0,
  }
  const drink = drinkOf('cloud', 'milkTeaI', lanes(5, 6, 12))
  readCloudMilkTea(drink, { ...goods, info: none })
  const portion = { channel_name: '13', goods_title: 'Jelly', size: 20, time: 2 }
  readCloudMilkTea(drink, {
    ...goods,
    info: {
      formula: none,
      add: { ...levels, add_set: 2, add: [{ ...portion, cost_price: 1, price: 2, detail: none }] },
      temp: levels,
      sweet: { ...levels, channel_type: '12', temp: [{ size: 20, time: 4, detail: none }] },
      make: { rock: 1, order: none },
    },
  })
  expect(drink).toMatchObject({
    goods: { title: 'Tea', picture: '', category: '' },
    recipe: { cold_big: [] },
    addOns: { most: 2, levels: [{ amount: 2, reductions: [] }], rates: [] },
    temperature: { customerChooses: true, levels: [] },
    sweetness: { syrup: '12', levels: [{ amount: 4, reductions: [] }] },
    making: { shake: true, order: [] },
  })
})

it.each([
  [[{ channel_name: '07', goods_title: 'Milk', size: 12, time: 2 }], true],
  [[], false],
])('shows reductions if a level has any, even if no rates are stored: %j', (detail, shown) => {
  const drink = drinkOf('cloud', 'milkTeaI', [])
  const temp = { opt: 1, type: 0, use_pre: 0, temp: [{ size: 20, time: 4, detail }] }
  const goods = { title: 'Tea', cover: '', cate_title: '', state: 1, cost_price: 0, price: 9, promotion_price: 0, member_price: 0 } // prettier-ignore
  readCloudMilkTea(drink, { ...goods, info: { temp } })
  expect(showsReductions(drink, drink.temperature)).toBe(shown)
})
