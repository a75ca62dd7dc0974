import { agent } from './agent'
import { sameId } from '@/domain/records'
import { menuTable, type Grant, type MenuNode } from './menuTable'
import { store } from './store'

const clerk = 2
/** Who refills machines for the operator. */
export const isClerk = (): boolean => agent.agent_info.identity === clerk

/** The operator himself: his money and his registrations are no business of his staff, whatever their rights or level. */
export const isOperator = (): boolean => !isClerk() && (agent.agent_info.account_level ?? 1) <= 1

const grantedIds = (): number[] => (Array.isArray(store.rule_ids) ? store.rule_ids : [])

/** The main account was given no ids and holds everything. */
export const isMainAccount = (): boolean => agent.agent_info.account_level === 1 && !grantedIds().length

/** The operator himself with his main account: no clerk, whatever his level. What stands in no menu is his alone. */
export const isOwner = (): boolean => isMainAccount() && isOperator()

/** Whether the signed-in user holds this node of the menu table. */
export const isGranted = (node: MenuNode): boolean => isMainAccount() || grantedIds().includes(node.mapid)

/** Whether the signed-in user may do this, or was given this page of the menu. */
export function checkOperatePermission(key: Grant): boolean {
  const node = menuTable.find(node => node.key === key)
  return node ? isGranted(node) : isOwner()
}

/** The platform's own operator pays no service fee for his machines. */
const platformOperator = 10086
/** Whether the menu has this page for the signed-in operator at all, whatever the rights. */
export const isInMenu = (key: string): boolean =>
  key !== 'serviceRenewal' || !sameId(agent.agent_info.agent_id, platformOperator)

export type Tree<T, Children extends string = 'children'> = T & { [Name in Children]: Tree<T, Children>[] }

/**
 * Folds a flat list into its trees: a record whose parent is 0 is a root, and one whose parent is missing stays out with
 * all that hangs on it. Records keep their order and are copied.
 */
export function arrToTree<T extends object, Children extends string = 'children'>(
  records: readonly T[],
  id = 'id',
  parent = 'pid',
  children = 'children' as Children,
): Tree<T, Children>[] {
  const below = new Map<unknown, object[]>()
  const childrenOf = (key: unknown) => below.get(key) ?? below.set(key, []).get(key)!
  const roots: object[] = []
  for (const record of records as readonly Record<string, unknown>[]) {
    if (record[id] === undefined || record[id] === null || record[id] === '') continue
    const copy = { ...record, [children]: childrenOf(record[id]) }
    if (record[parent] === 0) roots.push(copy)
    else childrenOf(record[parent]).push(copy)
  }
  return roots as Tree<T, Children>[]
}
