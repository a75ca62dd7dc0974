// Older, unused operations for roles and sub-accounts. `administration.ts` has the current ones.
import type { Rule } from '@/session/store'
import { list, post, put, read } from './operation'
import type { Id } from './records'

export const deleteRole = post('/nomall/account/role_delete', 'agent_id role_id')
export const createRole = post('/nomall/account/role_create', 'agent_id title avatar level content rule_id')
export const changeRole = put('/nomall/account/role_update', 'agent_id role_id title avatar level content rule_id')
export const getRoleList = read(
  '/nomall/account/role_index',
  'agent_id',
  list<{ role_id: Id; role_title: string; role_level: number }>(),
)
/** The tree of all rights. */
export const rolePermissions = read('/nomall/account/rela', '', list<Rule>())
export const createAccountNum = post(
  '/nomall/account/account_create',
  'agent_id account_username account_password account_nickname account_avatar account_title account_content role_id level',
)
export const changeAccountNum = put(
  '/nomall/account/account_update',
  'agent_id account_id account_username account_password account_nickname account_avatar account_title account_content role_id level',
)
export const delAccountNum = post('/nomall/account/account_delete', 'agent_id account_id')
export const getAccountNum = read('/nomall/account/account_index', 'agent_id')
