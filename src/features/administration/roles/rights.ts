import type { Joined } from '@/api/records'
import { menuTable, type MenuNode } from '@/session/menuTable'
import { arrToTree, type Tree } from '@/session/permission'

/** A menu group, a page or an operation, with what is below it. */
export type Right = Tree<MenuNode>

/** The menu as a tree. Leaves out rights that aren't held, with everything below them. */
export const rightsTree = (isHeld: (node: MenuNode) => boolean): Right[] => arrToTree(menuTable.filter(isHeld))

const withAllBelow = (rights: readonly Right[]): Right[] =>
  rights.flatMap(right => [right, ...withAllBelow(right.children)])

const storedIds = (stored: Joined) => stored.split(',').filter(Boolean)

/** The stored ids that are in the tree, in the tree's order. */
export function grantedOf(tree: readonly Right[], stored: Joined): number[] {
  const ids = new Set(storedIds(stored))
  return withAllBelow(tree).flatMap(({ mapid }) => (ids.has(String(mapid)) ? mapid : []))
}

/** Whether a role has rights that the tree lacks. */
export const hasHidden = (tree: readonly Right[], stored: Joined): boolean =>
  new Set(storedIds(stored)).size > grantedOf(tree, stored).length

/** Removes rights whose group or page isn't granted, but keeps those that were stored that way. `given`: the stored rights. */
export function withoutOrphans(tree: readonly Right[], rights: readonly number[], given: readonly number[]): number[] {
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
 * Toggles a right with everything below it. Granting it also grants its page and group. A group is removed with its last page, but
 * a page stays granted when its last operation is removed.
 */
export function toggleRight(tree: readonly Right[], granted: readonly number[], { mapid }: Right): number[] {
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
