/*
 * Answers requests about machines: listing, editing and binding them, assigning them to groups,
 * places, contacts and networks, and keeping their settings. The handlers change the shared
 * `world` directly, so later answers show the change. Requests to `/dev` pass through a second
 * table, `gateway`, which picks a handler by `req_type` and refuses unknown types. A machine holds
 * one id for each kind of assignment, with 0 for none, so it can't be in two groups at once.
 * Settings live apart from the machines, in `world.settings` by `machine_code`.
 */
import { sameId } from '../../src/domain/records'
import { matchesSearch } from '../../src/domain/search'
import { ids, list, ok, page, refuse, type Answers } from '../answer'
import { drinkGateway } from './drinks'
import { lanesToRead } from './lanes'
import { one, remove, save, whole } from '../general'
import { aMachine, machines, type Machine } from '../records/machines'
import { settingsFrom, settingsOf } from '../records/settings'
import { knownFields } from '../table'
import type { World } from '../world'

/**
 * Gives an empty title for a machine whose group id matches no group, such as 0.
 */
const titleOf = (rows: { group_id: number; group_title: string }[], id: number) =>
  rows.find(row => row.group_id === id)?.group_title ?? ''

/** A machine with the field names of the newer path, `/new_admin/machine/device_list`. */
function newer(machine: Machine, { groups }: World) {
  // Takes the four older names out of `others`, so that those values appear only under their newer
  // names.
  const { machine_has_type, machine_has_dev, machine_off_state, machine_has_screen, ...others } = machine
  return {
    ...others,
    machine_type: machine_has_type,
    machine_dev: machine_has_dev,
    off_state: machine_off_state,
    machine_screen: machine_has_screen,
    group_name: titleOf(groups, machine.machine_group_id),
  }
}

/** A clerk's machines, or all if no clerk has this id. */
function machinesOf({ machines, clerks }: World, staff_id: unknown): Machine[] {
  const clerk = clerks.find(one => sameId(one.staff_id, staff_id))
  if (!clerk) return machines
  // A set keeps the lookup cheap when there are thousands of machines.
  const own = new Set(ids(clerk.machine_id))
  return machines.filter(machine => own.has(machine.machine_id))
}

/** Assigns a group, place or contact to the selected machines, and to no others. `sent`: the request's field with its id. */
const join =
  (field: 'machine_group_id' | 'machine_place_id' | 'machine_customer_id', sent: string): Answers[string] =>
  ({ fields, world }) => {
    // The request lists the full membership. If place 5 has machines 1 and 2 and the request names
    // 2 and 3, machine 1 goes back to 0 while 2 and 3 get 5. Machines assigned elsewhere and not
    // named stay untouched.
    const chosen = new Set(ids(fields.machine_id))
    const id = Number(fields[sent])
    for (const machine of world.machines)
      if (chosen.has(machine.machine_id)) machine[field] = id
      else if (machine[field] === id) machine[field] = 0
    return ok()
  }

/** Deletes a group, place or contact, and removes it from its machines. */
const dissolve =
  (name: 'groups' | 'places' | 'contacts', field: Parameters<typeof join>[0], sent: string): Answers[string] =>
  context => {
    // With no machine chosen, `join` only resets those that have this id. It works on a copy of
    // the fields, so `remove` below still gets the request as sent. The reply of `join` is
    // dropped; the caller gets that of `remove`.
    void join(field, sent)({ ...context, fields: { ...context.fields, machine_id: '-1' } }) // -1: no machine
    return remove(name)(context)
  }

