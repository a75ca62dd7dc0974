import { expect, it } from 'vitest'
import { deepClone } from '@/domain/records'
import { useForm } from '@/shared/page/useForm'
import { fitTogether, setBase, setLevel, setRate, setUseRates } from './amounts'
import type { Drink } from './drink'
import { discountBy, setPrice } from './goods'
import { drinkMerges } from './merges'
import { drinkOf, lanes } from './testDrinks'

/** Merges the changes of two people to a milk tea with one reducible lane. */
function changedByTwo(mine: (drink: Drink) => void, other: (drink: Drink) => void) {
  const known = drinkOf('machine', 'milkTeaI', lanes(5, 7, 13))
  setBase(known, known.recipe.cold_big[0]!, 9)
  Object.assign(known.goods, { title: 'Tea', price: 9 })
  const form = useForm(known, drinkMerges)
  mine(form.values)
  const came = deepClone(known)
  other(came)
  form.take(came)
  fitTogether(form.values)
  return form
}
const rowOf = ({ recipe }: Drink, name: string) => recipe.cold_big.find(({ lane }) => lane.name === name)!
const reductionOf = ({ temperature }: Drink) => temperature.levels[0]!.reductions[0]!

it('keeps a reduction within the recipe if two users have set them', () => {
  const { values } = changedByTwo(
    drink => setBase(drink, rowOf(drink, '07'), 2),
    drink => void (reductionOf(drink).amount = 5),
  )
  expect([rowOf(values, '07').amount, reductionOf(values).amount]).toEqual([2, 2])
})

it('calculates a reduction from the rate of one person and the level of the other', () => {
  const { values } = changedByTwo(
    drink => setLevel(drink, drink.temperature, drink.temperature.levels[0]!, 4),
    drink => {
      setRate(drink, drink.temperature, 0, 50)
      setUseRates(drink, drink.temperature, true)
    },
  )
  expect(reductionOf(values).amount).toBe(2)
})

it('discards a price that was typed for other goods, but keeps the state', () => {
  const { values, hasConflict } = changedByTwo(
    drink => Object.assign(drink.goods, { price: '8.00', disabled: true }),
    drink => Object.assign(drink.goods, { title: 'Coffee', price: 12 }),
  )
  expect(values.goods).toMatchObject({ title: 'Coffee', price: 12, disabled: true })
  expect(hasConflict.value).toBe(true)
})

it.each<[string, mine: (goods: Drink['goods']) => void, discount: string]>([
  ["applies a typed discount rate to a colleague's price", goods => discountBy(goods, '50.00'), '10.00'],
  ['keeps a typed discount price', goods => setPrice(goods, 'discount', '4.00'), '4.00'],
  [
    'keeps a discount price that was typed after a rate',
    goods => {
      discountBy(goods, '50.00')
      setPrice(goods, 'discount', '4.00')
    },
    '4.00',
  ],
])('%s', (_, mine, discount) => {
  const { values } = changedByTwo(
    drink => mine(drink.goods),
    drink => void (drink.goods.price = 20),
  )
  expect(values.goods).toMatchObject({ price: 20, discount })
})

it('has no conflict if the user has changed only the state', () => {
  const { values, hasConflict } = changedByTwo(
    drink => void (drink.goods.disabled = true),
    drink => Object.assign(drink.goods, { title: 'Coffee', price: 12 }),
  )
  expect([values.goods.title, values.goods.disabled, hasConflict.value]).toEqual(['Coffee', true, false])
})

it("takes a colleague's cold percentage if the user has only retyped the old one", () => {
  const known = drinkOf('machine', 'milkTeaI', lanes(5))
  known.sweetness.coldPercent = '50'
  const form = useForm(known, drinkMerges)
  form.values.sweetness.coldPercent = '50.00'
  const came = deepClone(known)
  came.sweetness.coldPercent = '30'
  form.take(came)
  expect(form.values.sweetness.coldPercent).toBe('30')
})
