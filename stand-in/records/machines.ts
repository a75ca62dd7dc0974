import { timeAgo } from '../clock'
import { table, type RecordOf } from '../table'

/**
 * `machineOf` sets a title but no code, so the code comes from the id: machine 43 gets 860921043.
 * The numbers here are also the values of every field that `machineOf` leaves out, such as the two
 * versions.
 */
export const machines = table(
  'machine_id',
  {
    machine_id: 0,
    machine_code: '',
    machine_title: '',
    /** The family (see `src/domain/machineFamilies.ts`), and the model. */
    machine_has_type: 1,
    machine_has_dev: 1,
    /** 1 with a screen, 2 without. */
    machine_has_screen: 1,
    /** 1 offline, 2 online. */
    machine_off_state: 2,
    machine_state: 1,
    /** 1: enough stock. */
    machine_is_warn: 1,
    /** 0: restocking orders are waiting. */
    machine_is_state: 1,
    machine_place_id: 0,
    machine_group_id: 0,
    machine_customer_id: 0,
    machine_show_title: '',
    machine_tax: 0,
    /** The address in use: 1 `machine_address`, reported by the machine; 2 `machine_street`, entered by the operator. */
    machine_has_address: 2,
    machine_address: '',
    machine_street: '',
    machine_lng: '',
    machine_lat: '',
    machine_remark: '',
    machine_temp: '',
    machine_scan_pic: 0,
    machine_version: 'V3.2.1',
    machine_soft_version: '2.8.0',
    /** The price of latte art, and its pictures. */
    stamp_price: 0,
    stamp_pic: '',
    /** Pictures and video of the installation. */
    machine_progress: '',
    /** The community. 0: none. */
    network_id: 0,
  },
  id => ({ machine_code: String(860921000 + id), machine_title: `Machine ${id}` }),
)
/**
 * Derived from the defaults above, so a field added or renamed there changes this type too.
 * `lanesOfMachine` reads the id, family, model and `machine_is_warn` from it.
 */
export type Machine = RecordOf<typeof machines>
export const aMachine = machines.make

export const places = table('place_id', { place_id: 0, place_title: '' })
export const aPlace = places.make
export const groups = table('group_id', { group_id: 0, group_title: '' })
export const aGroup = groups.make

/** `machine_id` holds the ids of the clerk's machines, joined by commas. */
export const clerks = table('staff_id', {
  staff_id: 0,
  staff_title: '',
  staff_name: '',
  staff_mobile: '',
  machine_id: '',
})
export const aClerk = clerks.make

/** People whom customers can call. `customer_time` 09001800: from 9:00 to 18:00. */
export const contacts = table('customer_id', {
  customer_id: 0,
  customer_title: '',
  customer_mobile: '',
  customer_pic: '',
  customer_qr: '',
  customer_remark: '',
  customer_time: '09001800',
})
export const aContact = contacts.make

/** Orders to restock a machine. `rep_state`: 1 untreated, 2 done, 3 in progress, 4 cancelled. */
export const restockOrders = table('rep_id', {
  rep_id: 0,
  machine_id: 0,
  staff_id: 0,
  rep_out: '',
  rep_state: 1,
  rep_update_time: '',
  count: 1,
})
export const aRestockOrder = restockOrders.make

/**
 * `kinds` refers to these by position, and the `group_id` is the position plus 1. Append new
 * titles at the end, since an insertion would move machines to other groups. No entry of `kinds`
 * uses the last group, so it has no machines.
 */
const groupTitles = [
  'East side',
  'West side',
  'Campus',
  'Airport',
  'Downtown',
  'Business park',
  'Riverside New Town and North Station pilot area',
  'To be installed 🚧',
]
/**
 * Positions count here as they do for groups. The last title is empty on purpose of the data:
 * `machineOf` then writes "Old Mill Lane" into the street, as for the greengrocer at place 9.
 */
const placeTitles = [
  'Central Station',
  'University campus',
  'City Hospital',
  'International Airport T2',
  'Sports Center',
  'Galaxy Cinema',
  'Science Park',
  '“Old Dock” arts quarter, covered walkway by the river',
  'Metro line 3',
  '',
]

/** Groups and places are positions in the lists above. In families 1 and 6, model 2 means "without a screen". */
type Kind = [title: string, family: number, model: number, group: number, place: number]
/**
 * The order matters beyond the display. Position 3 gets the id 118 from `firstIds`, and as the
 * first entry of family 5 it is also the machine that `marketingRecords` chooses for recommended
 * drinks. An entry inserted further up shifts ids, shortages, clerks and the `unattended` position
 * of all that follow.
 */
