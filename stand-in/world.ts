import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { isRecord } from '../src/domain/records'
import type { Account } from './answer'
import { accountRecords, newSingles, renewals, withdrawals, type Share, type Singles } from './records/account'
import { administrationRecords, complaints, reminders, roles, subAccounts } from './records/administration'
import { drinks, planRecords, plans, type Drink } from './records/drinks'
import { categories, goods, goodsRecords, tags } from './records/goods'
import { lanes, type Lane } from './records/lanes'
import { clerks, contacts, fleetRecords, groups, machines, places, restockOrders } from './records/machines'
import { activities, adverts, coupons, marketingRecords, materials, pushes } from './records/marketing'
import * as people from './records/members'
import { pickupCodeRecords, pickupCodes } from './records/pickupCodes'
import { orders, type Order } from './records/sales'
import type { Settings } from './records/settings'
import { templateRecords, templates } from './records/templates'
import type { RecordOf, Row } from './table'

const { members, levels, adjustments, rechargePlans, memberCards, recharges } = people

/** `World` holds the records of each table under the same name. */
export const tables = {
  machines,
  places,
  groups,
  clerks,
  contacts,
  restockOrders,
  templates,
  goods,
  cloudGoods: goods,
  categories,
  tags,
  plans,
  orders,
  members,
  levels,
  adjustments,
  rechargePlans,
  memberCards,
  recharges,
  pickupCodes,
  coupons,
  activities,
  adverts,
  pushes,
  materials,
  withdrawals,
  renewals,
  roles,
  subAccounts,
  complaints,
  reminders,
}
type Tables = { [Name in keyof typeof tables]: RecordOf<(typeof tables)[Name]>[] }

/** The structure of a value: its field names and types. */
export const structureOf = (value: unknown): unknown =>
  isRecord(value)
    ? Object.entries(value).map(([name, field]) => [name, structureOf(field)])
    : Array.isArray(value)
      ? value.map(structureOf)
      : typeof value
const blanks = Object.values({ ...tables, lanes, drinks }).map(({ blank }) => blank)
const form = bytesToHex(md5(utf8ToBytes(JSON.stringify(structureOf([...blanks, newSingles()])))))

/** Everything that the stand-in remembers, as plain JSON data. */
export interface World extends Omit<Tables, 'orders'> {
  /** A hash of the records' structure. Saved records with another structure are discarded. */
  form: string
  accounts: Account[]
  /** User names by token. */
  tokens: Record<string, string>
  /** Uploaded files by path. A `FileStore` holds their bytes. */
  files: Record<string, { type: string; size: number }>
  /** By machine code. */
  settings: Record<string, Settings>
  /** Lanes and drinks by machine, contents by plan. Created on first use. */
  lanes: Record<number, Lane[]>
  drinks: Record<number, Drink[]>
  planContents: Record<number, { lanes: Row[]; drinks: Row[] }>
  /** All orders until the time `soldUntil`, in ms. Created on first use. */
  orders?: Order[]
  soldUntil?: number
  /** By operator id. */
  singles: Record<number, Singles>
  refundLimit: number
  shares: Share[]
  communities: ReturnType<typeof accountRecords>['communities']
  nextId: number
}

export const menuIdsOfClerk = [8, 9, 10, 12, 142]

export const accountOf = (username: string, password: string, record: Partial<Account['record']> = {}): Account => ({
  password,
  record: {
    agent_id: 7,
    staff_id: 0,
    identity: 1,
    account_id: 0,
    account_level: 1,
    rule_id: 0,
    show_title_set: 1,
    username,
    ...record,
  },
})

/** An operator with some weeks of history. `machines` may be thousands, for measuring speed. */
export function makeWorld({ machines: count }: { machines?: number } = {}): World {
  const fleet = fleetRecords(count)
  const library = goodsRecords()
  const customers = people.firstMembers()
  return {
    form,
    accounts: [
      accountOf('demo', 'secret1'),
      accountOf('clerk', 'refill1', {
        identity: 2,
        staff_id: 31,
        account_id: 31,
        account_level: 2,
        rule_id: menuIdsOfClerk,
      }),
      accountOf('office', 'desk123', { account_id: 12, account_level: 2, rule_id: [1, 2, 3, 8, 9, 10, 95, 116, 117] }),
      accountOf('guest', 'guest12', { account_id: 13, account_level: 2, rule_id: 0 }),
      // Operators with the same machines, at other stages of their payment registration.
      accountOf('newcomer', 'secret1', { agent_id: 8 }),
      accountOf('aggregated', 'secret1', { agent_id: 9 }),
      accountOf('tw', 'secret1', { agent_id: 10 }),
      accountOf('second', 'secret1', { agent_id: 11 }),
      accountOf('applicant', 'secret1', { agent_id: 12 }),
    ],
    tokens: {},
    files: {},
    settings: { '860921168': { has_game: 1 } },
    lanes: {},
    drinks: {},
    planContents: {},
    ...fleet,
    ...library,
    ...planRecords(),
    ...templateRecords(fleet.machines),
    ...people.memberRecords(fleet.machines, customers),
    ...pickupCodeRecords(fleet.machines),
    ...marketingRecords(fleet.machines),
    ...administrationRecords(fleet.machines, customers),
    ...accountRecords(fleet.machines),
    nextId: 100_000,
  }
}