/** The answers at the path `/dev`, by `req_type`. */
const gateway: Answers = {
  ...drinkGateway,
  get_machine_set: ({ fields, world }) => list(settingsOf(world, fields.code)),
  gen_machine_set({ fields, world }) {
    // One request can set many machines: `code_list` holds codes joined by commas, and `code` is
    // used only without it. Spreading the earlier settings first keeps those that this request
    // doesn't replace.
    for (const code of (fields.code_list ?? fields.code ?? '').split(','))
      world.settings[code] = { ...world.settings[code], ...settingsFrom(fields) }
    return ok()
  },
  get_terminal_set({ fields, world }) {
    const machine = world.machines.find(one => one.machine_code === fields.code)
    if (!machine) return refuse('This machine doesn’t exist')
    // Only the value 1 counts as having a screen; it decides both `pay_type` and `rep_type`.
    const screen = machine.machine_has_screen === 1
    return list({
      pay_type: screen ? '1,2,3,4,5,6,9' : '1',
      rep_type: screen ? 1 : 0,
      machine_has_lock: [2, 6].includes(machine.machine_has_type) ? 1 : 0,
    })
  },
  // The same settings as for `get_machine_set`, but wrapped by `ok` instead of `list`.
  init: ({ fields, world }) => ok(settingsOf(world, fields.code)),
}

