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
import { bare, figures, data, form, judge, list, one, type Reader, rows, texts } from './operation'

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
/** Reads a successful reply with this `data`. */
const answerTo = (data: unknown, reader: Reader<unknown>) =>
  judge({ statusCode: 200, data: { state: 1, data } }, reader)
/** Returns only the value, or false if the reply is rejected. */
const read = (data: unknown, reader: Reader<unknown>) => {
  const answer = answerTo(data, reader)
  return answer.ok && answer.value
}
const rejected = false

it.each<{ name: string; reader: Reader<unknown>; reply: unknown; gives: unknown }>([
  {
    name: 'converts names and phone numbers to texts, but not ids',
    reader: list<Place>(),
    reply: {
      list: [{ ...full, place_id: 7, place_title: 12, people: [{ mobile: 138 }, { mobile: null }, { mobile: true }] }],
    },
    gives: [{ ...full, place_id: 7, place_title: '12', people: [{ mobile: '138' }, { mobile: '' }, { mobile: '' }] }],
  },
  {
    name: 'converts the numbers of orders to texts',
    reader: rows<{ orders_out: string }>(),
    reply: [{ orders_out: 20260101 }],
    gives: [{ orders_out: '20260101' }],
  },
  {
    name: 'removes thousands separators from amounts',
    reader: list<object>(),
    reply: { list: [{ price: '1,234,500.50', balance: '-1,000.00' }] },
    gives: [{ price: '1234500.50', balance: '-1000.00' }],
  },
  ...[
    { place_title: '1,000.00' },
    { customer_remark: '1,000.00' },
    { ids: '101,202' },
    { position: '113.26,230.12' },
    { detail_new_one_price: '10,200.50' }, // the prices of two goods
  ].map(row => ({
    name: `keeps ${JSON.stringify(row)}`,
    reader: list<object>(),
    reply: { list: [row] },
    gives: [row],
  })),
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
    name: 'reads one record, and fills in its missing fields',
    reader: one<Place>(...fields),
    reply: { list: { count: 1 } },
    gives: { count: 1, place_out: '', people: [] },
  },
  { name: 'reads a record in `data` itself, not in `data.list`', reader: data<Place>(), reply: full, gives: full },
  {
    name: 'reads a list in `data` itself',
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
])('a successful reply with the data %j', nothing => {
  it.each<[what: string, reader: Reader<unknown>, gives: unknown]>([
    ['`list` reads no rows', list<Place>(), []],
    ['`texts` reads no texts', texts(), []],
    ['`form` reads an empty form', form<Place>(...fields), { place_out: '', people: [] }],
    ['`figures` reads an empty record', figures<Place>(), {}],
  ])('%s', (_, reader, gives) => expect(read(nothing, reader)).toEqual(gives))
  it('`one` reports that the record is gone', () =>
    expect(answerTo(nothing, one<Place>())).toMatchObject({ ok: false, state: 0, isGone: true, msg: '' }))
})

it.each([7, 'none', true, { list: 'none' }, { list: 7 }, { list: { 0: full } }, [full]])(
  '`list` rejects the data %j',
  odd => expect(answerTo(odd, list<Place>())).toMatchObject({ ok: false, lost: 'failed' }),
)

it.each<[what: string, rules: FieldRules<Place>, record: object, gives: object | false]>([
  ['rejects a missing needed value', { place_id: needed }, { count: 1 }, rejected],
  ['rejects an empty needed value', { place_id: needed }, { place_id: '' }, rejected],
  ['accepts a number that arrives as a text', { count: neededNumber }, { count: '12.5' }, { count: '12.5' }],
  ["rejects a text that isn't a number", { count: neededNumber }, { count: '1,234' }, rejected],
  ['rejects a list as a value', { place_id: nullable(0) }, { place_id: [7] }, rejected],
  ['replaces null in a nullable field', { count: nullable(0) }, { count: null }, { count: 0 }],
  ['rejects a missing nullable field', { count: nullable(0) }, { place_id: 7 }, rejected],
  [
    'fills in a missing optional field',
    { place_out: optional('A0') },
    { place_id: 7 },
    { place_id: 7, place_out: 'A0' },
  ],
  ['keeps the value of an optional field', { count: optional(0) }, { count: '7' }, { count: '7' }],
  ['reads [] as an empty optional record', { owner: optionalRecord }, { owner: [] }, { owner: {} }],
  ['fills in a missing optional record', { owner: optionalRecord }, { place_id: 7 }, { place_id: 7, owner: {} }],
  ['rejects a text instead of an optional record', { owner: optionalRecord }, { owner: 'Ann' }, rejected],
  ['fills in missing optional rows', { people: optionalRows({}) }, { count: 1 }, { count: 1, people: [] }],
  ['rejects missing needed rows', { people: neededRows({}) }, { people: null }, rejected],
  [
    'rejects a row without a needed value',
    { people: optionalRows({ mobile: needed }) },
    { people: [{ mobile: 1 }, {}] },
    rejected,
  ],
])('%s', (_, rules, record, gives) => expect(read({ list: record }, one<Place>(rules))).toEqual(gives))

it('normalises a reply without `state` and `data`', () => {
  const answer = judge({ statusCode: 200, data: { place_title: null } }, bare<Place>({ people: aList }))
  expect(answer.ok && answer.value).toEqual({ place_title: '', people: [] })
})
