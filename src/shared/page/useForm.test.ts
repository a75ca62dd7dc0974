import { describe, expect, it } from 'vitest'
import type { Amount } from '@/api/records'
import { byAmount, byIds, byKind, byMeaning, byPlace, byRows, inParts, type Merge } from './merges'
import { useForm, type SentOutcome } from './useForm'

/** The field's value after the user has changed it, and a colleague's change was loaded. */
function merged<Value>(base: Value, mine: Value, theirs: Value, merge?: Merge<Value>): Value {
  const form = useForm<{ field: Value }>({ field: base }, merge && { field: merge })
  form.values.field = mine
  form.take({ field: theirs })
  return form.values.field
}

describe('two people change one record', () => {
  type Ids = readonly (number | string)[]
  it.each<[string, Ids, Ids, Ids, Ids]>([
    ['the user adds one, the colleague removes one', [1, 2], [1, 2, 3], [1], [1, 3]],
    ['each adds a different one', [1], [1, 2], [1, 3], [1, 3, 2]],
    ['both remove the same', [1, 2], [1], [1], [1]],
    ['the colleague changes them, the user only their order and type', [1, 2], ['2', '1'], [2, 3], [2, 3]],
  ])('merges ids: %s', (_, base, mine, theirs, both) => expect(merged<Ids>(base, mine, theirs, byIds)).toEqual(both))

  // Each letter is the id of a row.
  it.each([
    ['both remove one of two equal rows', 'aab', 'ab', 'ab', 'ab'],
    ['each removes a different row', 'aab', 'aa', 'ab', 'a'],
    ['both add the same row', 'a', 'aa', 'aa', 'aa'],
    ['the user adds one, the colleague removes one of two equal rows', 'aab', 'aabb', 'ab', 'abb'],
  ])('merges rows with duplicates: %s', (_, base, mine, theirs, both) => {
    const rows = (ids: string) => [...ids].map(id => ({ id }))
    expect(
      merged<readonly { id: string }[]>(
        rows(base),
        rows(mine),
        rows(theirs),
        byRows(row => row.id),
      ),
    ).toEqual(rows(both))
  })

  it('merges an object if each has changed or added a different property', () => {
    const merge = inParts<{ days: string; times: string[]; mine?: string; theirs?: string }>()
    const base = { days: 'always', times: ['8', '9'] }
    const [mine, theirs] = [
      { days: 'today', mine: 'new' },
      { times: ['7', '9'], theirs: 'newer' },
    ]
    expect(merged(base, { ...base, ...mine }, { ...base, ...theirs }, merge)).toEqual({ ...mine, ...theirs })
  })

  it.each([
    ['the user changes a place, the colleague adds one', ['a', 'b'], ['x', 'b'], ['a', 'b', 'c'], ['x', 'b', 'c']],
    ['the user adds a place, the colleague changes one', ['a', 'b'], ['a', 'b', 'c'], ['a', 'y'], ['a', 'y', 'c']],
  ])('merges places: %s', (_, base, mine, theirs, both) => expect(merged(base, mine, theirs, byPlace())).toEqual(both))

  it.each([
    ['both add a machine', 'these 1', 'these 1 2', 'these 1 3', 'these 1 3 2'],
    ['the user chooses other machines, the colleague adds one', 'these 1', 'not 4', 'these 1 3', 'not 4'],
    ['the user adds a machine, the colleague chooses others', 'these 1', 'these 1 2', 'not 4', 'not 4'],
  ])('merges machines only if both mean the same kind of choice: %s', (_, base, mine, theirs, both) => {
    const merge = byKind<readonly string[]>(([kind]) => kind, byIds)
    expect(merged(base.split(' '), mine.split(' '), theirs.split(' '), merge).join(' ')).toBe(both)
  })

  it("keeps the user's list as a whole by default, if he has changed it", () => {
    expect(merged([1, 2], [2, 1], [1, 2, 3])).toEqual([2, 1])
    expect(merged(['1', '2'], [1, 2] as never, ['3'])).toEqual(['3']) // numbers instead of texts are no change
  })
})

