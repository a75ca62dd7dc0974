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
  type FieldRules,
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
const fields = ['place_out', { people: aList }] as const satisfies FieldRules<Place>[]
const answerTo = (data: unknown, reader: Reader<unknown>) =>
  judge({ statusCode: 200, data: { state: 1, data } }, reader)
const read = (data: unknown, reader: Reader<unknown>) => {
  const answer = answerTo(data, reader)
  return answer.ok && answer.value
}

it.each<{ name: string; reader: Reader<unknown>; reply: unknown; gives: unknown }>([
  {
    name: 'converts names to texts, but not ids',
    reader: list<Place>(),
    reply: {
      list: [{ ...full, place_id: 7, place_title: 12, people: [{ mobile: 138 }, { mobile: null }, { mobile: true }] }],
    },
    gives: [{ ...full, place_id: 7, place_title: '12', people: [{ mobile: '138' }, { mobile: '' }, { mobile: '' }] }],
  },
  {
    name: "drops rows that aren't records",
    reader: list<Place>(),
    reply: { list: [null, 'x', { ...full, people: [null, { mobile: '1' }] }, []] },
    gives: [full],
  },
  {
    name: 'fills in missing texts and lists',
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
    name: 'reads one record',
    reader: one<Place>(...fields),
    reply: { list: { count: 1 } },
    gives: { count: 1, place_out: '', people: [] },
  },
  { name: 'reads a record in data itself', reader: data<Place>(), reply: full, gives: full },
  {
    name: 'reads a list in data itself',
    reader: rows<Place>(),
    reply: [null, { place_title: 3 }],
    gives: [{ place_title: '3' }],
  },
  {
    name: 'keeps each text at its position',
    reader: texts(),
    reply: { list: ['/1.png', null, 3] },
    gives: ['/1.png', '', '3'],
  },
  {
    name: 'splits texts that are joined by commas',
    reader: texts(),
    reply: { list: '/1.png,,3' },
    gives: ['/1.png', '', '3'],
  },
])('$name', ({ reader, reply, gives }) => expect(read(reply, reader)).toEqual(gives))

describe.each([
  ...[null, '', [], {}].flatMap(none => [none, { list: none }]),
  { count: 0 }, // without a list
  undefined,
])('a success with the data %j', nothing => {
  it.each<[what: string, reader: Reader<unknown>, gives: unknown]>([
    ['means no rows', list<Place>(), []],
    ['means no texts', texts(), []],
    ['means an empty form', form<Place>(...fields), { place_out: '', people: [] }],
    ['means no sales', counted<Place>(), {}],
  ])('%s', (_, reader, gives) => expect(read(nothing, reader)).toEqual(gives))
  it('means that a record is gone', () =>
    expect(answerTo(nothing, one<Place>())).toMatchObject({ ok: false, state: 0, isGone: true, msg: '' }))
})

it.each([7, 'none', true, { list: 'none' }, { list: 7 }, { list: { 0: full } }, [full]])('rejects %j as a list', odd =>
  expect(answerTo(odd, list<Place>())).toMatchObject({ ok: false, lost: 'failed' }),
)

const unread = false
it.each<[what: string, certain: FieldRules<Place>, came: object, gives: object | false]>([
  ['rejects a missing needed value', { place_id: needed }, { count: 1 }, unread],
  ['rejects an empty needed value', { place_id: needed }, { place_id: '' }, unread],
  ['accepts a number that arrives as a text', { count: neededNumber }, { count: '12.5' }, { count: '12.5' }],
  ["rejects a text that isn't a number", { count: neededNumber }, { count: '1,234' }, unread],
  ['rejects a list as a value', { place_id: nullable(0) }, { place_id: [7] }, unread],
  ['replaces null in a nullable field', { count: nullable(0) }, { count: null }, { count: 0 }],
  ['rejects a missing nullable field', { count: nullable(0) }, { place_id: 7 }, unread],
  [
    'fills in a missing optional field',
    { place_out: optional('A0') },
    { place_id: 7 },
    { place_id: 7, place_out: 'A0' },
  ],
  ['keeps the value of an optional field', { count: optional(0) }, { count: '7' }, { count: '7' }],
  ['reads an empty list as an empty optional record', { owner: optionalRecord }, { owner: [] }, { owner: {} }],
  ['fills in a missing optional record', { owner: optionalRecord }, { place_id: 7 }, { place_id: 7, owner: {} }],
  ['rejects a text as an optional record', { owner: optionalRecord }, { owner: 'Ann' }, unread],
  ['fills in missing optional rows', { people: optionalRows({}) }, { count: 1 }, { count: 1, people: [] }],
  ['rejects missing needed rows', { people: neededRows({}) }, { people: null }, unread],
  [
    'rejects a row without a needed value',
    { people: optionalRows({ mobile: needed }) },
    { people: [{ mobile: 1 }, {}] },
    unread,
  ],
])('%s', (_, certain, came, gives) => expect(read({ list: came }, one<Place>(certain))).toEqual(gives))

it('normalises replies without the envelope, too', () => {
  const answer = judge({ statusCode: 200, data: { place_title: null } }, bare<Place>({ people: aList }))
  expect(answer.ok && answer.value).toEqual({ place_title: '', people: [] })
})
