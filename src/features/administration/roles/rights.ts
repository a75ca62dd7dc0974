import type { Joined } from '@/api/records'
import { menuTable, type MenuNode } from '@/session/menuTable'
import { arrToTree, type Tree } from '@/session/permission'

/** A menu group, a page or an operation, with what is below it. */
export type Right = Tree<MenuNode>

/** The menu as a tree. Leaves out rights that aren't held, with everything below them. */
export const rightsTree = (isHeld: (node: MenuNode) => boolean): Right[] => arrToTree(menuTable.filter(isHeld))

const withAllBelow = (rights: readonly Right[]): Right[] =>
  rights.flatMap(right => [right, ...withAllBelow(right.children)])

/** The ids of a role's rights. Some may be missing in the user's tree, or even in the menu. */
export const idsOf = (stored: Joined): number[] => stored.split(',').filter(Boolean).map(Number)

/**
 * Removes rights whose group or page isn't granted, but keeps those that were stored that way. `given`: the stored rights. Sorts by
 * the menu; ids that it lacks come last.
 */
export function withoutOrphans(rights: readonly number[], given: readonly number[]): number[] {
  const held = new Set<number>()
  for (const { mapid, pid } of menuTable) {
    const above = menuTable.find(({ id }) => id === pid)?.mapid
    const isLoose = above !== undefined && !held.has(above) && (!given.includes(mapid) || given.includes(above))
    if (rights.includes(mapid) && !isLoose) held.add(mapid)
  }
  return [...held, ...rights.filter(right => !menuTable.some(({ mapid }) => mapid === right))]
}

/**
 * Toggles a right with everything below it in the user's tree. Granting it also grants its page and group. A group is removed with
 * its last page, but a page stays granted when its last operation is removed.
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
    const holdsAny = menuTable.some(({ pid, mapid }) => pid === above!.id && on.has(mapid))
    if (holdsAny || !above.pid) set(above, holdsAny)
  }
  return [...on]
}
