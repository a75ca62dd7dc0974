/*
 * Answers requests about members, their balances, levels, points, purchases and recharges, the
 * blacklist, and the recharge plans and cards on offer. Answers built with `withMember` look a
 * member up, then let a callback change him in place or build the reply. Lists go through the
 * paging helpers instead. Being stopped and being blacklisted are the same thing in the data,
 * `state` 2, so lifting one lifts the other. A balance or level changed through `log_add` also
 * adds a record to `adjustments`, which `log_list` reads.
 */
import { sameId } from '../../src/domain/records'
import { list, ok, page, refuse, type Answers, type Context } from '../answer'
import { dayFromNow, timeAgo } from '../clock'
import { found, paged, save, whole } from '../general'
import { adjustments, type Member } from '../records/members'
import { knownFields } from '../table'
import type { World } from '../world'
import { orderDetails, ordersOf, sum } from './sales'

/**
 * `uid` counts only if `user_id` is missing altogether; an empty `user_id` is still used for the
 * search.
 */
const memberOf = ({ fields, world }: Context): Member | undefined =>
  world.members.find(one => sameId(one.user_id, fields.user_id ?? fields.uid))
/** A member's `id`. `user_agent/stop` and `user_agent/start` use it instead of `user_id`. */
const listId = ({ user_id }: Pick<Member, 'user_id'>) => user_id + 20_000
/**
 * Finds a member by the id that lists show, computing `listId` for each one: 20007 finds the
 * member whose `user_id` is 7. Passing such an id to `memberOf` would look for the wrong number.
 */
const memberOfRow = ({ fields, world }: Context) => world.members.find(one => sameId(listId(one), fields.id))
/**
 * The name is empty if no level has the member's `level_id`.
 */
const levelOf = (member: Member, { levels }: World) =>
  levels.find(one => one.level_id === member.level_id)?.level_name ?? ''

/** A member as lists return him, without his payment password and IC card. */
const row = ({ password: _, ic_card: __, ...member }: Member, world: World) => ({
  ...member,
  id: listId(member),
  uid: member.user_id,
  card_name: levelOf({ ...member, password: '', ic_card: '' }, world),
  blacklist_uid: member.user_id,
})

/** Describes the vouchers of a member card. */
const vouchersOf = (json = '[]') =>
  (JSON.parse(json) as { detail_type: number; detail_num: number; detail_money: number }[])
    .filter(one => one.detail_num)
    .map(one => `${one.detail_type === 3 ? `voucher for ${one.detail_money}` : 'free voucher'} × ${one.detail_num}`)
    .join(', ')

/** One community's part of a member's points or coins. The first community gets the remainder. */
const partOf = (all: number, which: number, count: number) => {
  // The parts always add up to the whole: 10 among 3 communities gives 4, 3 and 3. Rounding each
  // part by itself would lose the remainder.
  const each = Math.floor(all / count)
  return which ? each : all - each * (count - 1)
}

/** Answers a request about one member. `to` returns the reply's data, if any. */
const withMember =
  (to: (member: Member, context: Context) => object | void, find = memberOf): Answers[string] =>
  context => {
    // `to` runs only for a member who was found, so callbacks needn't check. One that returns
    // nothing gives a reply with empty data. Pass another `find` where the request identifies the
    // member differently.
    const member = find(context)
    return member ? ok(to(member, context) ?? {}) : refuse('This member doesn’t exist')
  }

/** Changes a recharge plan or a member card, unless it was deleted. */
const changePlan =
  (name: 'rechargePlans' | 'memberCards', sent: string, to: (fields: Context['fields']) => number): Answers[string] =>
  context => {
    // Both collections use `recharge_id` as their key, but requests send it under different names,
    // hence `sent`.
    const plan = context.world[name].find(one => sameId(one.recharge_id, context.fields[sent]))
    if (!plan || plan.recharge_state === -1) return refuse('This record doesn’t exist')
    // Deleting only sets the state to -1 and keeps the record. The lists leave such records out,
    // and the check above stops a later request from reviving one.
    plan.recharge_state = to(context.fields)
    return ok()
  }

/**
 * `user_detail` is the one answer here that returns the payment password and the IC card, under
 * `pass`, because `row` takes them out. `stop` and `start` get `memberOfRow` as their finder,
 * since they receive the id from the list.
 */
