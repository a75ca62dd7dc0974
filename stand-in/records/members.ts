/*
 * Builds members and the records of their money: levels, manual adjustments, recharge plans,
 * member cards and recharges. `firstMembers` makes the members, and `memberRecords` takes such a
 * list together with the machines and derives the rest. The ids tie them together, so the
 * adjustments, for instance, assume that 5002 is among the members.
 */
import { dayFromNow, timeAgo } from '../clock'
import { table, type RecordOf } from '../table'

export const members = table(
  'user_id',
  {
    user_id: 0,
    /** 1 normal, 2 on the blacklist. */
    state: 1,
    name: '',
    login_nickname: '',
    avatar: '',
    login_avatar: '',
    mobile: '',
    balance: 0,
    balance_gold: 0,
    integral: 0,
    member_poeple: 0,
    /** The member who has invited this one. */
    sp_member_id: 0,
    pay_money_total: 0,
    level_id: 0,
    level_end: '0000-00-00',
    member_card_num: 0,
    create_date: '',
    blacklist_reason: '',
    /** Payment by password and by IC card: 1 on, 2 off. */
    on_off: 2,
    password: '',
    ic_on_off: 2,
    ic_card: '',
  },
  id => ({ name: `Member ${id}` }),
)
export type Member = RecordOf<typeof members>
export const aMember = members.make

/**
 * A member's `level_id` is 0 without a level. The ids made by `memberRecords` therefore begin at
 * 1.
 */
export const levels = table('level_id', { level_id: 0, level_name: '' })
export const aLevel = levels.make

/** Manual changes to a member. `type`: 1 level, 2 balance. */
export const adjustments = table('log_id', {
  log_id: 0,
  user_id: 0,
  type: 2,
  log_time: '',
  log_before: '',
  log_after: '',
  log_time_before: '',
  log_time_after: '',
  log_remark: '',
})

/** A recharge plan or a member card. `recharge_state`: 1 on, 2 paused, -1 deleted. */
const plan = {
  recharge_id: 0,
  recharge_title: '',
  recharge_money: 0,
  recharge_free: 0,
  recharge_state: 1,
  /** The level that the buyer gets. */
  recharge_level_id: 0,
  recharge_coupon_id: '',
  recharge_coupon: '',
  recharge_buy_people: 0,
  recharge_time: '',
}
/**
 * Plans and cards share the fields and the key of `plan` but live in separate tables.
 * `memberRecords` numbers plans from 1 and cards from 11, so their ids don't overlap either.
 */
export const rechargePlans = table('recharge_id', plan)
export const aRechargePlan = rechargePlans.make
export const memberCards = table('recharge_id', plan)

/**
 * The order number is derived from the id, padded to ten digits: recharge 7 gets "CZ0000000007".
 */
export const recharges = table(
  'id',
  {
    id: 0,
    out: '',
    time: '',
    user_id: 0,
    recharge_id: 1,
    machine_id: 0,
    title: '',
    money: 50,
    free: 5,
    pay_type: 12,
    pay_method: 'Scan to pay',
    free_coupon: 0,
    tg_nickname: '',
    tg_free_coupon: 0,
  },
  id => ({ out: `CZ${String(id).padStart(10, '0')}` }),
)

/**
 * The first twelve members take these as they are, so the third has no name. Later ones reuse the
 * first nine with their number: n = 12 is "David Zhang 12", and n = 20 meets the empty name and
 * becomes "Member 20".
 */
const names = [
  'Grace Chen',
  'Leo Liu',
  '',
  'David Zhang',
  'María José',
  '“Cat on a night run” 🐈',
  'Simon Huang',
  'Tina Zhou',
  'Ray Wu',
  'สมชาย ใจดี',
  '郑爽朗',
  'Анна Константинопольская',
]

/**
 * Inviters are worked out from the position. For n = 7 it is 5005 + 7 - 2 = 5010, the member at n
 * = 9, who counts four invitations. The last member, n = 95, would point to 5100, which doesn't
 * exist, so the condition `n < 95` leaves him without one.
 */