describe('whether a field counts as unchanged', () => {
  it.each<[string, base: Amount, typed: Amount, isUnchanged: boolean, merge?: Merge<Amount>]>([
    ['an amount', 3.5, '3.50', true],
    ['an amount that arrived as a text', '3.5', '3.50', true, byAmount],
    ['no amount', '', 0, false, byAmount],
    ['another amount', 3.5, '3.05', false],
    ['a code with more zeros', '7', '007', false],
    ['a code that arrived as a number', 7, '007', false],
    ['a name', '1', '1.0', false],
  ])('%s, %j -> %j: %s', (_, base, typed, isUnchanged, merge) =>
    // An unchanged field takes a colleague's value.
    expect(merged(base, typed, 'newer', merge) === 'newer').toBe(isUnchanged),
  )

  const merge = byMeaning<{ isOn: boolean; limit: string }>(({ isOn, limit }) => isOn && limit)
  const [off, newer] = [
    { isOn: false, limit: '' },
    { isOn: true, limit: '9' },
  ]
  it('ignores the amount of a limit that is switched off', () => {
    expect(merged(off, { isOn: false, limit: '5' }, newer, merge)).toEqual(newer)
    expect(merged(off, { isOn: true, limit: '' }, newer, merge)).toEqual({ isOn: true, limit: '' }) // switching it on counts
  })
})

// If the user has changed the card, all his fields stay. If only a colleague has, the colleague's replace them. Otherwise the same
// applies to the city and its branch.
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
  ['the branch to that of the card that a colleague took', { branch: 'C' }, { card: '2', branch: 'C' }, '2 C', false],
])('merges grouped fields if the user has changed %s', (_, mine, theirs, result, hasConflict) => {
  const base = { card: '1', city: '', branch: 'A', holder: '' }
  const form = useForm(base, {}, [
    ['card', 'city', 'branch', 'holder'],
    ['city', 'branch'],
  ])
  Object.assign(form.values, mine)
  form.take({ ...base, ...theirs })
  expect(Object.values(form.values).filter(Boolean).join(' ')).toBe(result)
  expect(form.hasConflict.value).toBe(hasConflict)
  form.take({ ...base, ...theirs })
  expect(form.hasConflict.value, 'the user has read about it').toBe(false)
})

it('ignores an edit without effect, such as another order of ids', () => {
  const form = useForm({ machines: [43, 44] as readonly (number | string)[], name: 'Hall' }, { machines: byIds })
  form.values.machines = ['44', '43']
  expect(form.isTouched()).toBe(false)
  form.values.machines = ['44']
  expect([form.isTouched('machines'), form.isTouched('name')]).toEqual([true, false])
})

describe('after a form was sent', () => {
  type Ids = readonly number[]
  const former = { price: '5', ids: [1, 2] as Ids }
  const sent: typeof former = { price: '6', ids: [1, 2, 3] }
  const colleagues: typeof former = { price: '9', ids: [1, 2, 7] }

  it.each<[string, isConfirmed: boolean, edit: Partial<typeof former>, theirs: typeof former, shows: typeof former]>([
    ['changed back, then accepted: keeps the old value', true, { price: '5' }, sent, { price: '5', ids: [1, 2, 3] }],
    ["accepted: takes a colleague's later change", true, {}, colleagues, colleagues],
    ['refused: keeps the change', false, {}, former, sent],
    ["refused: merges the change with a colleague's", false, {}, colleagues, { price: '6', ids: [1, 2, 7, 3] }],
    ["refused, then changed back: takes a colleague's change", false, former, colleagues, colleagues],
    ['accepted without a reply, then changed back: keeps the old value', false, former, sent, former],
  ])('%s', (_, isConfirmed, edit, theirs, shows) => {
    const form = useForm(former, { ids: byIds })
    Object.assign(form.values, sent)
    form.markSent()
    Object.assign(form.values, edit)
    if (isConfirmed) form.confirmSent()
    form.take(theirs)
    form.take(theirs) // as the next save does
    expect({ ...form.values }).toEqual(shows)
  })

  it('keeps what the user has added to a list since', () => {
    const form = useForm({ tags: ['cold'] })
    form.values.tags.push('sweet')
    form.markSent()
    form.values.tags.push('new')
    form.confirmSent()
    form.take({ tags: ['cold', 'sweet'] })
    expect(form.values.tags).toEqual(['cold', 'sweet', 'new'])
  })

  it("doesn't count what is loaded during a save as the user's change", () => {
    const form = useForm({ price: '5', name: 'Hall' })
    form.values.price = '6'
    form.markSent()
    form.take({ price: '5', name: 'Lobby' })
    form.confirmSent()
    form.take({ price: '7', name: 'Station' })
    expect(form.values).toEqual({ price: '7', name: 'Station' })
  })
})

