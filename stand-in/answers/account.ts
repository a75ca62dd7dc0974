/*
 * Answers requests about the operator's profile, payment registrations, payouts and the paid
 * service of machines, by reading and changing the records in `world`. A renewal passes through
 * several answers: `service_pay` stores an unpaid order, `/pay/notify` marks it as paid and fixes
 * its dates, and `endsOf` then derives each machine's end of service from the paid orders. Payouts
 * have no timer: `payoutsOf` updates their status whenever something reads them, and balances and
 * the daily limit build on its result. Bills are calculated from the sales on every request.
 */
import example from '../../deployments/example.json'
import { decrypt, keyOf } from '../../src/domain/cipher'
import { sameId } from '../../src/domain/records'
import { ids, isOperator, list, ok, singlesOf, page, parts, refuse, type Answers, type Context } from '../answer'
import { after, dayFromNow, timeAgo } from '../clock'
import { whole } from '../general'
import { renewals, withdrawals, type Singles } from '../records/account'
import type { Machine } from '../records/machines'
import { knownFields, type Row } from '../table'
import type { World } from '../world'
import { ordersOf, sum } from './sales'

/**
 * Derived once, when the module loads. `agentWithdraw` passes it to `decrypt` as both the second
 * and the third argument, so the sender has to encrypt the password accordingly.
 */
const key = keyOf(example.sessionPassPhrase)

/**
 * The `orders_state` of a paid renewal. Orders start with 10, and `endsOf` ignores them until
 * `/pay/notify` sets this value.
 */
const paid = 20
/** The end of the platform's service for a machine: from its last paid renewal, or invented. */
function endsOf({ renewals }: World) {
  // Filled once per call of `endsOf`, so that callers can ask for many machines without searching
  // the orders again. The returned function is a snapshot: after another payment, call `endsOf`
  // anew.
  const ends = new Map<number, string>()
  // New orders are put at the front of `renewals`. Going backwards visits them from oldest to
  // newest, so the newest paid order overwrites the ends that older ones set.
  for (const order of renewals.toReversed())
    if (order.orders_state === paid)
      for (const { machine_id, detail_new_time } of order.machines) ends.set(machine_id, detail_new_time)
  // Without a paid renewal the end depends on the id. Machine 118 isn't divisible by 9 and gets 10
  // + 118 = 128 days from now. Machine 117 is, and gets -17 - 1 = -18, so its service has ended.
  // The extra -1 keeps the end in the past even for multiples of 50.
  const first = ({ machine_id }: Machine) =>
    dayFromNow(machine_id % 9 ? 10 + (machine_id % 300) : -(machine_id % 50) - 1)
  return (machine: Machine) => ends.get(machine.machine_id) ?? first(machine)
}
/**
 * A fraction of days, negative once the end has passed. A plain date counts as midnight UTC, so a
 * service that ends today is already over.
 */
const daysLeft = (end: string) => (Date.parse(end) - Date.now()) / 86_400_000

/** The old and new ends of these machines' service if renewed by `years`. */
function renewed(world: World, chosen: readonly number[], years: number) {
  const endOf = endsOf(world)
  // The filter runs over the machines, not over `chosen`: repeated ids count once and ids without
  // a machine drop out. The result may therefore be empty, which `service_pay` refuses.
  const wanted = new Set(chosen)
  return world.machines
    .filter(({ machine_id }) => wanted.has(machine_id))
    .map(machine => {
      const detail_time = endOf(machine)
      // The years count from the old end, even if it has passed: a service that ended 18 days ago
      // and is renewed by one year of 365 days lasts 347 more days. Parsing, adding and printing
      // all use UTC, so the local time zone can't shift the day. From 29 February, a year that
      // isn't a leap year leads to 1 March.
      const end = new Date(detail_time)
      end.setUTCFullYear(end.getUTCFullYear() + years)
      return { machine_id: machine.machine_id, detail_time, detail_new_time: end.toISOString().slice(0, 10) }
    })
}

/**
 * The `pay_type` of cash sales. They don't pass through the payment service, so bills leave them
 * out.
 */
