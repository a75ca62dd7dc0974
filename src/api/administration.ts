import { isNothing, needed, neededNumber, putRight, recordsOf } from './oddReplies'
import { form, inData, list, listWith, one, post, put, read, shaped } from './operation'
import type { Amount, Id, Joined } from './records'

/** What the four kinds of messages hold; each kind has some of it. */
export interface MessageRecord {
  id: Id
  /** 1 new, 2 dealt with. */
  state: number
  /** When it was raised. */
  time: string

  /** The day that brought this revenue. */
  date: string
  num: number
  money: Amount
  profit: Amount

  machine_id: Id
  machine_title: string
  /** The machine's code. */
  code: string
  machine_has_type: number
  machine_has_dev: number
  place_title: string
  address: string
  problem_handle: string
  /** The same in English. */
  problem_handle_us: string
  recode_code: string
  recode_reason: string

  /** 1 somebody wants to join, 2 goods are recommended, 3 to 5 upgrades of the app, the machines, the server. */
  type: number
  title: string
  /** What it is about; of short stock, the lanes. */
  name: string
  content: string
  /** Plain text, or the JSON text of a record. */
  detail: unknown
}
/** Faults have names of their own for what the others have, too. */
interface FaultRecord extends MessageRecord {
  recode_id?: Id
  recode_state?: number
  recode_create_date?: string
  recode_machine_code?: string
}
const messageOf = ({ recode_id, recode_state, recode_create_date, recode_machine_code, ...row }: FaultRecord) =>
  putRight<MessageRecord>(
    {
      ...row,
      id: recode_id ?? row.id,
      state: recode_state ?? row.state,
      time: recode_create_date ?? row.time,
      code: recode_machine_code || row.code,
    },
    ['time', 'date', 'machine_title', 'code', 'content'],
  )
/** A page of 20. `req_type`: 1 revenue, 2 short stock, 3 faults, 4 system. State 0: there is none. */
export const msgRemindList = read(
  '/nomall/message/index',
  'agent_id req_type page',
  shaped(listWith<FaultRecord, { total: { count: number; count_no: number } }>(), ({ rows, total }) => ({
    rows: rows.map(messageOf),
    count: Number(total?.count) || 0,
    untreated: Number(total?.count_no) || 0,
  })),
)
/** `status`: 2 dealt with, -1 delete; `id` takes several ids, joined by commas. */
export const msgEdit = post('/nomall/message/message_staus', 'id req_type status')
/** System messages; the counts hold even when no list comes. */
export const getSystemList = read(
  '/nomall/Message/getMessage',
  'agent_id page pagesize=10',
  shaped(inData(form<{ list: unknown; total_count: number; dispose_count: number }>()), found => ({
    rows: recordsOf<MessageRecord>(found.list),
    count: Number(found.total_count) || 0,
    untreated: Number(found.dispose_count) || 0,
  })),
)
/** Marks system messages as dealt with. */
export const editSystem = put('/nomall/Message/disposeMessage', 'id')
/** `mess_json`: who hears of what by which way, as JSON text; `getAgentMsg` reads it back. */
export const msgSetting = put('/nomall/message/message_set', 'agent_id mess_json')

/** A customer-service contact. */
export interface CustomerServiceRecord {
  customer_id: Id
  customer_title: string
  customer_mobile: string
  /** Path of the avatar. */
  customer_pic: string
  /** Path of the QR picture. */
  customer_qr: string
  customer_remark: string
  /** Service hours as eight digits: 08301800 is from 8:30 to 18:00. */
  customer_time: string
  /** How many machines it serves. */
  count?: number
}
export const getServiceList = read(
  '/nomall/machine/machine_customer_list',
  'agent_id',
  list<CustomerServiceRecord>('customer_time'),
)
/** `customer_id` 0 creates one. */
export const changeService = post(
  '/nomall/machine/machine_customer_create',
  'agent_id customer_id customer_title customer_mobile customer_pic customer_qr customer_remark customer_time',
)
export const delService = post('/nomall/machine/machine_customer_del', 'customer_id')
/** Gives a contact exactly these machines: their ids joined by commas, -1 for none. */
export const allocateServiceMachine = put('/nomall/machine/machine_customer_join', 'customer_id machine_id')

