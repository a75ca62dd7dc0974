import { describe, expect, expectTypeOf, it } from 'vitest'
import { agent } from './agent'
import { menuTable, type Grant, type Right } from './menuTable'
import { arrToTree, checkOperatePermission, isOperator } from './permission'
import { store } from './store'

// `rights` are the ids of the granted menu nodes. 0 means all for the main account, none for others.
const main = { level: 1, rights: 0 as const }
const sub = (...rights: number[]) => ({ level: 2, rights })

it.each<{ who: { level: number; rights: 0 | number[]; identity?: number }; key: Right; may: boolean }>([
  { who: main, key: 'groupAdd', may: true },
  { who: main, key: 'cardAdd', may: true }, // not in the menu, so only the operator has it
  { who: sub(8, 9, 10), key: 'cardAdd', may: false },
  { who: { ...main, identity: 2 }, key: 'cardAdd', may: false }, // a clerk
  { who: sub(8, 9, 10), key: 'equipmentSearch', may: true },
  { who: sub(8, 9, 10), key: 'recipeList', may: false },
  { who: { level: 2, rights: 0 }, key: 'groupAdd', may: false },
  { who: { level: 1, rights: [9, 10] }, key: 'equipmentSearch', may: true },
  { who: { level: 1, rights: [9, 10] }, key: 'groupAdd', may: false },
])('the account $who has the right $key: $may', ({ who, key, may }) => {
  agent.agent_info = { account_level: who.level, identity: who.identity ?? 1 }
  store.pushRuleIds(who.rights)
  expect(checkOperatePermission(key)).toBe(may)
})

it("a text that isn't a right doesn't compile", () => {
  expectTypeOf<string>().not.toExtend<Grant>()
})

it.each([
  [{ identity: 1, account_level: 1 }, true],
  [{ identity: 1, account_level: 0 }, true],
  [{ identity: 1, account_level: 2 }, false],
  [{ identity: 4, account_level: 4 }, false],
  [{ identity: 2, account_level: 1 }, false],
  [{ identity: 2 }, false],
])('%j is the operator himself: %s', (record, is) => {
  agent.agent_info = record
  expect(isOperator()).toBe(is)
})

describe('a tree from a flat list', () => {
  it("has the menu's groups at the top, and their pages below", () => {
    const groups = arrToTree(menuTable)
    expect(groups.map(group => group.key)).toEqual([
      'dataStatistics',
      'equipment',
      'commodity',
      'advertisement',
      'market',
      'message',
      'personal',
    ])
    expect(groups[1]!.children.map(page => page.key)).toEqual([
      'equipmentList',
      'replenish',
      'equipmentGrouping',
      'freightChannelTemplate',
    ])
    expect(groups[1]!.children[0]!.children).toHaveLength(6)
  })
  it('includes children that precede their parent, and drops those whose parent is missing', () => {
    const rows = [
      { no: 'b', of: 'a' },
      { no: 'a', of: 0 },
      { no: 'd', of: 'lost' },
      { no: 'e', of: 'd' },
    ]
    expect(arrToTree(rows, 'no', 'of', 'below')).toEqual([{ no: 'a', of: 0, below: [{ no: 'b', of: 'a', below: [] }] }])
    expect(rows[1]).toEqual({ no: 'a', of: 0 }) // unchanged
  })
})