const cash = 3
/** A day's online payments and their sums. The payment service keeps 0.6 %. Accepts the day with or without dashes. */
function billOf(world: World, sent = dayFromNow(0)) {
  // Orders are matched by the beginning of their time, which has dashes. Eight digits in a row
  // therefore get dashes first, while other texts stay as they are.
  const date = sent.replace(/^(\d{4})(\d{2})(\d{2})$/, '$1-$2-$3')
  const rows = ordersOf(world).filter(order => order.pay_type !== cash && order.time.startsWith(date))
  const [money, refund_money] = [sum(rows, 'pay_money'), sum(rows, 'refund_money')]
  // `money * 0.6` is 0.6 % in hundredths, so rounding it and dividing by 100 gives two decimals.
  // The charge applies to the sum before refunds: 250 with 50 refunded is charged 1.5 and settles
  // at 198.5.
  const money_charge = Math.round(money * 0.6) / 100
  return {
    rows,
    money: {
      money,
      refund_money,
      money_charge,
      settlement_money: Math.round((money - refund_money - money_charge) * 100) / 100,
    },
  }
}
/** Completes payouts after 15 s. `status`: 1 running, 2 done, 3 failed. */
function pay(world: World) {
  // Goes through the payouts of all operators. An amount of 2000 succeeds and 2001 fails, so both
  // results can be produced on purpose.
  for (const row of world.withdrawals)
    if (row.status === 1 && after(row.ctime, 0.25) < timeAgo(0)) row.status = row.money > 2000 ? 3 : 2
}
/** The operator's payouts. With `style`, only those from one kind of machine. */
function payoutsOf({ world, account, fields }: Context) {
  pay(world)
  return world.withdrawals.filter(
    row => row.agent_id === account?.record.agent_id && (!fields.style || sameId(row.style, fields.style)),
  )
}
/** The sum of the payouts, and what remains of 5000 for each payout method. */
function balanceOf(context: Context) {
  // A failed payout gives its amount back. A running one already counts, so the same money can't
  // be requested twice. If the request has a `style`, `payoutsOf` narrows the rows, and the 5000
  // apply to that style alone.
  const gone = payoutsOf(context).filter(row => row.status !== 3)
  // For example, payouts of 1200 done and 3000 failed by method 1 leave 5000 - 1200 = 3800 there
  // and don't affect method 2.
  const left = (type: number) =>
    Math.max(
      0,
      5000 -
        sum(
          gone.filter(row => row.type === type),
          'money',
        ),
    )
  return { balance: left(1), ali_balance: left(2), out: sum(gone, 'money') }
}

/** Changes one of the records that `singlesOf` returns. */
const changeSingle =
  (name: keyof Singles, change: (fields: Record<string, string>, old: Row) => object): Answers[string] =>
  context => {
    const record = singlesOf(context)[name]
    // Changes the stored record in place. `Object.assign` also copies `undefined`, so a callback
    // that wants to keep an old value has to leave its key out, as the one for `email_add` does.
    Object.assign(record, change(context.fields, record))
    return ok()
  }