export const firstMembers = () =>
  Array.from({ length: 96 }, (_, n) =>
    aMember({
      user_id: 5001 + n,
      state: n % 8 === 6 ? 2 : 1,
      avatar: n % 3 ? `/pictures/members/${n}.svg` : '',
      name: n < names.length ? names[n]! : `${names[n % 9] || 'Member'} ${n}`,
      mobile: n % 6 === 2 ? '' : String(13700000000 + n * 7919),
      balance: ((n * 37) % 300) + (n % 2) / 2,
      balance_gold: (n * 11) % 40,
      integral: (n * 53) % 900,
      // Every fifth member has invited the four before him in the list.
      member_poeple: n % 5 === 4 ? 4 : 0,
      sp_member_id: n % 5 < 4 && n < 95 ? 5005 + n - (n % 5) : 0,
      pay_money_total: 820 + n * 41.5,
      level_id: n % 4 === 1 ? 1 + (n % 2) : 0,
      member_card_num: n % 3,
      create_date: timeAgo(160_000 + n * 1900), // before his first purchase
      blacklist_reason: n % 8 === 6 ? 'Several false refund requests' : '',
    }),
  )

/**
 * The adjustments run from the newest to the oldest and must lead up to member 5002 as
 * `firstMembers` makes him. The newest balance change goes from 36.5 to 37.5, his balance, and the
 * one before it from 35.5 to 36.5. The newest level change ends with "Gold card", his level 2.
 */
export const memberRecords = (machines: { machine_id: number }[], members: Member[]) => ({
  members,
  levels: ['Silver card', 'Gold card', 'Corporate card (for long-standing business partners only)'].map(
    (level_name, n) => levels.make({ level_id: n + 1, level_name }),
  ),
  adjustments: Array.from({ length: 50 }, (_, n) =>
    adjustments.make({
      log_id: n + 1,
      user_id: 5002,
      type: 1 + (n % 2),
      log_time: timeAgo(3000 * (n + 1)),
      ...(n % 2
        ? { log_before: `${37 - n / 2}`, log_after: `${38 - n / 2}`, log_remark: 'For goods that got stuck' }
        : {
            log_before: n % 4 ? 'Gold card' : '',
            log_after: n % 4 ? '' : 'Gold card',
            log_time_before: dayFromNow(-2 * n),
            log_time_after: n % 4 ? dayFromNow(60 - n) : '0000-00-00',
            log_remark: 'Yearly adjustment',
          }),
    }),
  ),
  rechargePlans: [50, 100, 200, 500].map((money, n) =>
    rechargePlans.make({
      recharge_id: n + 1,
      recharge_title: `Pay ${money}, get ${money + money / 10}`,
      recharge_money: money,
      recharge_free: money / 10,
      recharge_state: n === 3 ? 2 : 1,
      recharge_level_id: n === 2 ? 2 : 0,
      recharge_coupon_id: n === 1 ? '2,1,2' : '',
    }),
  ),
  memberCards: ['Breakfast card', 'Monthly commuter card', 'Summer drinks card'].map((recharge_title, n) =>
    memberCards.make({
      recharge_id: n + 11,
      recharge_title,
      recharge_money: 30 + n * 20,
      recharge_free: 3 + n,
      recharge_state: n === 2 ? 2 : 1,
      recharge_coupon: 'Discount coupon × 2, voucher for 5 × 1',
      recharge_buy_people: 18 - n * 5,
      recharge_time: dayFromNow(-n * 20),
    }),
  ),
  recharges: Array.from({ length: 45 }, (_, n) => {
    // The list must hold at least 40 members, or the destructuring fails. The last five recharges
    // return to the first five members.
    const { user_id, sp_member_id } = members[n % 40]!
    // Only every fourth recharge looks for the inviter. Ids start at 5001, so the 0 of a member
    // without an inviter finds nobody, and the nickname stays empty.
    const promoter = n % 4 ? undefined : members.find(one => one.user_id === sp_member_id)
    // Plan, title, money and bonus all follow `n % 3` and match the first three recharge plans: n
    // = 1 is plan 2, with 100 paid and 10 free. The `|| 1` avoids a remainder by zero when there
    // are no machines.
    return recharges.make({
      id: n + 1,
      time: timeAgo(30 + n * 997),
      user_id,
      recharge_id: 1 + (n % 3),
      machine_id: machines[n % (machines.length || 1)]?.machine_id,
      title: ['Pay 50, get 55', 'Pay 100, get 110', 'Pay 200, get 220'][n % 3],
      money: [50, 100, 200][n % 3],
      free: [5, 10, 20][n % 3],
      tg_nickname: promoter?.name ?? '',
      tg_free_coupon: promoter ? 2 : 0,
    })
  }),
})
