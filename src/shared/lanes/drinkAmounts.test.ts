import { describe, expect, it } from 'vitest'
import { allMachineDev } from '@/deployment/devices'
import { readAmount, reducedAmount } from './drinkAmounts'

const { milkTeaI, coffeeII, coffeeVI } = allMachineDev

describe('the portions of a stored amount', () => {
  it.each([
    ['ml', milkTeaI, '05', 19.8, 10, { num: 1.9 }],
    ['ml that were rounded when stored', milkTeaI, '05', '5.66', '3.33', { num: 1.7 }],
    ['ml if the size of a portion is unknown', milkTeaI, '05', 19.8, 0, { num: 0 }],
    ['a lane that gives only whole portions', milkTeaI, '12', '2.7', 10, { num: 2 }],
    ['an empty text', milkTeaI, '12', '', 10, { num: 0 }],
    ['whole portions on a coffee machine that stores other lanes in ml', coffeeII, '16', 3, 10, { num: 3 }],
    ['portions in tenths', coffeeVI, '05', '2.5', 10, { num: '2.5' }],
    ['portions with water', coffeeVI, '08', '3,2', 10, { num: '3', num1: '2' }],
    ['portions without their water', coffeeVI, '08', 3, 10, { num: '3', num1: 0 }],
  ])('are read from %s', (_, model, channel_name, time, volume, portions) =>
    expect(readAmount(model, { channel_name, time }, volume)).toEqual(portions),
  )
})

describe('how much less a lane gives for an add-on', () => {
  const usual = { added: 20, rate: '50.00', volume: 10, base: '9.0', whole: false }
  it.each([
    ['is a percentage of the added ml', {}, 1],
    ['is rounded up to tenths', { added: 20.1 }, 1.1],
    ['keeps an exact tenth', { added: 0.7, rate: 100, volume: 1.75 }, 0.4],
    ['is rounded up to whole portions', { added: 20.1, whole: true }, 2],
    ['never exceeds the 9 portions in the recipe', { added: 200 }, 9],
    ['is 0 if the size of a portion is unknown', { volume: 0 }, 0],
  ])('%s', (_, more, portions) => expect(reducedAmount({ ...usual, ...more })).toBe(portions))
})