export const accountAnswers: Answers = {
  '/nomall/agent/gen_agent'(context) {
    const { operator } = singlesOf(context)
    // `bocmacau` holds credentials, which only the operator's own account may see.
    return list(isOperator(context.account!) ? operator : { ...operator, bocmacau: '' })
  },
  '/nomall/agent/gen_job': changeSingle('operator', ({ job_pic, ws_pic }) => ({
    agent_job_pic: job_pic,
    agent_ws_pic: ws_pic,
  })),
  '/nomall/agent/email_add': changeSingle('operator', ({ phone, email }) => ({
    ...(phone !== undefined && { agent_tel: phone }),
    ...(email !== undefined && { agent_email: email }),
  })),
  '/nomall/replenishment/replenishment_password_update'({ fields, account, world }) {
    if (!fields.password || fields.password !== fields.password_confirm) return refuse('The passwords differ')
    // The search stays within the operator's own accounts. With `ident` 2 it compares clerk ids.
    // `|| undefined` keeps accounts that aren't clerks from being matched by the 0 they share.
    const own = world.accounts.find(
      ({ record }) =>
        record.agent_id === account?.record.agent_id &&
        sameId(fields.ident === '2' ? record.staff_id || undefined : record.account_id, fields.staff_id),
    )
    if (!own) return refuse('This account doesn’t exist')
    own.password = fields.password
    return ok()
  },

  '/nomall/agent/agent_info'(context) {
    const { fields, world } = context
    if (fields.info_type === '1') {
      const { merchant } = singlesOf(context)
      // A record without keys stands for a missing registration. `open_app` and `rate` can add the
      // first ones.
      if (!Object.keys(merchant).length) return refuse('Nothing there')
      return list(merchant, { blance: billOf(world).money.settlement_money })
    }
    // Charges are rounded per row here, but once for the total, so they needn't add up: three
    // orders of 1 show 0.01 each, while `money.money_charge` is 0.02.
    const { rows, money } = billOf(world, fields.date)
    return list(
      rows.map(row => ({
        datetime: row.time,
        type: row.pay_method,
        money: row.pay_money,
        money_charge: Math.round(row.pay_money * 0.6) / 100,
        refund_money: row.refund_money,
      })),
      { money },
    )
  },
  '/nomall/agent/tw_info'({ fields, world }) {
    const { rows, money } = billOf(world, fields.date)
    return list(
      rows.map(row => ({
        datetime: row.time.replace(' ', 'T'),
        type: row.pay_method,
        money: row.pay_money,
        refund_money: row.refund_money,
      })),
      { money },
    )
  },
  '/nomall/agent/open_app': changeSingle('merchant', ({ pay_type }, { open_app }) => ({
    open_app: [...new Set([...parts(String(open_app ?? '')), pay_type])].join(),
  })),
  '/pay/network/rate': changeSingle('merchant', ({ pay_type }) =>
    pay_type === 'WXPAY' ? { wx_rate: '0.6' } : { open_rate: '0.6' },
  ),
  '/nomall/withdraw/getBalance'(context) {
    const { out, ...balance } = balanceOf(context)
    return ok({ balance, accumulative: out, rate: 6 })
  },
  '/nomall/withdraw/withdrawRecode'(context) {
    const { start_time = '', end_time } = context.fields
    // Times are compared as texts. The end is compared with the first ten characters of `ctime`,
    // so payouts on the last day are included whatever their hour.
    const rows = payoutsOf(context).filter(
      row => row.ctime >= start_time && (!end_time || row.ctime.slice(0, 10) <= end_time),
    )
    // The refusal depends on all matching payouts, not on the page: a page past the last one gives
    // an empty list.
    return rows.length ? ok(page(rows, context)) : refuse('Nothing there')
  },
  /** Finds a member's or operator's mini-program account by phone number. */
  '/nomall/agent/getXAuser': ({ fields, world }) => {
    const operators = Object.entries(world.singles).map(([user_id, { operator }]) => ({
      user_id,
      name: 'Alex Wang',
      mobile: operator.agent_tel,
      avatar: '/pictures/members/1.svg',
    }))
    // Members come first and win if an operator has the same number. The first test keeps people
    // without a number from matching a request without one.
    const found = [...world.members, ...operators].find(one => one.mobile && one.mobile === fields.mobile)
    return found
      ? ok({
          login_uid: found.user_id,
          login_openid: `o-${found.user_id}`,
          login_avatar: found.avatar,
          login_nickname: found.name,
        })
      : refuse('No mini-program account has this phone number')
  },
  '/nomall/withdraw/agentWithdraw'(context) {
    const { fields, world, account } = context
    let password
    try {
      password = decrypt(fields.pass ?? '', key, key)
    } catch {
      return refuse('The password is wrong')
    }
    // This also covers a missing account, so `account` is known to be defined from here on.
    if (password !== account?.password) return refuse('The password is wrong')
    const today = dayFromNow(0)
    // Failed payouts don't use up the day. As `payoutsOf` updates the status first, a payout over
    // 2000 blocks another attempt only until it has failed.
    if (payoutsOf(context).some(row => row.status !== 3 && row.ctime.startsWith(today)))
      return refuse('There was a payout today already, please come back tomorrow')
    const money = Number(fields.amount)
    const isAlipay = fields.type === '2'
    const { balance, ali_balance } = balanceOf(context)
    // `!(money >= 1)` also refuses an amount that isn't a number, which `money < 1` would let
    // through.
    if (!(money >= 1) || money > (isAlipay ? ali_balance : balance)) return refuse('The balance is too low')
    if (!(isAlipay ? fields.number : fields.openid)) return refuse('Please connect an account for payouts first')
    // The values set after `knownFields` replace any that the request sends under the same names,
    // such as `status` or `agent_id`. An Alipay account arrives as `number` but is stored in
    // `openid`.
    world.withdrawals.unshift(
      withdrawals.make({
        ...knownFields(withdrawals.blank, fields),
        id: world.nextId++,
        agent_id: account.record.agent_id,
        status: 1,
        ctime: timeAgo(0),
        money,
        ...(isAlipay && { openid: fields.number }),
      }),
    )
    return ok()
  },

  /** Succeeds if a machine's service ends within a week. The app then reminds the user. */
  '/nomall/cardc/machine_check'({ world }) {
    const endOf = endsOf(world)
    const isDue = (left: number) => left > 0 && left < 7
    return world.machines.some(machine => isDue(daysLeft(endOf(machine))))
      ? ok()
      : refuse('No machine is about to expire')
  },
  '/nomall/agent/getSign': () => ok(),
  '/nomall/cardc/machine_time'({ world }) {
    const endOf = endsOf(world)
    return list({
      machine: world.machines.map(machine => {
        const machine_vali_time = endOf(machine)
        const left = daysLeft(machine_vali_time)
        // 0 is ended, 1 is less than 30 days left and 2 is longer. It comes after the spread, so
        // it replaces any `status` of the machine itself.
        return { ...machine, machine_vali_time, status: left < 0 ? 0 : left < 30 ? 1 : 2 }
      }),
      service: [1, 2, 3].map(year => ({ id: 10 + year, year })),
    })
  },
  /** Creates an unpaid order. */
  '/nomall/cardc/service_pay'({ fields, world }) {
    const { year, pay_money, machine_id } = JSON.parse(fields.json ?? '{}') as Record<string, string | number>
    const machines = renewed(world, ids(String(machine_id)), Number(year))
    if (!machines.length) return refuse('Please choose machines')
    // The dates in `machines` are provisional, because `/pay/notify` calculates them again.
    // `package` in the reply carries the order's id, by which that answer finds the order.
    const order = renewals.make({
      orders_id: world.nextId++,
      orders_time: timeAgo(0),
      orders_pay_money: Number(pay_money),
      orders_state: 10,
      orders_year: Number(year),
      machines,
    })
    world.renewals.unshift(order)
    return list({
      timeStamp: String(Math.floor(Date.now() / 1000)),
      nonceStr: 'demo',
      package: `prepay_id=${order.orders_id}`,
      signType: 'MD5',
      paySign: 'demo',
    })
  },
  /** The payment service reports that an order has been paid. */
  '/pay/notify'({ fields, world }) {
    const order = world.renewals.find(({ orders_id }) => fields.package === `prepay_id=${orders_id}`)
    if (!order) return refuse('This order doesn’t exist')
    // A repeated notice has to end here. The order would otherwise count as the machines' last
    // renewal and be extended from its own new end, so one paid year would become two.
    if (order.orders_state === paid) return ok()
    // Another order for the same machines may have been paid since this one was created. If two
    // orders of one year exist and the older is paid first, the newer now starts from the older
    // one's end.
    const chosen = order.machines.map(({ machine_id }) => machine_id)
    Object.assign(order, {
      machines: renewed(world, chosen, order.orders_year),
      orders_state: paid,
      orders_pay_time: timeAgo(0),
      orders_trade: `42000012${order.orders_id}`,
    })
    return ok()
  },
  '/nomall/cardc/service_orders': whole('renewals', {
    view: ({ machines, ...order }) => ({ ...order, count: machines.length }),
  }),
  '/nomall/cardc/service_detail'({ fields, world }) {
    const order = world.renewals.find(row => sameId(row.orders_id, fields.order_id))
    if (!order) return refuse('This order doesn’t exist')
    const machines = new Map(world.machines.map(machine => [machine.machine_id, machine]))
    return list(
      order.machines.map(({ machine_id, ...times }) => {
        // May be undefined if the machine is gone. Spreading it then adds nothing, and the row
        // keeps the times from the order.
        const machine = machines.get(machine_id)
        return {
          ...machine,
          ...times,
          detail_machine_code: machine?.machine_code,
          detail_machien_name: machine?.machine_title,
        }
      }),
    )
  },
}
