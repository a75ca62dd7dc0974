import { expect, it } from 'vitest'
import { useMarks } from './useMarks'

const [a, b, c] = [{ id: 1 }, { id: '2' }, { id: 3 }]

it("applies what the user has toggled to the server's selection, also after a reload", () => {
  const marks = useMarks<{ id: number | string }>(row => row.id)
  marks.start([1, 9]) // what the server has selected; no row with id 9 loads
  marks.toggle(a)
  marks.toggle(b)
  expect([marks.has(a), marks.has({ id: 2 }), marks.ids.value]).toEqual([false, true, ['9', '2']])
  marks.start([1, 3, 9]) // a reload: a colleague has selected the third
  expect(marks.ids.value).toEqual(['3', '9', '2'])
  expect([marks.hasAll([b, c]), marks.hasAll([a, c]), marks.hasAll([])]).toEqual([true, false, false])
  expect(marks.rows([c])).toEqual([c, b])
  marks.toggleAll([a, b, c], false)
  expect(marks.ids.value).toEqual(['9'])
  marks.toggle(a)
  marks.clear()
  expect(marks.ids.value).toEqual([])
})

it('selects no more rows than the limit, but always lets the user deselect', () => {
  const marks = useMarks<{ id: number | string }>(row => row.id, { limit: 1 })
  marks.toggle(a)
  marks.toggle(b)
  expect([marks.ids.value, marks.isFull.value]).toEqual([['1'], true])
  marks.toggle(a)
  marks.toggle(b)
  expect(marks.ids.value).toEqual(['2'])
})

it("doesn't count a selected row that no longer exists towards the limit", () => {
  const marks = useMarks<{ id: number | string }>(row => row.id, { limit: 1, among: () => [a, b] })
  marks.start([3])
  expect([marks.count.value, marks.isFull.value]).toEqual([0, false])
  marks.toggle(a)
  marks.toggle(b)
  expect([marks.has(a), marks.has(b), marks.isFull.value]).toEqual([true, false, true])
})
