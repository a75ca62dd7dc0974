/*
 * Supplies the starting data for administration: roles, sub-accounts, complaints and reminders.
 * The tables hold the defaults, and `administrationRecords` passes them just the fields that
 * differ. The lists depend on each other through ids: sub-accounts name a role, complaints copy
 * details from members and machines, and reminders pick machines by their condition. So machines
 * and members have to exist before the call, and fewer of them give shorter lists.
 */
import { dayFromNow, timeAgo } from '../clock'
import { table } from '../table'
import type { Machine } from './machines'
import type { Member } from './members'

/** `state`: 1 in use, 2 stopped; `rule_id`: the ids of the granted permissions, joined by commas. */
export const roles = table('id', {
  id: 0,
  title: '',
  state: 1,
  rule_id: '',
  role_avatar: '',
  create_date: '',
})

/** `state`: 1 in use, 2 stopped. */
export const subAccounts = table('id', {
  id: 0,
  username: '',
  nickname: '',
  avatar: '',
  mobile: '',
  email: '',
  state: 1,
  role_id: 0,
})

/** `type`: 0 machine, 1 order, 2 mini-program; `state`: 0 untreated, 1 processed, 2 ignored. */
export const complaints = table('id', {
  id: 0,
  type: 0,
  state: 0,
  member_id: 0,
  member_name: '',
  avatar: '',
  mobile: '',
  content: '',
  target: '',
  detail: '',
  create_date: '',
})

/**
 * `kind`: 1 revenue of a day, 2 short stock, 3 fault, 4 system; `state`: 1 new, 2 processed. `type` of a system message: 1 request
 * to lead a community, 2 recommended goods, 3 app upgrade, 4 firmware upgrade, 5 server upgrade.
 */
export const reminders = table('id', {
  id: 0,
  kind: 1,
  state: 1,
  time: '',
  machine_id: 0,
  type: 0,
  title: '',
  name: '',
  content: '',
  detail: '',
})

/** System messages from communities. In some, `detail` is JSON. */
const fromCommunity = [
  {
    type: 1,
    title: 'Wants to lead a community',
    detail: JSON.stringify({
      apply_name: 'Hannah Lin',
      apply_phone: '13700007001',
      apply_wx: 'hannah',
      apply_community: 'Riverside Gardens',
      community_address: '88 Riverside Road',
      occupation: 'Property manager',
      introducer_name: '',
      introducer_phone: '',
      apply_explain: '1200 households, and there is room in the lobby',
      apply_time: '2026-01-02',
    }),
  },
  { type: 1, name: 'Oscar Sun', content: '13700007002', detail: '5 Science Park Road, building B' },
  {
    type: 2,
    title: 'Recommends a product',
    detail: JSON.stringify({
      recommend_name: 'Mina Zhou',
      recommend_phone: '13700007003',
      goods_detail: 'Low-sugar oolong tea 500 ml, could sell for 4.50',
    }),
  },
]

/**
 * Goes to role 11, whereas role 12 gets '1,2,3' and role 13 the rights of inspectors. Split such a
 * string at the commas before looking for an id: a plain text search for 1 would also hit 10,
 * 95,116 or 117.
 */
const rightsOfOffice = '1,2,3,8,9,10,95,116,117'
/** The app doesn't know 900, a permission of the platform's web panel. */
const rightsOfInspectors = '8,9,10,900'
/**
 * The nicknames of the 43 generated sub-accounts cycle through this list by `n % 10`, so its
 * length has to stay ten: an eleventh name would go unused, and a missing one would show as
 * “undefined”. From `n` 10 on, a number keeps repeated names apart: `n` 10 gives the first name
 * with 1, `n` 11 the second name with 2.
 */
const staff = [
  'Emma Wang',
  'Liam Li',
  'Mia Zhang',
  'Jane Liu',
  'Owen Chen',
  'Yara Yang',
  'Zoe Zhao',
  '欧阳建国',
  'Анна Смирнова',
  'Ploy',
]

