import { agent } from './agent'
import { sameId } from '@/domain/records'
import { menuTable, type Grant, type MenuNode } from './menuTable'
import { store } from './store'

const clerk = 2
/** Whether the user is a clerk, who restocks machines. */
export const isClerk = (): boolean => agent.agent_info.identity === clerk

/** Whether the user is the operator himself. Only he may open his wallet. */
export const isOperator = (): boolean => !isClerk() && (agent.agent_info.account_level ?? 1) <= 1

const grantedIds = (): number[] => (Array.isArray(store.rule_ids) ? store.rule_ids : [])

/** Whether the account has all rights of the menu. Some clerks have them, too. */
export const isMainAccount = (): boolean => agent.agent_info.account_level === 1 && !grantedIds().length

/** Whether the user is the operator with all rights. Only he has those that aren't in the menu. */
export const isOwner = (): boolean => isMainAccount() && isOperator()

/** Whether the user has the right to this node of the menu. */
export const isGranted = (node: MenuNode): boolean => isMainAccount() || grantedIds().includes(node.mapid)

/** Whether the user has this right, or access to this page of the menu. */
export function checkOperatePermission(key: Grant): boolean {
  const node = menuTable.find(node => node.key === key)
  return node ? isGranted(node) : isOwner()
}

/** The `agent_id` of the platform's own operator, who pays no service fee. */
const platformOperator = 10086
/** Whether the operator's menu has this page, regardless of rights. */
export const isInMenu = (key: string): boolean =>
  key !== 'serviceRenewal' || !sameId(agent.agent_info.agent_id, platformOperator)

export type Tree<T, Children extends string = 'children'> = T & { [Name in Children]: Tree<T, Children>[] }

/**
 * Builds trees from a flat list, in its order. `id`, `parent` and `children` are the names of the fields. Roots have the parent 0.
 * If a record's parent isn't in the list, the record is dropped, with all below it.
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