export const memberAnswers: Answers = {
  '/new_admin/user_agent/list': paged('members', { view: row }),
  '/nomall/coupon/user_detail': withMember((member, { world }) => ({
    list: {
      ...row(member, world),
      card_level_id: member.level_id,
      time: member.level_end === '0000-00-00' ? '无限制' : `${member.create_date.slice(0, 10)},${member.level_end}`,
      integral: world.communities.map(({ network_id, network_title }, n, { length }) => ({
        network_id,
        network_title,
        coin: partOf(member.balance_gold, n, length),
        integral: partOf(member.integral, n, length),
      })),
      pass: {
        on_off: member.on_off,
        password: member.password,
        ic_on_off: member.ic_on_off,
        ic_card: member.ic_card,
      },
    },
  })),
  '/new_admin/user_agent/coupon': ({ world }) =>
    list(
      world.coupons
        .filter(coupon => coupon.received)
        .slice(0, 3)
        .map(coupon => coupon.coupon_title),
    ),
  '/nomall/coupon/saveUserInfo': withMember((member, { fields }) => {
    // The text '0' is truthy, so switching off passes this test; only a missing or empty field
    // leaves the setting alone.
    if (fields.on_off) member.on_off = Number(fields.on_off)
    // The card goes with its switch: a request that sends the switch without a card clears the
    // stored one.
    if (fields.ic_on_off) Object.assign(member, { ic_on_off: Number(fields.ic_on_off), ic_card: fields.ic_card ?? '' })
  }),
  /** Changes a member's balance (`type` 2) or level (1), and logs it. */
  '/nomall/coupon/log_add': withMember((member, { fields, world }) => {
    // The defaults keep missing fields from reaching the log as undefined.
    const { type, log_before = '', log_after = '', log_time_before = '', log_time_after = '', log_remark = '' } = fields
    const level = (id: string) => world.levels.find(one => sameId(one.level_id, id))?.level_name ?? ''
    // Type 2 touches only the balance. Any other type is treated as a level and also sets its end
    // date.
    if (type === '2') Object.assign(member, knownFields({ balance: 0 }, { balance: log_after }))
    else
      Object.assign(
        member,
        knownFields({ level_id: 0, level_end: '' }, { level_id: log_after, level_end: log_time_after }),
      )
    // The newest entry goes first. A level is logged by its name, looked up from the id sent, and
    // an unknown id gives an empty name. The value before the change is the one the request
    // states, not one read from the member, who has already been changed at this point.
    world.adjustments.unshift(
      adjustments.make({
        log_id: world.nextId++,
        user_id: member.user_id,
        type: Number(type),
        log_time: timeAgo(0),
        log_before: type === '2' ? log_before : level(log_before),
        log_after: type === '2' ? log_after : level(log_after),
        log_time_before,
        log_time_after,
        log_remark,
      }),
    )
  }),
  '/nomall/coupon/log_list': paged('adjustments', {
    // Both must match, so balance and level changes are listed separately.
    keep: (log, { fields }) => sameId(log.user_id, fields.user_id) && sameId(log.type, fields.type),
  }),
  /** A member's recharges (`type` 1) or purchases, with his totals. */
  '/nomall/coupon/consumption_log': withMember((member, context) => {
    const { type, start = '', end = '' } = context.fields
    // Times are compared as text. An empty `start` lets every time through, but an empty `end`
    // would let none through and so needs its own test.
    const inRange = ({ time, user_id }: { time: string; user_id: number }) =>
      user_id === member.user_id && time >= start && (!end || time <= end)
    // Both lists are needed whatever the `type`, because the totals below cover purchases and
    // recharges alike.
    const bought = ordersOf(context.world).filter(inRange)
    const recharged = context.world.recharges.filter(inRange)
    // Gives both kinds the fields for amounts that the reply uses. A recharge of 50 with 10 free
    // has 50 as `orders_pay_money` and 60 as `total_money`.
    const rows =
      type === '1'
        ? recharged.map(one => ({ ...one, orders_pay_money: one.money, total_money: one.money + one.free }))
        : bought.map(one => ({ ...one, orders_pay_money: one.pay_money, detail_out_result: one.result }))
    // The count and the totals are taken from the whole range; only `detail` is cut to the
    // requested page. The fields taken out there come back under names with `orders_`, except
    // `machine_id`, which only serves to look up the machine's type.
    return {
      count: rows.length,
      list: {
        recharge_money: sum(recharged, 'money'),
        pay_money: sum(bought, 'pay_money'),
        pay_num: bought.length,
        balance_money: member.balance,
      },
      detail: page<(typeof rows)[number]>(rows, context).map(({ id, out, time, money, machine_id, ...others }) => ({
        ...others,
        orders_id: id,
        orders_type: context.world.machines.find(machine => machine.machine_id === machine_id)?.machine_has_type,
        orders_out: out,
        orders_time: time,
        orders_pay_time: time,
        orders_money: money,
      })),
    }
  }),
  '/nomall/coupon/consumption_detail'({ fields, world }) {
    const row = ordersOf(world).find(one => sameId(one.id, fields.order_id))
    if (!row) return refuse('This order doesn’t exist')
    const { machine, order, line } = orderDetails(row, world)
    // The order is spread last, so its value wins where the machine has a field of the same name.
    return ok({ info: { ...machine, ...order }, detail: [line] })
  },
  '/new_admin/point/gold_list': paged('members', {
    // Leaves out members with a balance of 0.
    keep: member => member.balance_gold,
    // The time follows from the id, so a member keeps his distance from now in each reply. Member
    // 1203 gets 3 × 700 = 2100.
    view: member => ({
      create_date: timeAgo((member.user_id % 100) * 700),
      member_id: member.user_id,
      member_name: member.name,
      money: 3,
      after_money: member.balance_gold,
    }),
  }),
  '/new_admin/point/list': paged('members', {
    keep: member => member.integral,
    // `money` and `point` are the same in each row. The values after the change are the member's
    // present ones.
    view: member => ({
      create_date: timeAgo((member.user_id % 100) * 700),
      member_id: member.user_id,
      member_name: member.name,
      money: 1,
      point: 100,
      after_money: member.balance_gold,
      after_point: member.integral,
    }),
  }),
  '/new_admin/spread/list': paged('members', {
    // Lists only members with an `sp_member_id`. The end is compared by day, so those who joined
    // during the last day are included.
    keep: (member, { fields: { begin_time, end_time } }) =>
      member.sp_member_id &&
      (!begin_time || member.create_date >= begin_time) &&
      (!end_time || member.create_date.slice(0, 10) <= end_time.slice(0, 10)),
    // The name is undefined if no member has the `sp_member_id`.
    view: (member, { members }) => ({
      member_id: member.user_id,
      member_name: member.name,
      member_card: member.member_card_num ? 'Yes' : 'No',
      member_point: 20,
      sp_member_id: member.sp_member_id,
      sp_member_name: members.find(one => one.user_id === member.sp_member_id)?.name,
      create_date: member.create_date,
    }),
  }),

  '/new_admin/user_agent/stop': withMember(member => void (member.state = 2), memberOfRow),
  '/new_admin/user_agent/start': withMember(member => void (member.state = 1), memberOfRow),
  '/nomall/agent/blacklist': context =>
    ok(
      page(found('members', context, { keep: ({ state }) => state === 2, view: row }), context).map(member =>
        row(member, context.world),
      ),
    ),
  '/nomall/agent/addBlacklist': withMember(
    (member, { fields }) => void Object.assign(member, { state: 2, blacklist_reason: fields.blacklist_reason ?? '' }),
  ),
  '/nomall/agent/cancelBlacklist': withMember(
    member => void (member.state = 1),
    context => [memberOf(context)].find(member => member?.state === 2),
  ),

  '/nomall/coupon/recharge': whole('rechargePlans', {
    // Deleted plans stay stored with state -1 and are left out here.
    keep: plan => plan.recharge_state !== -1,
    view(plan, { recharges }) {
      // The totals are computed from the recharges for each reply, so they can't drift from them.
      // Two recharges of 100 with 20 free give a count of 2 and a total of 200, as the free part
      // isn't added.
      const made = recharges.filter(one => one.recharge_id === plan.recharge_id)
      return { ...plan, total_count: made.length, total_money: sum(made, 'money') }
    },
  }),
  '/nomall/coupon/recharge_add': save('rechargePlans', {
    // Only these two names differ from the stored ones; the others pass unchanged.
    named: name => ({ coupon_id: 'recharge_coupon_id', card_id: 'recharge_level_id' })[name] ?? name,
  }),
  '/nomall/coupon/recharge_status': changePlan('rechargePlans', 'recharge_id', fields => Number(fields.recharge_state)),
  '/nomall/coupon/card_list': whole('levels'),
  '/new_admin/recharge/list': paged('memberCards', { keep: one => one.recharge_state !== -1 }),
  '/new_admin/recharge/create': context =>
    save('memberCards', { sent: 'id', named: name => `recharge_${name}` })({
      ...context,
      fields: { ...context.fields, coupon: vouchersOf(context.fields.json), time: dayFromNow(0) },
    }),
  '/new_admin/recharge/start': changePlan('memberCards', 'id', () => 1),
  '/new_admin/recharge/stop': changePlan('memberCards', 'id', () => 2),
  '/new_admin/recharge/cope': changePlan('memberCards', 'id', () => -1),
}
