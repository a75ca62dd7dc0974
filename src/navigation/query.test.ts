import { expect, it } from 'vitest'
import { QueryReader, readQuery, writeQuery } from './query'

it.each([
  ['doubled ampersands', 'a=1&&b=2', { a: '1', b: '2' }],
  ['a text that was never encoded', 'name=50% off', { name: '50% off' }],
  ['an equals sign in the value', 'code=a=b', { code: 'a=b' }],
  ['an empty query', '', {}],
])('reads %s', (_, text, fields) => expect(readQuery(text)).toEqual(fields))

it('restores a record that contains special characters', () => {
  const machine = { machine_id: 7, machine_title: '50% & more = "站"+1 #2' }
  const query = new QueryReader(readQuery(writeQuery({ machine, type: 'stock', none: undefined })))
  expect(query.json('machine')).toEqual(machine)
  expect(query.text('type')).toBe('stock')
  expect(query.text('none')).toBeUndefined()
})

it.each([
  ['{"a":1}', { a: 1 }, undefined],
  ['[1,null,2]', undefined, [1, 2]],
  ['null', undefined, undefined],
  ['7', undefined, undefined],
  ['<b>', undefined, undefined],
])('reads %s as the record %j and the list %j', (text, record, list) => {
  const query = new QueryReader({ field: text })
  expect([query.json('field'), query.list('field')]).toEqual([record, list])
})

it.each([
  ['5', 5],
  ['0', 0],
  ['', undefined],
  ['undefined', undefined],
  ['1e999', undefined],
])('reads "%s" as the number %s', (text, number) => expect(new QueryReader({ n: text }).number('n')).toBe(number))
