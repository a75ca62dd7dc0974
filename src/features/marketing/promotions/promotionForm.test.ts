/*
 * Checks the rules of the promotion form without opening a page. Most tests start from `sound`, a
 * form without errors, and replace one field, so a reported error comes from that field. The last
 * two tables cover how participation is stored, and which user changes count as changes when the
 * stored record is taken again.
 */
import { describe, expect, it } from 'vitest'
import { useForm } from '@/shared/page/useForm'
import { discounts, thresholds, type Discount, type Threshold } from './offer'
import { ranges } from '../ranges'
import { blankPromotion, promotionFaults, promotionMerges, storedPromotion, type PromotionForm } from './promotionForm'

const { pieces, money } = thresholds
const { rate, moneyOff } = discounts
/**
 * Returns a partial form to spread over another one. The default value, 5, is a valid rate in
 * tenths and in percent, so tests of the threshold report nothing about the discount.
 */
const offer = (threshold: Threshold, least: string, discount: Discount = rate, value = '5') => ({
  offer: { threshold, least, discount, value },
})
/**
 * The count is a text, as typed, so an empty field can be told from 0.
 */
const joining = (count: string) => ({ joining: { isLimited: true, times: { isCounted: true, count, isDaily: true } } })

const sound: PromotionForm = {
  ...blankPromotion(),
  name: 'Summer',
  ...offer(thresholds.none, ''),
  targets: { range: ranges.machines, ids: [1], goods: [2] },
}
/**
 * Faults that don't apply are falsy entries in the list, and `flatMap` drops them. Priority 3 is
 * taken by default, while `sound` has 1.
 */
const faultsOf = (form: Partial<PromotionForm>, { inTenths = true, taken = [3] } = {}) =>
  promotionFaults({ ...sound, ...form }, { taken, inTenths }).flatMap(fault => (fault ? fault.text : []))

describe('the errors of a promotion', () => {
  // The comparison covers the complete list, so a case also fails if its form reports a second
  // error. An empty minimum, for example, must not be reported as negative too, although
  // `Number('')` is 0.
  it.each<[string, Partial<PromotionForm>, string | undefined]>([
    ['none if it is complete', {}, undefined],
    ['no name', { name: '' }, 'activityNameTip'],
    ['no minimum number of pieces', offer(pieces, ''), 'activityThresholdTip'],
    ['a negative minimum', offer(money, '-1'), 'activityThresholdTip1'],
    ['none for a minimum of 0', offer(money, '0'), undefined],
    ['no discount', offer(money, '10', rate, ''), 'discountTip'],
    ['none if the discount equals the minimum order', offer(money, '10', moneyOff, '10'), undefined],
    ['more off than the minimum order', offer(money, '10', moneyOff, '10.01'), 'discountTip2'],
    ['none for more money off than pieces', offer(pieces, '2', moneyOff, '5'), undefined],
    ['a negative discount', offer(money, '10', moneyOff, '-2'), 'discountTip1'],
    ['no number of times', joining(''), 'joinCountTip'],
    ['a limit of 0 times', joining('0'), 'joinCountTip'],
    ['a taken priority', { priority: 3 }, 'sequenceTip'],
    ['no machine', { targets: { range: ranges.machines, ids: [], goods: [2] } }, 'selectMachineTip'],
    ['no goods', { targets: { range: ranges.machines, ids: [1], goods: [] } }, 'goodsTip'],
  ])('%s', (_, form, tip) => expect(faultsOf(form).map(text => text.split('.').at(-1))).toEqual(tip ? [tip] : []))

  it('are in the order of the page', () => {
    // Breaks as many rules as possible at once. No discount error is expected, because `offer`
    // fills in the value 5.
    const empty = { ...blankPromotion(), ...offer(money, ''), ...joining('') }
    const schedule = { ...empty.schedule, weekdays: [] }
    expect(faultsOf({ ...empty, schedule, priority: 3 })).toEqual([
      'pages.market.activityNameTip',
      'pages.market.activityThresholdTip',
      'pages.market.joinCountTip',
      'pages.market.dateTimeTip',
      'pages.market.sequenceTip',
      'pages.machine.selectMachineTip',
      'pages.goods.goodsTip',
    ])
  })

  // The stored value is in tenths left to pay, but the error follows the number on the page. In
  // percent the bounds swap: a stored 10.5 is too high in tenths, yet reads as -5 % off and is
  // reported as negative.
  it.each([
    ['0', true, undefined],
    ['10', true, undefined],
    ['10.5', true, 'pages.market.discountTip3'],
    ['-0.1', true, 'pages.market.discountTip1'],
    ['0', false, undefined],
    ['-0.1', false, 'pages.market.discountTip3'], // 101 % off
    ['10.5', false, 'pages.market.discountTip1'], // -5 % off
  ])('depend on how the rate is shown: %s tenths left to pay, shown in tenths: %s', (value, inTenths, fault) =>
    expect(faultsOf({ offer: { ...sound.offer, value } }, { inTenths })[0]).toBe(fault),
  )
})

// `sent` holds `active_style`, `active_limit` and `active_day`. The form holds a count of 3 and
// `isDaily` in every case, so the zeros show that a limit not in force isn't sent.
it.each([
  ['unlimited', false, true, [1, 0, 0]],
  ['set to limited, but without a limit on the number of times', true, false, [2, 0, 0]],
  ['limited per day', true, true, [2, 3, 1]],
])('stores participation that is %s', (_, isLimited, isCounted, sent) => {
  const { active_style, active_limit, active_day } = storedPromotion({
    ...sound,
    joining: { isLimited, times: { isCounted, count: '3', isDaily: true } },
  })
  expect([active_style, active_limit, active_day]).toEqual(sent)
})

// In each pair, `known` and `mine` come close to the same effect but look different on the page.
// If `promotionMerges` treated them as equal, the reload could replace what the user sees.
it.each<[string, known: Partial<PromotionForm>, mine: Partial<PromotionForm>]>([
  [
    'participation set to limited, but without a limit on the number of times',
    {},
    { joining: { isLimited: true, times: { isCounted: false, count: '', isDaily: false } } },
  ],
  ['a minimum of 0 where none was stored', offer(money, ''), offer(money, '0.00')],
  ['an emptied discount', offer(money, '5', moneyOff, '0'), offer(money, '5', moneyOff, '')],
])("keeps the user's change after a reload: %s", (_, stored, mine) => {
  const known = { ...sound, ...stored }
  const form = useForm(known, promotionMerges)
  Object.assign(form.values, mine)
  // Takes the same record again, as if nobody else had changed it. Whatever differs from it now is
  // the user's own change.
  form.take(known)
  expect(form.values).toMatchObject(mine)
})
