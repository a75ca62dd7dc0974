/*
 * Answers requests about messages, complaints, roles and sub-accounts. Roles and sub-accounts are
 * the source from which sign-ins are derived: an answer first changes `world.roles` or
 * `world.subAccounts`, then `updateSignIn` carries permissions and status over to
 * `world.accounts`. The wrappers around the answers keep this order. They also compare the
 * caller's permissions before and after, and restore the three collections if the caller has
 * gained any.
 */
import { sameId } from '../../src/domain/records'
import { ids, isOperator, list, ok, singlesOf, page, refuse, type Account, type Answers, type Context } from '../answer'
import { timeAgo } from '../clock'
import { change, one, paged, remove, save } from '../general'
import { subAccounts } from '../records/administration'
import { isPaid } from '../records/sales'
import { knownFields } from '../table'
import { accountOf, type World } from '../world'
import { addressOf, ordersOf, sum } from './sales'

type Reminder = World['reminders'][number]

/** A reminder with the field names of its kind: 1 revenue of a day, 2 short stock, 3 fault, 4 system message. */
function reminder({ id, kind, state, time, name, content, ...row }: Reminder, world: World) {
  // `time` holds a day here and selects orders by the beginning of their time. `num` counts the
  // paid orders, while the sums cover all orders of that day.
  if (kind === 1) {
    const sold = ordersOf(world).filter(order => order.time.startsWith(time))
    const num = sold.filter(order => isPaid(order.orders_state)).length
    return { id, state, date: time, num, money: sum(sold, 'pay_money'), profit: sum(sold, 'profit') }
  }
  if (kind === 4) return { ...row, id, state, time, name, content }
  const machine = world.machines.find(one => one.machine_id === row.machine_id)
  // The machine's fields come first, so that the message's own `id`, `state` and `name` win over
  // fields of the same name. Without a machine, `place_title` is empty and `address` undefined.
  const about = {
    ...machine,
    place_title: world.places.find(place => place.place_id === machine?.machine_place_id)?.place_title ?? '',
    address: machine && addressOf(machine),
    problem_handle: kind === 2 ? '请尽快补货' : '请检查网络与电源',
    problem_handle_us: kind === 2 ? 'Please restock soon' : 'Please check network and power',
  }
  // Kinds 2 and 3 share `about` but differ in names: stock messages use plain ones, faults use the
  // prefix `recode_`.
  return kind === 2
    ? { ...about, id, state, time, name, code: machine?.machine_code }
    : {
        ...about,
        recode_id: id,
        recode_state: state,
        recode_create_date: time,
        recode_machine_code: machine?.machine_code,
        recode_code: name,
        recode_reason: content,
      }
}
function reminders(context: Context, kind: string | undefined) {
  const rows = context.world.reminders.filter(row => sameId(row.kind, kind))
  // Counted before paging, so every page reports the same totals. With 45 messages, 12 of them
  // new, page 3 shows the last 5 at the default size but still reports 45 and 12.
  const fresh = rows.filter(row => row.state === 1).length
  const shown = page(rows, context)
  // An empty page is refused even if earlier pages have messages.
  if (!shown.length) return refuse('No more messages')
  return list(
    shown.map(row => reminder(row, context.world)),
    { total: { count: rows.length, count_no: fresh }, total_count: rows.length, dispose_count: fresh },
  )
}

/** Deletes messages of a kind, or marks them as processed. Messages of another kind may have the same ids. */
function changeReminders({ fields, world }: Context, kind: string | undefined) {
  const chosen = ids(fields.id)
  const isMeant = (row: Reminder) => sameId(row.kind, kind) && chosen.includes(row.id)
  const meant = world.reminders.filter(isMeant)
  if (!meant.length) return refuse('These messages don’t exist')
  // Only -1 deletes. Any other status, or none, sets state 2, which `reminders` no longer counts
  // as new.
  if (fields.status === '-1') world.reminders = world.reminders.filter(row => !isMeant(row))
  else for (const row of meant) row.state = 2
  return ok()
}

