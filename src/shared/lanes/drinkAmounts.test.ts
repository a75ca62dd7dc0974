/*
 * Checks both conversions of drink amounts. Reading turns a stored amount into the portions that
 * editors show; the model and the lane decide whether ml are divided, tenths are cut off or the
 * amount stays as it is. Reducing works out how much less a lane gives for an add-on.
 */
import { describe, expect, it } from 'vitest'
import { allMachineDev } from '@/deployment/devices'
import { readAmount, reducedAmount } from './drinkAmounts'

const { milkTeaI, coffeeII, coffeeVI } = allMachineDev

describe('reading a stored amount as portions', () => {
  // 19.8 ml / 10 is 1.98, cut to 1.9, while 5.66 / 3.33 is 1.6997 and must still give 1.7. Models
  // with `portions` return the stored text itself, hence '2.5' and not 2.5.
  it.each([
    ['divides ml by the size of a portion, and cuts the result to tenths', milkTeaI, '05', 19.8, 10, { num: 1.9 }],
    ['makes up for ml that were rounded down when stored', milkTeaI, '05', '5.66', '3.33', { num: 1.7 }],
    ['returns 0 if the size of a portion is unknown', milkTeaI, '05', 19.8, 0, { num: 0 }],
    ['cuts off tenths for a lane that gives only whole portions', milkTeaI, '12', '2.7', 10, { num: 2 }],
    ['returns 0 for an empty text', milkTeaI, '12', '', 10, { num: 0 }],
    ["doesn't divide an amount that is stored in portions", coffeeII, '16', 3, 10, { num: 3 }],
    ['keeps tenths on a machine that stores all amounts in portions', coffeeVI, '05', '2.5', 10, { num: '2.5' }],
    ['splits off the portions of water after a comma', coffeeVI, '08', '3,2', 10, { num: '3', num1: '2' }],
    ['returns 0 portions of water if none are stored', coffeeVI, '08', 3, 10, { num: '3', num1: 0 }],
  ])('%s', (_, model, channel_name, time, volume, portions) =>
    expect(readAmount(model, { channel_name, time }, volume)).toEqual(portions),
  )
})

describe('how much less a lane gives for an add-on', () => {
  // 20 ml at 50 percent are 10 ml, one portion. Rows override single values: 20.1 ml make 1.005
  // portions, rounded up to 1.1, or to 2 if `whole`.
  const usual = { added: 20, rate: '50.00', volume: 10, base: '9.0', whole: false }
  it.each([
    ['is a percentage of the added ml', {}, 1],
    ['is rounded up to tenths', { added: 20.1 }, 1.1],
    ["isn't rounded up if it is an exact tenth", { added: 0.3, rate: 70, volume: 0.7 }, 0.3],
    ['is rounded up to whole portions', { added: 20.1, whole: true }, 2],
    ['never exceeds the 9 portions in the recipe', { added: 200 }, 9],
    ['is 0 if the size of a portion is unknown', { volume: 0 }, 0],
  ])('%s', (_, more, portions) => expect(reducedAmount({ ...usual, ...more })).toBe(portions))
})
