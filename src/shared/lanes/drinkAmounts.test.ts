import { describe, expect, it } from 'vitest'
import { allMachineDev } from '@/deployment/devices'
import { readAmount, reducedAmount } from './drinkAmounts'

const { milkTeaI, coffeeII, coffeeVI } = allMachineDev

describe('the portions of a stored amount', () => {
  it.each([
    ['a volume', milkTeaI, '05', 19.8, 10, { num: 1.9 }],
    ['a volume that was rounded when stored', milkTeaI, '05', '5.66', '3.33', { num: 1.7 }],
    ['a volume without a portion size', milkTeaI, '05', 19.8, 0, { num: 0 }],
    ['a count', milkTeaI, '12', '2.7', 10, { num: 2 }],
    ['an empty text', milkTeaI, '12', '', 10, { num: 0 }],
    ['a count on a coffee machine that stores volumes', coffeeII, '16', 3, 10, { num: 3 }],
    ['portions', coffeeVI, '05', '2.5', 10, { num: '2.5' }],
    ['portions with water', coffeeVI, '08', '3,2', 10, { num: '3', num1: '2' }],
    ['portions without their water', coffeeVI, '08', 3, 10, { num: '3', num1: 0 }],
  ])('are read from %s', (_, model, channel_name, time, volume, portions) =>
    expect(readAmount(model, { channel_name, time }, volume)).toEqual(portions),
  )
})

describe('the reduction of a lane', () => {
  const usual = { added: 20, rate: '50.00', volume: 10, base: '9.0', whole: false }
  it.each([
    ['is a share of what is added', {}, 1],
    ['is rounded up to tenths', { added: 20.1 }, 1.1],
    ['keeps an exact tenth', { added: 0.7, rate: 100, volume: 1.75 }, 0.4],
    ['is rounded up to whole portions', { added: 20.1, whole: true }, 2],
    ['never exceeds the recipe: 9 is less than 10', { added: 200 }, 9],
    ['is 0 without a portion size', { volume: 0 }, 0],
  ])('%s', (_, more, portions) => expect(reducedAmount({ ...usual, ...more })).toBe(portions))
})