const kinds: Kind[] = [
  ['Central Station 1', 1, 1, 0, 0],
  ['Campus cafeteria coffee', 8, 2144, 2, 1],
  ['Hospital lobby', 2, 7, 1, 2],
  ['Airport T2 departures', 5, 475, 3, 3],
  ['Arena south gate', 3, 20, 1, 4],
  ['Galaxy Cinema', 14, 0, 4, 5],
  ['Science Park building B', 7, 415, 5, 6],
  ['City Hospital 3rd floor', 1, 1, 1, 2],
  ['Central Station 2', 1, 1, 0, 0],
  ['Dockside ice cream “Summer only” 🍦', 3, 15, 6, 7],
  ['Cinema foyer ice cream', 3, 1634, 4, 5],
  ['Swimming pool ice pops', 3, 0, 1, 4],
  ['Station west square', 1, 2, 0, 0],
  ['Library basement', 1, 2, 2, 1],
  ['Science Park salad bar', 2, 6, 5, 6],
  ['Emergency ward corner shop', 2, 9, 1, 2],
  ['Fresh-pressed apple juice', 4, 10, 4, 5],
  ['Fresh-pressed orange juice', 4, 11, 3, 3],
  ['Campus milk tea', 5, 203, 2, 1],
  ['Cafeteria milk tea', 5, 306, 2, 1],
  ['Metro milk tea', 5, 170, 0, 8],
  ['Dockside milk tea', 5, 958, 6, 7],
  ['International Airport T2, milk tea in the arrivals hall beside gate 12 (near the baggage claim)', 5, 1089, 3, 3],
  ['Arena milk tea', 5, 1139, 1, 4],
  ['Cinema milk tea', 5, 1309, 4, 5],
  ['Science Park milk tea', 5, 1302, 5, 6],
  ['Station milk tea', 5, 2044, 0, 0],
  ['Fruit by weight', 6, 1, 5, 6],
  ['Neighborhood greengrocer', 6, 2, 6, 9],
  ['Late shift lunch boxes', 7, 1983, 5, 6],
  ['Hospital coffee', 8, 445, 1, 2],
  ['Library coffee', 8, 512, 2, 1],
  ['Airport coffee', 8, 946, 3, 3],
  ['Airport T2 coffee', 8, 1712, 3, 3],
  ['Cinema coffee', 8, 2148, 4, 5],
  ['Science Park coffee', 8, 2145, 5, 6],
  ['Station coffee', 8, 2194, 0, 0],
  ['Dockside coffee', 8, 2210, 6, 7],
  ['Arena coffee', 8, 221, 1, 4],
  ['Mall kids’ car', 9, 511, 4, 5],
  ['Oven-fresh pizza', 10, 0, 2, 1],
  ['Mix-your-own milk tea', 11, 0, 4, 5],
  ['Frozen yogurt', 12, 0, 5, 6],
  ['Metro noodles', 13, 0, 0, 8],
  ['Cinema fries', 15, 0, 4, 5],
  ['Station burgers', 16, 0, 0, 0],
  ['Fries and soda', 18, 0, 1, 4],
]
/**
 * The family is part of the key because model numbers repeat between families: model 0 occurs in
 * families 3 and 14, among others. In `fleet`, each kind also matches itself, so a count below 2
 * means that it stands alone.
 */
const modelOf = ([, family, model]: Kind) => `${family} ${model}`
/** `kinds`, and a second machine for each model that occurs only once, so that settings can be copied. */
const fleet: Kind[] = [
  ...kinds,
  ...kinds
    .filter(kind => kinds.filter(other => modelOf(other) === modelOf(kind)).length < 2)
    .map(([title, ...others]): Kind => [`${title} 2`, ...others]),
]
/** The ids of the first machines. The others follow in steps of 7. */
const firstIds = [43, 77, 102, 118, 131, 140, 155, 161]

