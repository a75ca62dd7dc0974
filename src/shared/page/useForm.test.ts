import { describe, expect, it } from 'vitest'
import type { Amount } from '@/api/records'
import { byAmount, byMeaning, byMembers, byRows, inParts, type Merge } from './merges'
import { useForm, type SentOutcome } from './useForm'

/** What the form holds after the user has changed what he knew, and a colleague's change came. */
function merged<Value>(known: Value, mine: Value, came: Value, merge?: Merge<Value>): Value {
  const form = useForm<{ field: Value }>({ field: known }, merge && { field: merge })
  form.values.field = mine
  form.take({ field: came })
  return form.values.field
}

describe('two people change one record', () => {
  type Ids = readonly (number | string)[]
  it.each<[string, Ids, Ids, Ids, Ids]>([
    ['one added, one taken out', [1, 2], [1, 2, 3], [1], [1, 3]],
    ['both added', [1], [1, 2], [1, 3], [1, 3, 2]],
    ['the same taken out', [1, 2], [1], [1], [1]],
    ['only the colleague, while ids came as texts', [1, 2], ['2', '1'], [2, 3], [2, 3]],
  ])('members: %s', (_, known, mine, came, both) => expect(merged<Ids>(known, mine, came, byMembers)).toEqual(both))

  it.each([
    ['each takes out one of two', 'aab', 'ab', 'ab', 'ab'],
    ['each takes out another one', 'aab', 'aa', 'ab', 'a'],
    ['both add the same', 'a', 'aa', 'aa', 'aa'],
    ['one adds, one takes out', 'aab', 'aabb', 'ab', 'abb'],
  ])('rows that are there several times: %s', (_, known, mine, came, both) => {
    const rows = (ids: string) => [...ids].map(id => ({ id }))
    expect(
      merged<readonly { id: string }[]>(
        rows(known),
        rows(mine),
        rows(came),
        byRows(row => row.id),
      ),
    ).toEqual(rows(both))
  })

  it('parts: each changes another one', () => {
    const merge = inParts<{ days: string; times: string[] }>()
    const known = { days: 'always', times: ['8', '9'] }
    expect(merged(known, { ...known, days: 'today' }, { ...known, times: ['7', '9'] }, merge)).toEqual({
      days: 'today',
      times: ['7', '9'],
    })
  })

  it('a field without parts stays as the user left it', () => {
    expect(merged([1, 2], [2, 1], [1, 2, 3])).toEqual([2, 1])
    expect(merged(['1', '2'], [1, 2] as never, ['3'])).toEqual(['3'])
  })
})

describe('typed back, a field gives way to what a colleague has changed', () => {
  it.each<[string, known: Amount, typed: Amount, isBack: boolean, merge?: Merge<Amount>]>([
    ['an amount', 3.5, '3.50', true],
    ['an amount that came as a text', '3.5', '3.50', true, byAmount],
    ['no amount is not 0', '', 0, false, byAmount],
    ['another amount', 3.5, '3.05', false],
    ['a code with more zeros', '7', '007', false],
    ['a code that came as a number', 7, '007', false],
    ['a name', '1', '1.0', false],
  ])('%s', (_, known, typed, isBack, merge) => expect(merged(known, typed, 'newer', merge) === 'newer').toBe(isBack))

  const merge = byMeaning<{ isOn: boolean; limit: string }>(({ isOn, limit }) => isOn && limit)
  const [off, newer] = [
    { isOn: false, limit: '' },
    { isOn: true, limit: '9' },
  ]
  it('a limit that was switched on and off again', () => {
    expect(merged(off, { isOn: false, limit: '5' }, newer, merge)).toEqual(newer)
    expect(merged(off, { isOn: true, limit: '' }, newer, merge)).toEqual({ isOn: true, limit: '' })
  })
})

it.each([
  ['the branch, while a colleague took another card', { branch: 'B' }, { card: '2', branch: 'C' }, '2 C', true],
  ['the branch, while a colleague changed the holder', { branch: 'B' }, { holder: 'Bo' }, '1 B Bo', false],
  ['the card, while a colleague took another one', { card: '3' }, { card: '2', branch: 'C' }, '3 A', false],
  ['the card, while a colleague changed the branch', { card: '3' }, { branch: 'C' }, '3 A', false],
  ['nothing', {}, { card: '2', branch: 'C' }, '2 C', false],
  [
    'the branch, while a colleague took one in another city',
    { branch: 'B' },
    { city: 'Y', branch: 'C' },
    '1 Y C',
    true,
  ],
  ['the city, while a colleague took another branch', { city: 'Z', branch: '' }, { branch: 'C' }, '1 Z', false],
  ['the city, while a colleague took another card', { city: 'Z', branch: 'D' }, { card: '2' }, '2 A', true],
])('of a thing of several fields the user has changed %s', (_, mine, came, stands, hasConflict) => {
  const known = { card: '1', city: '', branch: 'A', holder: '' }
  const form = useForm(known, {}, [
    ['card', 'city', 'branch', 'holder'],
    ['city', 'branch'],
  ])
  Object.assign(form.values, mine)
  form.take({ ...known, ...came })
  expect(Object.values(form.values).filter(Boolean).join(' ')).toBe(stands)
  expect(form.hasConflict.value).toBe(hasConflict)
})