/** Updates a sub-account's sign-in data in `accounts`. */
function updateSignIn(world: World, id: unknown, password?: string) {
  const row = world.subAccounts.find(account => sameId(account.id, id))
  // The test of `identity` leaves clerks' sign-ins alone, even if an id is the same.
  const old = world.accounts.find(({ record }) => record.identity === 1 && sameId(record.account_id, id))
  // The sub-account has been deleted, so its sign-in goes too. If there was none, the filter
  // removes nothing.
  if (!row) {
    world.accounts = world.accounts.filter(account => account !== old)
    return
  }
  // A role that has been stopped counts as no role, so its accounts lose their permissions but can
  // still sign in.
  const role = world.roles.find(role => role.id === row.role_id && role.state === 1)
  // The role stores its permissions as a text: '3,7' becomes [3, 7]. An empty text gives 0, which
  // means no permissions for a sub-account.
  const rule_id = role?.rule_id ? ids(role.rule_id) : 0
  const account = old ?? accountOf(row.username, '', { account_id: row.id, account_level: 2 })
  if (!old) world.accounts.push(account)
  // The sign-in is changed in place, so whoever holds this object sees the new permissions at
  // once. `refuseOwnRaise` relies on that. The array itself is replaced, not changed.
  account.record.rule_id = rule_id
  account.stopped = row.state !== 1
  if (password) account.password = password
}
/**
 * Turns 0 into an empty list. That is right for sub-accounts and clerks, but for the operator's
 * own account 0 means everything, so `refuseOwnRaise` checks `isOperator` as well.
 */
const rightsOf = ({ record: { rule_id } }: Account) => rule_id || []
/** Undoes a change by which an account would raise its own permissions. */
const refuseOwnRaise =
  (answer: Answers[string]): Answers[string] =>
  async context => {
    const { world } = context
    const account = context.account!
    // Has to be a deep copy made before the answer runs: answers change rows in place, and copied
    // arrays alone would still share those rows.
    const before = structuredClone({ roles: world.roles, subAccounts: world.subAccounts, accounts: world.accounts })
    const held = rightsOf(account)
    const reply = await answer(context)
    // Losing permissions is fine, gaining one isn't. With [3, 7] before, a change to [3] stands,
    // while [3, 9] is undone because of the 9.
    if (isOperator(account) || rightsOf(account).every(id => held.includes(id))) return reply
    Object.assign(world, before)
    return refuse('Nobody can give himself more rights than he has')
  }
/** Runs an answer that changes sub-accounts, then updates their sign-ins. `sent`: the request's field with their ids. */
const updatingSignIns = (answer: Answers[string], sent = 'id'): Answers[string] =>
  refuseOwnRaise(async context => {
    const reply = await answer(context)
    // Runs after the answer, since `updateSignIn` reads the changed rows. A deleted sub-account is
    // recognised by its missing row.
    for (const id of ids(context.fields[sent])) updateSignIn(context.world, id)
    return reply
  })
/**
 * `role_name` is empty if the account has no role or its role no longer exists.
 */
const withRole = (account: World['subAccounts'][number], { roles }: World) => ({
  ...account,
  account_role_id: account.role_id,
  role_name: roles.find(role => role.id === account.role_id)?.title ?? '',
})
/** Runs an answer that changes a role, then updates the accounts that have it. */
const updatingPermissions = (answer: Answers[string]): Answers[string] =>
  refuseOwnRaise(async context => {
    const reply = await answer(context)
    // Stopping or editing a role doesn't touch the sub-accounts themselves, so those that have it
    // must be found here and their sign-ins derived again.
    for (const { id, role_id } of context.world.subAccounts)
      if (sameId(role_id, context.fields.id)) updateSignIn(context.world, id)
    return reply
  })

