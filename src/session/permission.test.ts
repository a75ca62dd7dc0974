/*
 * Checks who gets which right, and that the menu table still yields the expected tree and ids. The
 * permission functions take no account as an argument but read the shared `agent` and `store`, so
 * the cases set these first. The tree tests need no session.
 */
import { describe, expect, expectTypeOf, it } from 'vitest'
import { agent } from './agent'
import { menuTable, type Grant, type MenuNode, type Right } from './menuTable'
import { arrToTree, checkOperatePermission, isOperator, type Tree } from './permission'
import { store } from './store'

// `rights` are the ids of the granted menu nodes. 0 means all for the main account, none for others.
const main = { level: 1, rights: 0 as const }
const sub = (...rights: number[]) => ({ level: 2, rights })

// A list of ids limits even level 1: with 9 and 10, `equipmentSearch` (10) is granted and
// `groupAdd` (18) isn't.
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
  // Both the account and its ids must be set for each case, since the previous case's values
  // remain.
  agent.agent_info = { account_level: who.level, identity: who.identity ?? 1 }
  store.pushRuleIds(who.rights)
  expect(checkOperatePermission(key)).toBe(may)
})

it("a text that isn't a right doesn't compile", () => {
  // Checked by the compiler; at run time this does nothing.
  expectTypeOf<string>().not.toExtend<Grant>()
})

// A missing level counts as 1, so the last record fails only because identity 2 is a clerk.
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
    // Table order decides, not `id`: `replenish` is "2-5" but comes second.
    expect(groups[1]!.children.map(page => page.key)).toEqual([
      'equipmentList',
      'replenish',
      'equipmentGrouping',
      'freightChannelTemplate',
    ])
  })
  // Stored roles consist of these ids. An account with such a role would lose a changed one, or get another right.
  it('has each page and its operations under the ids that the server grants', () => {
    // The page's own id comes first, then its operations in table order.
    const idsOf = ({ mapid, children }: Tree<MenuNode>) => [mapid, ...children.map(operation => operation.mapid)]
    // Flattening leaves out the groups' own ids, such as 8.
    const pages = arrToTree<MenuNode>(menuTable).flatMap(group => group.children)
    // `toEqual` ignores the order of the pages here, but not that of the ids within a page.
    expect(Object.fromEntries(pages.map(page => [page.key, idsOf(page)]))).toEqual({
      revenueStatistics: [2, 3],
      rechargeStatistics: [4, 5],
      productStatistics: [6, 7],
      orderList: [91, 92, 93, 94],
      equipmentList: [9, 10, 11, 12, 13, 14, 15],
      replenish: [142],
      equipmentGrouping: [16, 17, 18, 19, 20, 21],
      freightChannelTemplate: [22, 23, 24, 25, 26, 27],
      cloudProductLibrary: [29, 30, 31],
      myProductLibrary: [32, 33, 34, 35, 36, 37],
      productCategory: [38, 39, 40, 41, 42, 43],
      advertisingMaterials: [45, 46, 47],
      advertisementList: [48, 49, 50, 51, 52],
      activityList: [63, 64, 65, 66, 67],
      couponList: [68, 69, 70, 71, 72],
      offlineCoupon: [85, 86, 87, 88, 89],
      rechargePlan: [145],
      messageRemind: [96, 97, 98, 99, 100],
      messageSettings: [101, 102, 103],
      customerServiceList: [109, 110, 111, 112, 113, 114],
      refundList: [116, 117, 118, 119],
      personalCenter: [121, 122, 123, 124, 125, 126, 127, 128, 129],
      serviceRenewal: [130],
      accountManagement: [132, 133, 134, 135, 136],
      roleManagement: [137, 138, 139, 140, 141],
    })
  })
  it('includes children that precede their parent, and drops those whose parent is missing', () => {
    // `b` is filed under `a` before `a` appears, and `a` then takes over that same list. `d` waits
    // under `lost`, which never comes, and `e` disappears with it.
    const rows = [
      { no: 'b', of: 'a' },
      { no: 'a', of: 0 },
      { no: 'd', of: 'lost' },
      { no: 'e', of: 'd' },
    ]
    expect(arrToTree(rows, 'no', 'of', 'below')).toEqual([{ no: 'a', of: 0, below: [{ no: 'b', of: 'a', below: [] }] }])
    // `arrToTree` adds the children to a copy of each record. The menu table is shared, so it
    // mustn't gain fields.
    expect(rows[1]).toEqual({ no: 'a', of: 0 }) // unchanged
  })
})