// 'notStored' means that the form has changes that the server lacks, even if they are newer than the save.
describe('after a lost reply the next load tells the outcome', () => {
  const hall = { price: '5', name: 'Hall' }
  it.each<[string, theirs: string, edit: Partial<typeof hall>, SentOutcome, shows: string]>([
    ['stored', '6', {}, 'stored', '6 Lobby'],
    ['not stored', '5', {}, 'notStored', '6 Lobby'],
    ['not stored, and the field was changed back since', '5', { price: '5' }, 'wasLost', '5 Lobby'],
    ['stored, and the field was changed since', '6', { price: '7' }, 'notStored', '7 Lobby'],
    ['stored, and another field was changed since', '6', { name: 'Station' }, 'notStored', '6 Station'],
  ])('in the same form: %s', (_, price, edit, outcome, shows) => {
    const form = useForm(hall)
    form.values.price = '6'
    const change = form.markSent()
    Object.assign(form.values, edit)
    form.take({ name: 'Lobby' })
    expect(form.outcomeOf(change), 'the price has not been loaded').toBeUndefined()
    form.take({ price })
    expect([form.outcomeOf(change), Object.values(form.values).join(' ')]).toEqual([outcome, shows])
  })

  it.each<[string, theirs: Partial<typeof hall>, SentOutcome]>([
    ['stored', { price: '6', name: 'Lobby' }, 'stored'],
    ['not stored', hall, 'wasLost'],
    ['not stored, and a colleague has changed one of the fields', { price: '5', name: 'Station' }, 'wasLost'],
    ['unknown, as a colleague has changed both fields', { price: '7', name: 'Station' }, 'changed'],
    ['unknown, as a colleague has changed one of the fields', { price: '7', name: 'Lobby' }, 'changed'],
  ])('in a form that was opened since: %s', (_, theirs, outcome) => {
    const first = useForm(hall)
    Object.assign(first.values, { price: '6', name: 'Lobby' })
    const change = first.markSent()
    const second = useForm(hall)
    second.take(theirs)
    expect([second.outcomeOf(change), { ...second.values }]).toEqual([outcome, theirs])
  })

  it('is that of the other fields if the server never returns one, such as a confirmation code', () => {
    const form = useForm({ ...hall, code: '' })
    Object.assign(form.values, { price: '6', code: '1234' })
    const change = form.markSent()
    form.take({ price: '6' })
    expect(form.outcomeOf(change)).toBe('stored')
  })

  it('reports a change back to the old price as lost, if the server still has the new one', () => {
    const form = useForm(hall)
    form.values.price = '6'
    form.markSent()
    form.take({ price: '6' })
    form.values.price = '5'
    const change = form.markSent()
    const second = useForm(hall)
    second.take({ price: '6' })
    expect(second.outcomeOf(change)).toBe('wasLost')
  })

  const tea = { id: 1, name: 'Tea', cost: 3 }
  const fog = { id: 2, name: 'Fog', cost: 4 }
  it.each<[string, sent: object, edit: object, theirs: object, SentOutcome]>([
    ['the server stores only some properties', { goods: fog }, {}, { goods: { id: 2, name: 'Fog' } }, 'stored'],
    ['the server trims the text', { name: 'Hall ' }, {}, { name: 'Hall' }, 'stored'],
    [
      'the user has changed a property since',
      { goods: fog },
      { goods: { ...fog, cost: 5 } },
      { goods: fog },
      'notStored',
    ],
    ['a colleague has changed the same goods since', { goods: fog }, {}, { goods: { ...fog, cost: 9 } }, 'notStored'],
    ["only a colleague's change was stored", { goods: fog }, {}, { goods: { ...tea, name: 'Mist' } }, 'notStored'],
  ])('for an object or a text: %s', (_, sent, edit, theirs, outcome) => {
    const form = useForm<{ goods: Partial<typeof tea>; name: string }>({ goods: tea, name: '' })
    Object.assign(form.values, sent)
    const change = form.markSent()
    Object.assign(form.values, edit)
    form.take(theirs)
    expect(form.outcomeOf(change)).toBe(outcome)
  })
})