/** What a consumer complained about. */
export interface ComplaintRecord {
  id: Id
  /** 0 a machine, 1 an order, 2 the mini-program. */
  type: number
  /** 0 untreated, 1 handled, 2 ignored. */
  state: number
  member_id: Id
  member_name: string
  avatar: string
  mobile: string
  content: string
  target: string
  /** How it was solved. */
  detail: string
  create_date: string
}
/** `style`: 0 all, 1 untreated. Both days, or neither. */
export const getComplaintList = read(
  '/new_admin/complaint/list',
  'page style keyword begin_time end_time agent_id',
  list<ComplaintRecord>('create_date'),
)
/** `state`: 1 handled, 2 ignored. */
export const changeComplaintStatus = post('/new_admin/complaint/cope', 'id state detail')

export interface RoleRecord {
  id: Id
  title: string
  /** 1 enabled, 2 disabled. */
  state: number
  /** How many accounts have it. */
  account_num: number
  create_date: string
  role_avatar?: string
}
export const getRoleListNew = read('/new_admin/role/list', 'page keyword state', list<RoleRecord>())
/** `rule_id`: the ids of the menu table that the role grants, joined or as a list; 0 for none. Some servers tell nothing else. */
export const getRoleInfo = read(
  '/new_admin/role/info',
  'id',
  shaped(one<Partial<RoleRecord> & { rule_id?: Joined | number | number[] | null }>(), ({ rule_id, ...role }) =>
    rule_id === undefined
      ? undefined
      : { ...role, rule_id: isNothing(rule_id) || Number(rule_id) === 0 ? '' : String(rule_id) },
  ),
)
export const createRoleNew = post('/new_admin/role/create', 'title state rule_id agent_id')
export const updateRoleNew = put('/new_admin/role/update', 'title state rule_id id')
export const roleStart = put('/new_admin/role/start', 'id')
export const roleStop = put('/new_admin/role/stop', 'id')
export const roleDel = post('/new_admin/role/cope', 'id')
/** The ids of the accounts that have the role; every other one comes with a mark that isn't set. */
export const getRoleAccountList = read(
  '/new_admin/role/account_list',
  'id',
  shaped(list<{ id: Id; is_selected?: unknown }>({ id: needed }), accounts =>
    accounts.filter(({ is_selected }) => is_selected && is_selected !== '0').map(({ id }) => id),
  ),
)
export const roleBindAccount = put('/new_admin/role/bind', 'id bind_id')
/** Gives accounts a role; an empty `role_id` takes it from them. */
export const bindAccountNum = put('/nomall/account/account_role', 'agent_id role_id account_id')

interface SubAccount {
  /** The name to sign in with. */
  username: string
  nickname: string
  avatar: string
  mobile: string
  email: string
  /** 1 enabled, 2 stopped. */
  state: number
}
export interface SubAccountRecord extends SubAccount {
  id: Id
  role_name: string
  account_role_id: Id
}
export const getAccountList = read(
  '/new_admin/account/list',
  'page state keyword',
  list<SubAccountRecord>('avatar', 'email'),
)
export interface AccountInfo extends SubAccount {
  role_id: Id
}
export const getAccountInfo = read(
  '/new_admin/account/info',
  'id',
  one<AccountInfo>('username', 'nickname', 'avatar', 'mobile', 'email', { state: neededNumber }),
)
/** The roles that an account can be given. */
export const getRoleList = read('/new_admin/account/role_list', '', list<{ role_id: Id; role_title: string }>())
export const createAccount = post(
  '/new_admin/account/create',
  'id? username nickname mobile email avatar state role_id password agent_id',
)
export const updateAccount = put('/new_admin/account/update', 'id nickname mobile email avatar state role_id')
export const accountStop = put('/new_admin/account/stop', 'id')
export const accountStart = put('/new_admin/account/start', 'id')
export const deleteAccount = post('/new_admin/account/cope', 'id')
/** `password2` repeats the new password. */
export const changeAccountPassword = put('/new_admin/account/password', 'id password1 password2')