/**
 * Each group of reminders has its own range of ids: revenue 1 to 25, stock from 101, faults from
 * 201, community messages from 301 and other system messages from 321. The limits of 30 machines
 * keep the groups from running into each other. Faults set no `state` and stay new by default. For
 * complaints, `|| 1` avoids a remainder by zero: without machines the index is 0 and `?.` leaves
 * `target` undefined. The first five are untreated; after them, even `n` is processed with a reply
 * and odd `n` is ignored without one.
 */
export const administrationRecords = (machines: Machine[], members: Member[]) => ({
  roles: ['Store manager', 'Accounting', 'Inspector (external, looks only)'].map((title, n) =>
    roles.make({
      id: n + 11,
      title,
      state: n === 1 ? 2 : 1,
      rule_id: [rightsOfOffice, '1,2,3', rightsOfInspectors][n],
      create_date: timeAgo(90_000 + n * 3000),
    }),
  ),
  subAccounts: [
    subAccounts.make({
      id: 12,
      username: 'office',
      nickname: 'Lily at the front desk',
      mobile: '13600136000',
      email: 'office@example.com',
      avatar: '/pictures/members/12.svg',
      role_id: 11,
    }),
    subAccounts.make({ id: 13, username: 'guest', nickname: '' }),
    ...Array.from({ length: 43 }, (_, n) =>
      subAccounts.make({
        id: n + 14,
        username: `staff${n + 14}`,
        nickname: `${staff[n % 10]}${n > 9 ? ` ${Math.ceil(n / 10)}` : ''}`,
        mobile: String(13500000000 + n * 7919),
        email: n % 4 ? `staff${n + 14}@example.com` : '',
        avatar: `/pictures/members/${n + 14}.svg`,
        state: n % 9 ? 1 : 2,
        role_id: n % 3 ? 11 : 13,
      }),
    ),
  ],
  complaints: members.slice(0, 24).map(({ user_id, name, mobile }, n) =>
    complaints.make({
      id: n + 1,
      type: n % 3,
      state: n < 5 ? 0 : 1 + (n % 2),
      member_id: user_id,
      member_name: name,
      mobile,
      content: [
        'I paid, but nothing came out',
        'The drink was warm',
        'The mini-program doesn’t open my coupons: it says “network error” however often I tap. Please help soon',
      ][n % 3],
      target: machines[n % (machines.length || 1)]?.machine_code,
      detail: n < 5 || n % 2 ? '' : 'Refunded, with an apology',
      create_date: timeAgo(70 + n * 800),
    }),
  ),
  reminders: [
    ...Array.from({ length: 25 }, (_, n) =>
      reminders.make({ id: n + 1, kind: 1, state: n < 3 ? 1 : 2, time: dayFromNow(-n - 1) }),
    ),
    ...machines
      .filter(machine => !machine.machine_is_warn)
      .slice(0, 30)
      .map(({ machine_id }, n) =>
        reminders.make({
          id: 101 + n,
          kind: 2,
          state: n < 4 ? 1 : 2,
          machine_id,
          name: '04,13',
          time: timeAgo(50 + n * 400),
        }),
      ),
    ...machines
      .filter(machine => machine.machine_off_state === 1)
      .slice(0, 30)
      .map(({ machine_id }, n) =>
        reminders.make({
          id: 201 + n,
          kind: 3,
          machine_id,
          name: 'E07',
          content: 'Offline for more than 30 minutes',
          time: timeAgo(35 + n * 90),
        }),
      ),
    // The system messages fill exactly one page of 20.
    ...fromCommunity.map((given, n) =>
      reminders.make({ id: 301 + n, kind: 4, time: timeAgo(100 + n * 300), ...given }),
    ),
    ...Array.from({ length: 20 - fromCommunity.length }, (_, n) =>
      reminders.make({
        id: 321 + n,
        kind: 4,
        state: n < 2 ? 1 : 2,
        type: 3 + (n % 3),
        name: ['App update', 'Firmware update', 'Server maintenance'][n % 3],
        content: 'This Saturday from 2:00 to 4:00. Please don’t control any machine remotely meanwhile.',
        time: timeAgo(2000 + n * 4000),
      }),
    ),
  ],
})