it('only what differs was touched: the same members in another order do not', () => {
  const form = useForm({ machines: [43, 44] as readonly (number | string)[], name: 'Hall' }, { machines: byMembers })
  form.values.machines = ['44', '43']
  expect(form.isTouched()).toBe(false)
  form.values.machines = ['44']
  expect([form.isTouched('machines'), form.isTouched('name')]).toEqual([true, false])
})

describe('what has gone out is what the form knows', () => {
  type Ids = readonly number[]
  const colleague = { price: '9', ids: [1, 2, 7] as Ids }
  /** The user has changed 5 to 6 and added the third, which goes out; then he changes something, and what holds by now comes. */
  function afterSending(isTaken: boolean, change: Partial<typeof colleague>, came: typeof colleague) {
    const form = useForm({ price: '5', ids: [1, 2] as Ids }, { ids: byMembers })
    Object.assign(form.values, { price: '6', ids: [1, 2, 3] })
    form.markSent()
    Object.assign(form.values, change)
    if (isTaken) form.confirmSent()
    form.take(came)
    form.take(came) // a save reads once more
    return { ...form.values }
  }
  const former: typeof colleague = { price: '5', ids: [1, 2] }
  const sent: typeof colleague = { price: '6', ids: [1, 2, 3] }

  it.each<[string, isTaken: boolean, Partial<typeof former>, typeof former, typeof former]>([
    ['the old value is typed again', true, { price: '5' }, sent, { price: '5', ids: [1, 2, 3] }],
    ['nothing more is touched, and a colleague changes it', true, {}, colleague, colleague],
    ['after a refusal the change still stands', false, {}, former, sent],
    ['after a refusal it stands beside that of a colleague', false, {}, colleague, { price: '6', ids: [1, 2, 7, 3] }],
    ['after a refusal the old value is typed again: nothing is changed', false, former, colleague, colleague],
    ['it was taken, but the reply was lost', false, former, sent, former],
  ])('%s', (_, isTaken, change, came, shows) => expect(afterSending(isTaken, change, came)).toEqual(shows))

  it('and no more than that: what came while it was on its way is no change of the user', () => {
    const form = useForm({ price: '5', name: 'Hall' })
    form.values.price = '6'
    form.markSent()
    form.take({ price: '5', name: 'Lobby' })
    form.confirmSent()
    form.take({ price: '7', name: 'Station' })
    expect(form.values).toEqual({ price: '7', name: 'Station' })
  })

  const hall = { price: '5', name: 'Hall' }
  it.each<[string, came: string, since: Partial<typeof hall>, fate: SentOutcome, shows: string]>([
    ['taken', '6', {}, 'stored', '6 Lobby'],
    ['not taken', '5', {}, 'notStored', '6 Lobby'],
    ['not taken, and typed back', '5', { price: '5' }, 'wasLost', '5 Lobby'],
    ['taken, and something else typed since', '6', { price: '7' }, 'notStored', '7 Lobby'],
    ['taken, and another field changed since', '6', { name: 'Station' }, 'notStored', '6 Station'],
  ])('after a lost reply the next reading tells: it was %s', (_, price, since, fate, shows) => {
    const form = useForm(hall)
    form.values.price = '6'
    const former = form.markSent()
    Object.assign(form.values, since)
    form.take({ name: 'Lobby' }) // says nothing of the price
    expect(form.outcomeOf(former)).toBeUndefined()
    form.take({ price })
    expect([form.outcomeOf(former), Object.values(form.values).join(' ')]).toEqual([fate, shows])
  })

  it.each<[string, came: string, SentOutcome]>([
    ['taken', '6', 'stored'],
    ['not taken', '5', 'wasLost'],
  ])('also who has opened the page anew: it was %s', (_, came, fate) => {
    const first = useForm(hall)
    first.values.price = '6'
    const former = first.markSent()
    const second = useForm(hall)
    second.take({ ...hall, price: came })
    expect([second.outcomeOf(former), second.values.price]).toEqual([fate, came])
  })

  const tea = { id: 1, name: 'Tea', cost: 3 }
  const fog = { id: 2, name: 'Fog', cost: 4 }
  it.each<[string, sent: object, since: object, came: object, SentOutcome]>([
    ['the server keeps only some of it', { goods: fog }, {}, { goods: { id: 2, name: 'Fog' } }, 'stored'],
    ['he leaves out blanks around a name', { name: 'Hall ' }, {}, { name: 'Hall' }, 'stored'],
    ['it lacks what was typed since', { goods: fog }, { goods: { ...fog, cost: 5 } }, { goods: fog }, 'notStored'],
    ['a colleague has changed it in part alike', { goods: fog }, {}, { goods: { ...fog, cost: 9 } }, 'notStored'],
    ['only a colleague has changed it', { goods: fog }, {}, { goods: { ...tea, name: 'Mist' } }, 'notStored'],
  ])('also where it is there in part: %s', (_, typed, since, came, fate) => {
    const form = useForm<{ goods: Partial<typeof tea>; name: string }>({ goods: tea, name: '' })
    Object.assign(form.values, typed)
    const former = form.markSent()
    Object.assign(form.values, since)
    form.take(came)
    expect(form.outcomeOf(former)).toBe(fate)
  })
})
