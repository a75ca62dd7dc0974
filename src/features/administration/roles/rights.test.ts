import { describe, expect, it } from 'vitest'
import { menuTable } from '@/session/menuTable'
import { idsOf, rightsTree, toggleRight, withoutOrphans, type Right } from './rights'

// Right 1 is a group, 2 and 91 are its pages, 3 and 92 operations on these pages.
const whole = rightsTree(() => true)
const holding = (...ids: number[]) => rightsTree(({ mapid }) => ids.includes(mapid))
const all = (tree: Right[]): Right[] => tree.flatMap(right => [right, ...all(right.children)])

/** Taps these rights of a role in turn, and returns the ids to save. */
function after(taps: number[], stored: number[] = [], tree = whole) {
  const rightOf = (tap: number) => all(tree).find(({ mapid }) => mapid === tap)!
  return withoutOrphans(
    taps.reduce((on, tap) => toggleRight(tree, on, rightOf(tap)), stored),
    stored,
  )
}

describe('a tap', () => {
  const [statistics, revenue, revenueSearch, orders, orderSearch, productOrder] = [1, 2, 3, 91, 92, 93]
  it.each([
    ['on a group grants all of it', [], [statistics], [1, 2, 3, 4, 5, 6, 7, 91, 92, 93, 94]],
    ['on a granted group removes all of it', [1, 2, 3, 91, 8, 9], [statistics], [8, 9]],
    ['on a page grants its operations and its group', [], [orders], [1, 91, 92, 93, 94]],
    [
      'on a granted page removes its operations, and keeps a group that has another page',
      [1, 2, 3, 91, 92],
      [revenue],
      [1, 91, 92],
    ],
    ['on the only granted page removes the group', [1, 91, 92], [orders], []],
    ['on a page without operations grants it and its group', [], [142], [8, 142]],
    ['on an operation grants its page and its group', [], [orderSearch], [1, 91, 92]],
    ['on the only granted operation keeps the page', [1, 91, 92], [orderSearch], [1, 91]],
    ['on an operation restores the missing group', [2, 3], [revenueSearch], [1, 2]],
    ['on one operation keeps the others', [1, 91, 92, 93], [productOrder], [1, 91, 92]],
    ['on an earlier page keeps the order of the menu', [], [orders, revenue], [1, 2, 3, 91, 92, 93, 94]],
  ])('%s', (_, before, taps, granted) => {
    expect(after(taps, before)).toEqual(granted)
  })
})

it('sorts ids by the menu, not by number', () => {
  const everything = withoutOrphans(menuTable.map(({ mapid }) => mapid).sort(), [])
  expect(everything).toHaveLength(114)
  expect(everything.slice(0, 13)).toEqual([1, 2, 3, 4, 5, 6, 7, 91, 92, 93, 94, 8, 9])
  expect(after([95])).toEqual([
    95, 96, 97, 98, 99, 100, 101, 102, 103, 109, 110, 111, 112, 113, 114, 116, 117, 118, 119,
  ])
})

describe('an untouched role keeps its rights if it holds', () => {
  it.each([
    ['nothing', '', []],
    ['a page without its group', '2', [2]],
    ['ids in another order', '9,8,1', [1, 8, 9]],
    ['an id that the menu lacks', '999,1', [1, 999]],
  ])('%s', (_, stored, saved) => {
    expect(withoutOrphans(idsOf(stored), idsOf(stored))).toEqual(saved)
  })
})

// The user holds the page 2, but not its operation 3, nor the page 91 with its operations.
describe('a user who sees half of the rights', () => {
  const half = holding(1, 2, 4, 5)
  const stored = [1, 2, 3, 91, 92, 999]
  it.each([
    ['grants a page: the others stay', [4], [1, 2, 3, 4, 5, 91, 92, 999]],
    ['removes a page: its hidden operation goes, another page stays with the group', [2], [1, 91, 92, 999]],
    ['removes a group: its hidden pages go, too', [1], [999]],
    ['removes a group, then grants it again: its hidden pages stay', [1, 1], [1, 2, 3, 4, 5, 91, 92, 999]],
  ])('%s', (_, taps, saved) => {
    expect(after(taps, stored, half)).toEqual(saved)
  })
})
