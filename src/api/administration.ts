import { isNothing, needed, neededNumber, normalise, recordsOf } from './oddReplies'
import { form, inData, list, listWith, one, post, put, read, shaped } from './operation'
import type { Amount, Id, Joined } from './records'

/** A message. Which fields it has depends on its kind. */
export interface MessageRecord {
  id: Id
  /** 1 new, 2 processed. */
  state: number
  time: string

  /** Revenue: the day, its orders, revenue and profit. */
  date: string
  num: number
  money: Amount
  profit: Amount

  /** Short stock and faults: the machine and the problem. */
  machine_id: Id
  machine_title: string
  code: string
  machine_has_type: number
  machine_has_dev: number
  place_title: string
  address: string
  /** How to solve the problem, in Chinese and in English. */
  problem_handle: string
  problem_handle_us: string
  /** A fault's code and cause. */
  recode_code: string
  recode_reason: string

  /** System messages: 1 request to join, 2 recommended goods, 3 app upgrade, 4 firmware upgrade, 5 server upgrade. */
  type: number
  title: string
  /** The subject, or the applicant's name. For short stock, the lanes. */
  name: string
  content: string
  /** A text, or the JSON of a record with more fields. */
  detail: unknown
}
/** Faults have their own names for some fields. */
interface FaultRecord extends MessageRecord {
  recode_id?: Id
  recode_state?: number
  recode_create_date?: string
  recode_machine_code?: string
}
const messageOf = ({ recode_id, recode_state, recode_create_date, recode_machine_code, ...row }: FaultRecord) =>
  normalise<MessageRecord>(
    {
      ...row,
      id: recode_id ?? row.id,
      state: recode_state ?? row.state,
      time: recode_create_date ?? row.time,
      code: recode_machine_code || row.code,
    },
    ['time', 'date', 'machine_title', 'code', 'content'],
  )
/** Returns 20 messages a page. `req_type`: 1 revenue, 2 short stock, 3 faults, 4 system. */
export const msgRemindList = read(
  '/nomall/message/index',
  'agent_id req_type page',
  shaped(listWith<FaultRecord, { total: { count: number; count_no: number } }>(), ({ rows, total }) => ({
    rows: rows.map(messageOf),
    count: Number(total?.count) || 0,
    untreated: Number(total?.count_no) || 0,
  })),
)
/** `status`: 2 marks as processed, -1 deletes. `id` takes several ids, joined by commas. */
export const msgEdit = post('/nomall/message/message_staus', 'id req_type status')
/** System messages, 10 a page. An odd list counts as empty, since the page needs only the counts. */
export const getSystemList = read(
  '/nomall/Message/getMessage',
  'agent_id page pagesize=10',
  shaped(inData(form<{ list: unknown; total_count: number; dispose_count: number }>()), found => ({
    rows: recordsOf<MessageRecord>(found.list).map(messageOf),
    count: Number(found.total_count) || 0,
    untreated: Number(found.dispose_count) || 0,
  })),
)
/** Marks system messages as processed. */
export const editSystem = put('/nomall/Message/disposeMessage', 'id')
/** `mess_json` is the JSON of the notification settings, which the profile returns as `agent_message`. */
export const msgSetting = put('/nomall/message/message_set', 'agent_id mess_json')

/** A contact for customers, assigned to machines. */
export interface CustomerServiceRecord {
  customer_id: Id
  customer_title: string
  customer_mobile: string
  customer_pic: string
  customer_qr: string
  customer_remark: string
  /** Service hours in eight digits: 08301800 means 8:30 to 18:00. */
  customer_time: string
  /** Number of machines. */
  count?: number
}
export const getServiceList = read(
  '/nomall/machine/machine_customer_list',
  'agent_id',
  list<CustomerServiceRecord>('customer_time'),
)
/** `customer_id` 0 creates a contact. */
export const changeService = post(
  '/nomall/machine/machine_customer_create',
  'agent_id customer_id customer_title customer_mobile customer_pic customer_qr customer_remark customer_time',
)
export const delService = post('/nomall/machine/machine_customer_del', 'customer_id')
/** Replaces a contact's machines. `machine_id` joins their ids by commas, or is -1 for none. */
export const allocateServiceMachine = put('/nomall/machine/machine_customer_join', 'customer_id machine_id')

export interface ComplaintRecord {
  id: Id
  /** 0 machine, 1 order, 2 mini-program. */
  type: number
  /** 0 untreated, 1 handled, 2 ignored. */
  state: number
  member_id: Id
  member_name: string
  avatar: string
  mobile: string
  content: string
  target: string
  /** The solution. */
  detail: string
  create_date: string
}
/** `style`: 0 all, 1 untreated. Pass both `begin_time` and `end_time`, or neither. */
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
  account_num: number
  create_date: string
  role_avatar?: string
}
export const getRoleListNew = read('/new_admin/role/list', 'page keyword state', list<RoleRecord>())
/** `rule_id` joins the ids of the role's rights. Some servers send no other field. */
export const getRoleInfo = read(
  '/new_admin/role/info',
  'id',
  shaped(one<Partial<RoleRecord> & { rule_id?: Joined | number | number[] | null }>(), ({ rule_id, ...role }) => {
    if (rule_id === undefined) return undefined
    const ids = isNothing(rule_id) || Number(rule_id) === 0 ? '' : String(rule_id)
    return ids.split(',').some(id => isNaN(Number(id))) ? undefined : { ...role, rule_id: ids }
  }),
)
export const createRoleNew = post('/new_admin/role/create', 'title state rule_id agent_id')
export const updateRoleNew = put('/new_admin/role/update', 'title state rule_id id')
export const roleStart = put('/new_admin/role/start', 'id')
export const roleStop = put('/new_admin/role/stop', 'id')
export const roleDel = post('/new_admin/role/cope', 'id')
/** The ids of the accounts with this role. */
export const getRoleAccountList = read(
  '/new_admin/role/account_list',
  'id',
  shaped(list<{ id: Id; is_selected?: unknown }>({ id: needed }), accounts =>
    accounts.filter(({ is_selected }) => is_selected && is_selected !== '0').map(({ id }) => id),
  ),
)
/** Gives the role to these accounts. Some servers also take it from all other accounts. */
export const roleBindAccount = put('/new_admin/role/bind', 'id bind_id')
/** Assigns a role to accounts. An empty `role_id` takes their role away. */
export const bindAccountNum = put('/nomall/account/account_role', 'agent_id role_id account_id')

interface SubAccount {
  /** The sign-in name. */
  username: string
  nickname: string
  avatar: string
  mobile: string
  email: string
  /** 1 enabled, 2 disabled. */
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
