import type { Joined } from '@/api/records'
import { menuTable, type MenuNode } from '@/session/menuTable'
import { arrToTree, type Tree } from '@/session/permission'

/** A group of the menu, a page of it, or an operation on a page, with what lies below. */
export type Right = Tree<MenuNode>

/** The menu table as a tree; what lies below something that isn't held is left out with it. */
export const rightsTree = (isHeld: (node: MenuNode) => boolean): Right[] => arrToTree(menuTable.filter(isHeld))

const withAllBelow = (rights: readonly Right[]): Right[] =>
  rights.flatMap(right => [right, ...withAllBelow(right.children)])

const storedIds = (stored: Joined) => stored.split(',').filter(Boolean)

/** What a role grants of the tree, in its order. */
export function grantedOf(tree: readonly Right[], stored: Joined): number[] {
  const ids = new Set(storedIds(stored))
  return withAllBelow(tree).flatMap(({ mapid }) => (ids.has(String(mapid)) ? mapid : []))
}

/** Whether a role grants anything that the tree doesn't have. */
export const hasHidden = (tree: readonly Right[], stored: Joined): boolean =>
  new Set(storedIds(stored)).size > grantedOf(tree, stored).length

/**
 * The rights without those that hang on one which is gone, in the order of the tree. What a role was `given` as it is stays, also
 * a right that hangs on none.
 */
export function withoutLoose(tree: readonly Right[], rights: readonly number[], given: readonly number[]): number[] {
  const all = withAllBelow(tree)
  const held = new Set<number>()
  for (const { mapid, pid } of all) {
    const above = all.find(({ id }) => id === pid)?.mapid
    const isLoose = above !== undefined && !held.has(above) && (!given.includes(mapid) || given.includes(above))
    if (rights.includes(mapid) && !isLoose) held.add(mapid)
  }
  return [...held]
}

/**
 * What is granted after a tap on one of the rights: everything below follows it, and what lies above is there for what it holds.
 * A page may be granted without its operations, a group never without one of its pages.
 */
export function turnRight(tree: readonly Right[], granted: readonly number[], { mapid }: Right): number[] {
  const all = withAllBelow(tree)
  const on = new Set(granted)
  const set = (right: Right, isOn: boolean) => (isOn ? on.add(right.mapid) : on.delete(right.mapid))

  const tapped = all.find(right => right.mapid === mapid)!
  const isOn = !on.has(mapid)
  for (const right of withAllBelow([tapped])) set(right, isOn)

  const aboveOf = ({ pid }: Right) => all.find(({ id }) => id === pid)
  for (let above = aboveOf(tapped); above; above = aboveOf(above)) {
    const holdsAny = above.children.some(child => on.has(child.mapid))
    if (holdsAny || !above.pid) set(above, holdsAny)
  }
  return all.flatMap(right => (on.has(right.mapid) ? right.mapid : []))
}
