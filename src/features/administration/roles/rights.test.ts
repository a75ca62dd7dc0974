import { describe, expect, it } from 'vitest'
import { menuTable } from '@/session/menuTable'
import { grantedOf, hasHidden, rightsTree, toggleRight, type Right } from './rights'

// Right 1 is a group, 2 and 91 are its pages, 3 and 92 operations on these pages.
const whole = rightsTree(() => true)
const holding = (...ids: number[]) => rightsTree(({ mapid }) => ids.includes(mapid))
const all = (tree: Right[]): Right[] => tree.flatMap(right => [right, ...all(right.children)])

/** Taps these rights in turn, and returns the granted ids. */
const after = (taps: number[], granted: number[] = [], tree = whole) =>
  taps.reduce(
    (on, tap) =>
      toggleRight(
        tree,
        on,
        all(tree).find(({ mapid }) => mapid === tap)!,
      ),
    granted,
  )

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
  const everything = grantedOf(
    whole,
    menuTable
      .map(({ mapid }) => mapid)
      .sort()
      .join(','),
  )
  expect(everything).toHaveLength(114)
  expect(everything.slice(0, 13)).toEqual([1, 2, 3, 4, 5, 6, 7, 91, 92, 93, 94, 8, 9])
  expect(after([95])).toEqual([
    95, 96, 97, 98, 99, 100, 101, 102, 103, 109, 110, 111, 112, 113, 114, 116, 117, 118, 119,
  ])
})

// Hidden rights are those that the role has, and the user's tree lacks.
describe('a role has no hidden rights if it holds', () => {
  it.each([
    ['nothing', '', []],
    ['right 1 alone', '1', [1]],
    ['a page without its group', '2', [2]],
    ['ids in another order', '9,8,1', [1, 8, 9]],
  ])('%s', (_, stored, granted) => {
    expect(grantedOf(whole, stored)).toEqual(granted)
    expect(hasHidden(whole, stored)).toBe(false)
  })
})

describe('a role has hidden rights if', () => {
  it.each([
    ['the menu lacks one of its rights', whole, '1,999', [1]],
    ['the user lacks a right', holding(1, 2), '1,2,3', [1, 2]],
    ['the user lacks the group', holding(2, 3), '2,3', []],
    ['the user lacks the page', holding(1, 3), '1,3', [1]],
  ])('%s', (_, tree, stored, granted) => {
    expect(grantedOf(tree, stored)).toEqual(granted)
    expect(hasHidden(tree, stored)).toBe(true)
  })
})
