import { expect, it } from 'vitest'
import { useMarks } from './useMarks'

const [a, b, c] = [{ id: 1 }, { id: '2' }, { id: 3 }]

it('what the user has touched outlives every reading; marks of rows that were never loaded count', () => {
  const marks = useMarks<{ id: number | string }>(row => row.id)
  marks.start([1, 9])
  marks.turn(a)
  marks.turn(b)
  expect([marks.has(a), marks.has({ id: 2 }), marks.ids.value]).toEqual([false, true, ['9', '2']])
  marks.start([1, 3, 9]) // read anew: somebody has added the third
  expect(marks.ids.value).toEqual(['3', '9', '2'])
  expect([marks.hasAll([b, c]), marks.hasAll([]), marks.rows([c])]).toEqual([true, false, [c, b]])
  marks.turnAll([a, b, c], false)
  expect(marks.ids.value).toEqual(['9'])
})

it('no more than the limit can be marked, but marks can always be taken away', () => {
  const marks = useMarks<{ id: number | string }>(row => row.id, { limit: 1 })
  marks.turn(a)
  marks.turn(b)
  expect([marks.ids.value, marks.isFull.value]).toEqual([['1'], true])
  marks.turn(a)
  marks.turn(b)
  expect(marks.ids.value).toEqual(['2'])
})

it('where all rows are loaded, the mark of one that is gone takes no place within the limit', () => {
  const marks = useMarks<{ id: number | string }>(row => row.id, { limit: 1, among: () => [a, b] })
  marks.start([3])
  expect([marks.count.value, marks.isFull.value]).toEqual([0, false])
  marks.turn(a)
  marks.turn(b)
  expect([marks.has(a), marks.has(b), marks.isFull.value]).toEqual([true, false, true])
})
