import { expect, it } from 'vitest'
import { deepClone } from '@/domain/records'
import { useForm } from '@/shared/page/useForm'
import { fitTogether, setBase, setLevel, setRate, setUseRates } from './amounts'
import type { Drink } from './drink'
import { setDiscountRate, setPrice } from './goods'
import { drinkMerges } from './merges'
import { drinkOf, lanes } from './testDrinks'

/** Merges the changes of two users. The recipe has 9 portions of lane 07, the only lane that can be reduced. */
function changedByTwo(changeMine: (drink: Drink) => void, changeTheirs: (drink: Drink) => void) {
  const base = drinkOf('machine', 'milkTeaI', lanes(5, 7, 13))
  setBase(base, base.recipe.cold_big[0]!, 9) // lane 07: this model's recipes don't list lane 05
  Object.assign(base.goods, { title: 'Tea', price: 9 })
  const form = useForm(base, drinkMerges)
  changeMine(form.values)
  const theirs = deepClone(base)
  changeTheirs(theirs)
  form.take(theirs)
  fitTogether(form.values)
  return form
}
const rowOf = ({ recipe }: Drink, name: string) => recipe.cold_big.find(({ lane }) => lane.name === name)!
const reductionOf = ({ temperature }: Drink) => temperature.levels[0]!.reductions[0]!

it("limits one user's reduction to the amount that the other has set in the recipe", () => {
  const { values } = changedByTwo(
    drink => setBase(drink, rowOf(drink, '07'), 2),
    drink => void (reductionOf(drink).amount = 5),
  )
  expect([rowOf(values, '07').amount, reductionOf(values).amount]).toEqual([2, 2])
})

it("calculates a reduction from one user's rate and the other's level", () => {
  const { values } = changedByTwo(
    drink => setLevel(drink, drink.temperature, drink.temperature.levels[0]!, 4),
    drink => {
      setRate(drink, drink.temperature, 0, 50)
      setUseRates(drink, drink.temperature, true)
    },
  )
  expect(reductionOf(values).amount).toBe(2)
})

it('discards a typed price if a colleague has chosen other goods, but keeps the drink disabled', () => {
  const { values, hasConflict } = changedByTwo(
    drink => Object.assign(drink.goods, { price: '8.00', disabled: true }),
    drink => Object.assign(drink.goods, { title: 'Coffee', price: 12 }),
  )
  expect(values.goods).toMatchObject({ title: 'Coffee', price: 12, disabled: true })
  expect(hasConflict.value).toBe(true)
})

it.each<[string, mine: (goods: Drink['goods']) => void, discount: string]>([
  ["applies a typed discount rate to a colleague's price", goods => setDiscountRate(goods, '50.00'), '10.00'],
  ['keeps a typed discount price', goods => setPrice(goods, 'discount', '4.00'), '4.00'],
  [
    'keeps a discount price that was typed after a rate',
    goods => {
      setDiscountRate(goods, '50.00')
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

it('has no conflict if one user disables the drink, and another chooses other goods for it', () => {
  const { values, hasConflict } = changedByTwo(
    drink => void (drink.goods.disabled = true),
    drink => Object.assign(drink.goods, { title: 'Coffee', price: 12 }),
  )
  expect([values.goods.title, values.goods.disabled, hasConflict.value]).toEqual(['Coffee', true, false])
})

it("takes a colleague's percentage of cold drink if the user has only retyped the old one", () => {
  const base = drinkOf('machine', 'milkTeaI', lanes(5))
  base.sweetness.coldPercent = '50'
  const form = useForm(base, drinkMerges)
  form.values.sweetness.coldPercent = '50.00'
  const theirs = deepClone(base)
  theirs.sweetness.coldPercent = '30'
  form.take(theirs)
  expect(form.values.sweetness.coldPercent).toBe('30')
})