export const administrationAnswers: Answers = {
  '/nomall/message/index': context => reminders(context, context.fields.req_type),
  '/nomall/Message/getMessage': context => reminders(context, '4'),
  '/nomall/message/message_staus': context => changeReminders(context, context.fields.req_type),
  '/nomall/Message/disposeMessage': context => changeReminders(context, '4'),
  '/nomall/message/message_set'(context) {
    singlesOf(context).operator.agent_message = JSON.parse(context.fields.mess_json ?? '{}') as unknown
    return ok()
  },

  '/new_admin/complaint/list': paged('complaints', {
    keep: (row, { fields: { style, begin_time, end_time } }) =>
      (style !== '1' || row.state === 0) &&
      (!begin_time || row.create_date >= begin_time) &&
      (!end_time || row.create_date.slice(0, 10) <= end_time.slice(0, 10)),
  }),
  '/new_admin/complaint/cope': change('complaints', 'id', ({ state, detail = '' }) => ({
    state: Number(state),
    detail,
  })),

  '/new_admin/role/list': paged('roles', {
    keep: (role, { fields }) => !fields.state || sameId(role.state, fields.state),
    view: (role, { subAccounts }) => ({
      ...role,
      account_num: subAccounts.filter(account => account.role_id === role.id).length,
    }),
  }),
  '/new_admin/role/info': one('roles'),
  '/new_admin/role/create'(context) {
    const reply = save('roles')(context)
    // Counts on `save` having put the new role at the front. As nobody has this role yet, no
    // sign-in needs an update.
    context.world.roles[0]!.create_date = timeAgo(0)
    return reply
  },
  '/new_admin/role/update': updatingPermissions(save('roles')),
  '/new_admin/role/start': updatingPermissions(change('roles', 'id', () => ({ state: 1 }))),
  '/new_admin/role/stop': updatingPermissions(change('roles', 'id', () => ({ state: 2 }))),
  '/new_admin/role/cope': context =>
    context.world.subAccounts.some(account => sameId(account.role_id, context.fields.id))
      ? refuse('Somebody still has this role, so it can’t be deleted')
      : remove('roles')(context),
  '/new_admin/role/account_list': ({ fields, world }) =>
    list(
      world.subAccounts.map(account => ({
        ...withRole(account, world),
        is_selected: sameId(account.role_id, fields.id) ? 1 : 0,
      })),
    ),
  '/new_admin/role/bind': refuseOwnRaise(({ fields, world }) => {
    // `bind_id` is the complete list of the role's accounts, not an addition. If accounts 1 and 2
    // have role 5 and '2,3' is sent, account 1 ends with role 0 and account 3 with role 5.
    const chosen = ids(fields.bind_id)
    for (const account of world.subAccounts) {
      if (chosen.includes(account.id)) account.role_id = Number(fields.id)
      else if (sameId(account.role_id, fields.id)) account.role_id = 0
      updateSignIn(world, account.id)
    }
    return ok()
  }),
  '/nomall/account/account_role': updatingSignIns(
    change('subAccounts', 'account_id', ({ role_id }) => ({ role_id: Number(role_id) || 0 })),
    'account_id',
  ),

  '/new_admin/account/list': paged('subAccounts', {
    keep: (account, { fields }) => !fields.state || sameId(account.state, fields.state),
    view: withRole,
  }),
  '/new_admin/account/info': one('subAccounts'),
  '/new_admin/account/role_list': ({ world }) =>
    list(world.roles.map(role => ({ role_id: role.id, role_title: role.title }))),
  '/new_admin/account/create'({ fields, world }) {
    // Checked against all sign-ins, not just sub-accounts, because the name has to be unique among
    // clerks and operators too.
    const taken = world.accounts.some(account => account.record.username === fields.username)
    if (taken || !fields.username) return refuse('This account exists already')
    const id = world.nextId++
    // The new id comes after `knownFields`, so an id in the request has no effect. The row must be
    // stored before `updateSignIn`, which looks it up and creates the sign-in from it.
    world.subAccounts.unshift(subAccounts.make({ ...knownFields(subAccounts.blank, fields), id }))
    updateSignIn(world, id, fields.password)
    return ok()
  },
  '/new_admin/account/update': updatingSignIns(save('subAccounts')),
  '/new_admin/account/stop': updatingSignIns(change('subAccounts', 'id', () => ({ state: 2 }))),
  '/new_admin/account/start': updatingSignIns(change('subAccounts', 'id', () => ({ state: 1 }))),
  '/new_admin/account/cope': updatingSignIns(remove('subAccounts')),
  '/new_admin/account/password'({ fields, world }) {
    if (!fields.password1 || fields.password1 !== fields.password2) return refuse('The passwords differ')
    // Keeps the sub-account's row as it is and sets the password in its sign-in, the place where
    // passwords are compared.
    updateSignIn(world, fields.id, fields.password1)
    return ok()
  },
}
