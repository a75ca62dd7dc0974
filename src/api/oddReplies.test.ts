import { describe, expect, it } from 'vitest'
import {
  aList,
  needed,
  neededNumber,
  neededRows,
  nullable,
  optional,
  optionalRecord,
  optionalRows,
  type Certain,
} from './oddReplies'
import { bare, counted, data, form, judge, list, one, type Reader, rows, texts } from './operation'

interface Place {
  place_id: number | string
  place_title: string
  place_out: string
  people: { mobile: string }[]
  owner?: { name: string }
  count?: number
}
const full = { place_id: '7', place_title: 'Hall', place_out: 'A1', people: [{ mobile: '1' }] }
const fields = ['place_out', { people: aList }] as const satisfies Certain<Place>[]
const answerTo = (data: unknown, reader: Reader<unknown>) =>
  judge({ statusCode: 200, data: { state: 1, data } }, reader)
const read = (data: unknown, reader: Reader<unknown>) => {
  const answer = answerTo(data, reader)
  return answer.ok && answer.value
}

it.each<{ name: string; reader: Reader<unknown>; reply: unknown; gives: unknown }>([
  {
    name: 'names, codes and phone numbers are texts, however deep; ids stay as they came',
    reader: list<Place>(),
    reply: {
      list: [{ ...full, place_id: 7, place_title: 12, people: [{ mobile: 138 }, { mobile: null }, { mobile: true }] }],
    },
    gives: [{ ...full, place_id: 7, place_title: '12', people: [{ mobile: '138' }, { mobile: '' }, { mobile: '' }] }],
  },
  {
    name: 'what is no record is no row, in a list within a record neither',
    reader: list<Place>(),
    reply: { list: [null, 'x', { ...full, people: [null, { mobile: '1' }] }, []] },
    gives: [full],
  },
  {
    name: 'texts and lists that an operation names are there',
    reader: list<Place>(...fields),
    reply: {
      list: [
        { place_title: 'Hall', people: '' },
        { place_title: 'Hall', place_out: 5, people: null },
      ],
    },
    gives: [
      { place_title: 'Hall', place_out: '', people: [] },
      { place_title: 'Hall', place_out: '5', people: [] },
    ],
  },
  {
    name: 'one record',
    reader: one<Place>(...fields),
    reply: { list: { count: 1 } },
    gives: { count: 1, place_out: '', people: [] },
  },
  { name: 'data itself', reader: data<Place>(), reply: full, gives: full },
  {
    name: 'a list in data itself',
    reader: rows<Place>(),
    reply: [null, { place_title: 3 }],
    gives: [{ place_title: '3' }],
  },
  {
    name: 'texts keep their places',
    reader: texts(),
    reply: { list: ['/1.png', null, 3] },
    gives: ['/1.png', '', '3'],
  },
  { name: 'texts may come joined', reader: texts(), reply: { list: '/1.png,,3' }, gives: ['/1.png', '', '3'] },
])('$name', ({ reader, reply, gives }) => expect(read(reply, reader)).toEqual(gives))

describe.each([
  ...[null, '', [], {}].flatMap(none => [none, { list: none }]),
  { count: 0 }, // without a list
  undefined,
])('where a success has nothing in the form of %j', nothing => {
  it.each<[what: string, reader: Reader<unknown>, gives: unknown]>([
    ['there are no rows', list<Place>(), []],
    ['there are no texts', texts(), []],
    ['a form is empty', form<Place>(...fields), { place_out: '', people: [] }],
    ['nothing was sold', counted<Place>(), {}],
  ])('%s', (_, reader, gives) => expect(read(nothing, reader)).toEqual(gives))
  it('a record is gone', () =>
    expect(answerTo(nothing, one<Place>())).toMatchObject({ ok: false, state: 0, isGone: true, msg: '' }))
})

it.each([7, 'none', true, { list: 'none' }, { list: 7 }, { list: { 0: full } }, [full]])('%j is no list', odd =>
  expect(answerTo(odd, list<Place>())).toMatchObject({ ok: false, lost: 'failed' }),
)

const unread = false
it.each<[what: string, certain: Certain<Place>, came: object, gives: object | false]>([
  ['what is needed has to come', { place_id: needed }, { count: 1 }, unread],
  ['what is needed is not empty', { place_id: needed }, { place_id: '' }, unread],
  ['a number may be a text', { count: neededNumber }, { count: '12.5' }, { count: '12.5' }],
  ['a text is no number', { count: neededNumber }, { count: '1,234' }, unread],
  ['a list is no value', { place_id: nullable(0) }, { place_id: [7] }, unread],
  ['what is nullable may be null', { count: nullable(0) }, { count: null }, { count: 0 }],
  ['but has to come', { count: nullable(0) }, { place_id: 7 }, unread],
  ['what is optional may be missing', { place_out: optional('A0') }, { place_id: 7 }, { place_id: 7, place_out: 'A0' }],
  ['what is optional and came stays', { count: optional(0) }, { count: '7' }, { count: '7' }],
  ['an optional record may be an empty list', { owner: optionalRecord }, { owner: [] }, { owner: {} }],
  ['or missing', { owner: optionalRecord }, { place_id: 7 }, { place_id: 7, owner: {} }],
  ['but no text', { owner: optionalRecord }, { owner: 'Ann' }, unread],
  ['optional rows may be missing', { people: optionalRows({}) }, { count: 1 }, { count: 1, people: [] }],
  ['needed rows have to come', { people: neededRows({}) }, { people: null }, unread],
  ['each row has what it needs', { people: optionalRows({ mobile: needed }) }, { people: [{ mobile: 1 }, {}] }, unread],
])('%s', (_, certain, came, gives) => expect(read({ list: came }, one<Place>(certain))).toEqual(gives))

it('a reply without the envelope is put right, too', () => {
  const answer = judge({ statusCode: 200, data: { place_title: null } }, bare<Place>({ people: aList }))
  expect(answer.ok && answer.value).toEqual({ place_title: '', people: [] })
})