export const machineAnswers: Answers = {
  /** `wx_os` 1: all machines of the operator. Otherwise `agent_id` is a clerk's `staff_id`. */
  '/nomall/wx/get_machine'({ fields, world }) {
    // An `agent_id` that belongs to no clerk also gives all machines, by the rule in `machinesOf`.
    const rows = fields.wx_os === '1' ? world.machines : machinesOf(world, fields.agent_id)
    return rows.length ? list(rows) : refuse('No machines')
  },
  '/new_admin/machine/device_list'(context) {
    const { keyword = '', machine_id, machine_type, machine_group, machine_state = '0' } = context.fields
    // Each condition is skipped when its field is missing or empty; for `machine_state`, '0' means
    // any state. The keyword may match the title or the code. An account without a matching clerk
    // searches all machines.
    const rows = machinesOf(context.world, context.account?.record.staff_id).filter(
      machine =>
        (matchesSearch(machine.machine_title, keyword) || matchesSearch(machine.machine_code, keyword)) &&
        (!machine_id || sameId(machine.machine_id, machine_id)) &&
        (!machine_type || sameId(machine.machine_has_type, machine_type)) &&
        (!machine_group || sameId(machine.machine_group_id, machine_group)) &&
        (machine_state === '0' || sameId(machine.machine_off_state, machine_state)),
    )
    // `count` is taken before paging, so the app learns how many machines match in all. Only the
    // rows of the requested page are converted.
    return list(
      page(rows, context).map(machine => newer(machine, context.world)),
      { count: rows.length },
    )
  },
  '/nomall/goods/goods_machine': whole('machines', {
    // Runs for every machine, so it reads the lanes without storing them.
    keep: (machine, { fields, world }) =>
      lanesToRead(world, machine).some(lane => sameId(lane.goods_master_id, fields.goods_id)),
  }),
  '/nomall/channel/self_list': whole('machines', { keep: machine => machine.machine_has_type === 2 }),
  '/nomall/wx/get_type': ({ world }) =>
    list([...new Set(world.machines.map(machine => machine.machine_has_type))].map(type => ({ type, y: [] }))),

  '/nomall/machine/machine_select': one('machines', 'machine_id', (machine, { materials }) => ({
    ...machine,
    machine_scan_url: materials.find(one => one.source_id === machine.machine_scan_pic)?.source_path ?? '',
  })),
  '/nomall/machine/machine_edit'({ fields, world }) {
    // `machine_id` may list several machines. Taking it out keeps that list from being written
    // over the id of each changed machine.
    const { machine_id, ...sent } = fields
    const chosen = ids(machine_id)
    // Worked out once from the blank machine's fields and then applied to all chosen machines
    // alike.
    const changes = knownFields(machines.blank, sent)
    const rows = world.machines.filter(machine => chosen.includes(machine.machine_id))
    for (const machine of rows) Object.assign(machine, changes)
    return rows.length ? ok() : refuse('This machine doesn’t exist')
  },
  '/nomall/template/machine_bind'({ fields, world }) {
    const code = fields.code ?? ''
    if (!/^\d{9}$/.test(code)) return refuse('This machine doesn’t exist')
    // Binding a known code again succeeds without adding a second machine. A new one goes to the
    // front, with its code as the title until it is edited.
    if (!world.machines.some(machine => machine.machine_code === code))
      world.machines.unshift(aMachine({ machine_id: world.nextId++, machine_code: code, machine_title: code }))
    return ok()
  },

  '/nomall/machine/machine_place_list': whole('places'),
  '/nomall/machine/machine_place_create': save('places'),
  '/nomall/machine/machine_place_del': dissolve('places', 'machine_place_id', 'place_id'),
  '/nomall/machine/machine_place_join': join('machine_place_id', 'place_id'),
  '/nomall/machine/machine_group_list': whole('groups', {
    // Counted on each request, so it can't drift from the machines' own `machine_group_id`.
    view: (group, { machines }) => ({
      ...group,
      count: machines.filter(machine => machine.machine_group_id === group.group_id).length,
    }),
  }),
  '/nomall/machine/machine_group_create': save('groups'),
  '/nomall/machine/machine_group_del': dissolve('groups', 'machine_group_id', 'group_id'),
  '/nomall/machine/machine_group_join': join('machine_group_id', 'group_id'),
  '/nomall/machine/machine_customer_list': whole('contacts', {
    // Counted from the machines, like the groups above.
    view: (contact, { machines }) => ({
      ...contact,
      count: machines.filter(machine => machine.machine_customer_id === contact.customer_id).length,
    }),
  }),
  '/nomall/machine/machine_customer_create': save('contacts'),
  '/nomall/machine/machine_customer_del': dissolve('contacts', 'machine_customer_id', 'customer_id'),
  '/nomall/machine/machine_customer_join': join('machine_customer_id', 'customer_id'),
  '/nomall/network/networkMachineSave'({ fields, world }) {
    // `detail` is JSON such as [{"machine_id": 43}] and lists the network's full membership.
    // Without it, no machine is chosen, and all machines of this network are released.
    const chosen = (JSON.parse(fields.detail ?? '[]') as { machine_id: number }[]).map(one => one.machine_id)
    const id = Number(fields.network_id)
    for (const machine of world.machines)
      if (chosen.some(one => sameId(one, machine.machine_id))) machine.network_id = id
      else if (machine.network_id === id) machine.network_id = 0
    return ok()
  },

  '/dev': context =>
    gateway[context.fields.req_type ?? '']?.(context) ?? refuse(`the gateway does not know ${context.fields.req_type}`),
  '/up': () => ok(),
  '/nomall/car/openCar': () => ok(),
  '/nomall/game/set'({ fields, world }) {
    const machine = world.machines.find(one => sameId(one.machine_id, fields.machine_id))
    if (!machine) return refuse('This machine doesn’t exist')
    // Fields that the request leaves out become '0', so a partial request resets the other game
    // settings.
    const { game_total = '0', game_set = '0', game_price = '0', game_pay = '0' } = fields
    // `??=` stores an empty record on first use, so that the assignment changes the stored
    // settings and not a passing object. Settings with other names are kept.
    Object.assign((world.settings[machine.machine_code] ??= {}), {
      machine_game_total: game_total,
      machine_game_set: game_set,
      machine_game_price: game_price,
      machine_game_pay: game_pay,
    })
    return ok()
  },
  '/new_admin/machine/progress_list': ({ fields, world }) =>
    list(
      world.machines.find(machine => machine.machine_code === fields.machine_code)?.machine_progress.split(',') ?? [],
    ),
  '/new_admin/machine/progress_save'({ fields, world }) {
    const machine = world.machines.find(one => one.machine_code === fields.machine_code)
    if (!machine) return refuse('This machine doesn’t exist')
    // Kept as one text joined by commas, which `progress_list` splits again. The new text replaces
    // the old list as a whole.
    machine.machine_progress = fields.machine_progress ?? ''
    return ok()
  },
}
