import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { debounce, deepClone, urlParam } from './records'

it('copies records and lists at all levels, and keeps empty values', () => {
  const when = new Date(0)
  const lane = { goods: [{ id: 1 }], none: null, zero: 0, text: '', when }
  const copy = deepClone(lane)
  expect(copy).toEqual(lane)
  copy.goods[0]!.id = 2
  expect(lane.goods[0]!.id).toBe(1)
  expect(copy.when).toBe(when)
})

it.each([
  ['/a/b', { x: 1, y: 'a b' }, '/a/b?x=1&y=a%20b'],
  ['/a/b?z=2', { x: undefined }, '/a/b?z=2&x='],
  ['/a/b', {}, '/a/b?'],
])('joins %s and the query %o', (path, fields, address) => expect(urlParam(path, fields)).toBe(address))

describe('debounce', () => {
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())

  it('runs the last call of a burst', () => {
    const ran: string[] = []
    debounce(() => ran.push('first'))
    vi.advanceTimersByTime(499)
    debounce(() => ran.push('second'))
    vi.advanceTimersByTime(500)
    expect(ran).toEqual(['second'])
  })

  it('runs the first call of a burst if `immediate`', () => {
    const ran: number[] = []
    debounce(() => ran.push(1), 100, true)
    vi.advanceTimersByTime(99)
    debounce(() => ran.push(2), 100, true)
    vi.advanceTimersByTime(99)
    debounce(() => ran.push(3), 100, true)
    vi.advanceTimersByTime(100)
    debounce(() => ran.push(4), 100, true)
    vi.advanceTimersByTime(100)
    expect(ran).toEqual([1, 4])
  })
})