const machineOf = (n: number): Machine => {
  // The remainder keeps the index inside the list, which the `!` relies on. A count above the
  // length of `fleet` therefore starts over with the same kinds.
  const [title, family, model, group, place] = fleet[n % fleet.length]!
  // For these two families the number in `kinds` tells only whether there is a screen. The record
  // gets model 1 in either case, and a 2 ends up in `machine_has_screen`. In other families the
  // number is kept as the model.
  const screened = family === 1 || family === 6
  // 0 in the first pass through `fleet`. In the second pass it is 1, and the title gets "· 2", so
  // that repeated machines can be told apart.
  const round = Math.floor(n / fleet.length)
  // A machine that waits for a clerk is short of goods.
  const awaited = n % 6 === 4
  // Positions 0, 3, 4, 8, 10 and 13 are the first ones that are short. `lanesOfMachine` reads the
  // resulting `machine_is_warn` and runs some lanes low to match.
  const short = awaited || n % 5 === 3 || n === 0
  // Position 7 has the last listed id, 161, and position 8 continues with 161 + 1 * 7 = 168. Every
  // fourth machine, from position 0 on, has no contact; the others use the ids 1 to 3 that
  // `fleetRecords` gives to contacts.
  return aMachine({
    machine_id: firstIds[n] ?? 161 + (n - 7) * 7,
    machine_title: round ? `${title} · ${round + 1}` : title,
    machine_has_type: family,
    machine_has_dev: screened ? 1 : model,
    machine_has_screen: screened && model === 2 ? 2 : 1,
    machine_off_state: [2, 6, 16].includes(n % 23) ? 1 : 2,
    machine_is_warn: short ? 0 : 1,
    machine_is_state: awaited || (short && family === 3) ? 0 : 1,
    machine_group_id: group + 1,
    machine_place_id: place + 1,
    machine_customer_id: n % 4 ? (n % 3) + 1 : 0,
    machine_show_title: n % 3 ? '' : 'Daily Fresh',
    machine_has_address: n % 3 ? 2 : 1,
    machine_address: '188 Harbor Road, Riverside',
    machine_street: n % 3 ? `${placeTitles[place] || 'Old Mill Lane'}, east gate` : '',
    machine_lng: '120.2052',
    machine_lat: '30.2363',
    machine_temp: [10, 15, 18].includes(family) ? '-18' : '',
    machine_tax: n % 7 ? 0 : 6,
    stamp_price: family === 8 && n % 2 ? 1 : 0,
    network_id: family === 2 ? 1 + (n % 2) : 0,
  })
}

/** Only the first clerk can sign in. */
const staff: [id: number, title: string, name: string][] = [
  [31, 'Martin Wang', 'wanglei'],
  [32, 'Nina Li (night shift)', 'lina'],
  [33, '', 'zhao.min'],
]

/** The position of the only machine without a clerk. */
const unattended = 13
/** The clerks take turns, three machines each. */
const serves = (which: number, n: number) => n !== unattended && Math.floor(n / 3) % staff.length === which

export function fleetRecords(count = fleet.length) {
  // `serves` works with positions in this array, for clerks as well as for orders. Filtering or
  // sorting it before those steps would give machines to other clerks.
  const machines = Array.from({ length: count }, (_, n) => machineOf(n))
  // `join()` without an argument puts commas between the ids. The first clerk has positions 0 to
  // 2, then 9 to 11, and so on: "43,77,102,175,182,189,…".
  const clerks = staff.map(([staff_id, staff_title, staff_name], which) =>
    aClerk({
      staff_id,
      staff_title,
      staff_name,
      staff_mobile: `1380013800${which}`,
      machine_id: machines
        .filter((_, n) => serves(which, n))
        .map(machine => machine.machine_id)
        .join(),
    }),
  )
  // Only machines with `machine_is_state` 0 get orders, three each: untreated, in progress and
  // done, from the newest to the oldest. The `rep_id` leaves room for three per position, so
  // position 4 has 13, 14 and 15 and no two machines collide. The unattended machine has state 1,
  // so no order is lost for want of a clerk.
  return {
    machines,
    clerks,
    restockOrders: clerks.flatMap(({ staff_id }, which) =>
      machines.flatMap(({ machine_id, machine_is_state }, n) =>
        !serves(which, n) || machine_is_state === 1
          ? []
          : [1, 3, 2].map((rep_state, age) =>
              aRestockOrder({
                rep_id: n * 3 + age + 1,
                machine_id,
                staff_id,
                rep_out: `BH${machine_id}00${age}`,
                rep_state,
                rep_update_time: timeAgo(40 + n + age * 1500),
                count: 4 + age * 3,
              }),
            ),
      ),
    ),
    groups: groupTitles.map((group_title, n) => aGroup({ group_id: n + 1, group_title })),
    places: placeTitles.map((place_title, n) => aPlace({ place_id: n + 1, place_title })),
    contacts: ['Day support', 'Night support', 'Elena Fernández'].map((customer_title, n) =>
      aContact({
        customer_id: n + 1,
        customer_title,
        customer_mobile: `1390013900${n}`,
        customer_pic: `/pictures/members/${n + 1}.svg`,
        customer_qr: `/pictures/codes/${n + 1}.svg`,
        customer_time: n === 1 ? '18000900' : '09001800',
        customer_remark: n ? '' : 'Also there on public holidays',
      }),
    ),
  }
}
