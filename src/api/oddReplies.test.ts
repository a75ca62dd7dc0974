import { expect, it } from 'vitest'
import { bare, data, judge, list, one, type Reader, rows, texts } from './operation'

interface Place {
  place_id: number | string
  place_title: string
  place_out: string
  people: { mobile: string }[]
  owner?: { name: string }
  count?: number
}
const full = { place_id: '7', place_title: 'Hall', place_out: 'A1', people: [{ mobile: '1' }] }
const fields = ['place_out', 'people[]'] as const

it.each<{ name: string; reader: Reader<unknown>; reply: unknown; gives: unknown }>([
  {
    name: 'names and phone numbers are texts, however deep; ids stay as they came',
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
  ...[null, '', undefined, {}, 'none'].map(odd => ({
    name: `a list that is ${JSON.stringify(odd)} was not read`,
    reader: list<Place>(),
    reply: { list: odd },
    gives: false,
  })),
  { name: 'one record', reader: one<Place>(...fields), reply: { list: {} }, gives: { place_out: '', people: [] } },
  { name: 'data itself', reader: data<Place>(...fields), reply: {}, gives: { place_out: '', people: [] } },
  { name: 'data without fields', reader: data<Place>(), reply: [], gives: {} },
  ...[
    { place_id: 7, people: [] },
    { place_id: 7, place_out: null, people: [] },
    { place_id: 7, place_out: 'A1' },
    { place_id: 7, place_out: 'A1', people: {} },
    { place_out: 'A1', people: [] },
    [],
  ].map(reply => ({
    name: `${JSON.stringify(reply)} lacks what makes it a place`,
    reader: one<Place>('place_id!', 'place_out!', 'people[]!'),
    reply: { list: reply },
    gives: false,
  })),
  ...(
    [
      ['count#', { count: '1,234' }],
      ['count#', { count: '' }],
      ['owner{}!', { owner: null }],
      ['count=0', {}],
      ['count=0', { count: [] }],
      ['people[mobile]=', { people: [{}] }],
      ['people[mobile]!', { people: [{ mobile: '1' }, {}] }],
    ] as const
  ).map(([field, reply]) => ({
    name: `${JSON.stringify(reply)} is not what ${field} asks for`,
    reader: one<Place>(field),
    reply: { list: reply },
    gives: false,
  })),
  ...[null, ''].map(none => ({
    name: `${JSON.stringify(none)} stands for none where there may be none`,
    reader: one<Place>('count=0', 'place_out=A0', 'people[mobile]='),
    reply: { list: { count: none, place_out: none, people: none } },
    gives: { count: 0, place_out: 'A0', people: [] },
  })),
  {
    name: 'a list that may be none can be left out, and a record without fields be an empty list',
    reader: one<Place>('people[]=', 'owner{}!'),
    reply: { list: { owner: [] } },
    gives: { people: [], owner: {} },
  },
  {
    name: 'a place that has it all, as it came',
    reader: one<Place>('place_id!', 'place_out!', 'people[]!'),
    reply: { list: { place_id: 7, place_out: '', people: [] } },
    gives: { place_id: 7, place_out: '', people: [] },
  },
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
])('$name', ({ reader, reply, gives }) => {
  const answer = judge({ statusCode: 200, data: { state: 1, data: reply } }, reader)
  expect(answer.ok && answer.value).toEqual(gives)
})

it.each([
  [{ list: null }, 0],
  [{ count: 0 }, 0],
  [[], 0],
  [null, 1],
  [{ list: {} }, 1],
])('a list in %j has state %i', (data, state) => {
  const answer = judge({ statusCode: 200, data: { state: 1, msg: 'done', data } }, list<Place>())
  expect(answer).toMatchObject(state ? { ok: false, lost: 'failed' } : { ok: false, state: 0, msg: '' })
})

it('a reply without the envelope is put right, too', () => {
  const answer = judge({ statusCode: 200, data: { place_title: null } }, bare<Place>('people[]'))
  expect(answer.ok && answer.value).toEqual({ place_title: '', people: [] })
})
