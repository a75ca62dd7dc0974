import example from '../../deployments/example.json'
import { decrypt, keyOf } from '../../src/domain/cipher'
import { sameId } from '../../src/domain/records'
import { ids, list, ok, page, refuse, type Answers } from '../answer'
import { dayFromNow, timeAgo } from '../clock'
import { whole } from '../general'
import { renewals, withdrawals } from '../records/account'
import type { Machine } from '../records/machines'
import type { World } from '../world'
import { ordersOf, sum } from './sales'

const key = keyOf(example.sessionPassPhrase)

/** The end of a machine's service: what was paid for last, or a year and more after it was set up. */
const endOf = ({ machine_id }: Machine, { renewals }: World) =>
  renewals.flatMap(order => order.machines).findLast(one => one.machine_id === machine_id)?.detail_new_time ??
  dayFromNow(20 + (machine_id % 300))
const daysLeft = (end: string) => (Date.parse(end) - Date.now()) / 86_400_000

/** The money of a day, less what the payment service keeps. */
function billOf(world: World, date: string) {
  const rows = ordersOf(world).filter(order => order.time.startsWith(date))
  const [money, refund_money] = [sum(rows, 'pay_money'), sum(rows, 'refund_money')]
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
/** What can be withdrawn for a kind of machine: its sales, less what has gone out. */
function balanceOf(world: World, style: string) {
  const out = sum(
    world.withdrawals.filter(row => row.status !== 3 && (!style || sameId(row.style, style))),
    'money',
  )
  return { balance: Math.max(0, Math.round((5000 - out) * 100) / 100), out }
}

const noted =
  (path: 'operator' | 'merchant', change: (fields: Record<string, string>) => object): Answers[string] =>
  ({ fields, world }) => {
    Object.assign(world.singles[path], change(fields))
    return ok()
  }

export const accountAnswers: Answers = {
  '/nomall/agent/gen_agent': ({ world }) => list(world.singles.operator),
  '/nomall/agent/gen_job': noted('operator', ({ job_pic, ws_pic }) => ({
    agent_job_pic: job_pic,
    agent_ws_pic: ws_pic,
  })),
  '/nomall/agent/email_add': noted('operator', ({ phone, email }) => ({
    ...(phone !== undefined && { agent_tel: phone }),
    ...(email !== undefined && { agent_email: email }),
  })),
  '/nomall/replenishment/replenishment_password_update'({ fields, account }) {
    if (!account || !fields.password || fields.password !== fields.password_confirm) return refuse('两次密码不一致')
    account.password = fields.password
    return ok()
  },

  '/nomall/agent/agent_info'({ fields, world }) {
    if (fields.info_type === '1') return list(world.singles.merchant, { blance: balanceOf(world, '').balance })
    const { rows, money } = billOf(world, fields.date || dayFromNow(0))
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
    const { rows, money } = billOf(world, fields.date || dayFromNow(0))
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
  '/nomall/agent/open_app': noted('merchant', ({ pay_type }) => ({ open_app: pay_type })),
  '/pay/network/rate': noted('merchant', ({ pay_type }) =>
    pay_type === 'WXPAY' ? { wx_rate: '0.6' } : { open_rate: '0.6' },
  ),
  '/nomall/withdraw/getBalance'({ fields, world }) {
    const { balance, out } = balanceOf(world, fields.style ?? '')
    return ok({ balance: { balance, ali_balance: 0 }, accumulative: out, rate: 0.6 })
  },
  '/nomall/withdraw/withdrawRecode'(ask) {
    const { start_time = '', end_time, style } = ask.fields
    const rows = ask.world.withdrawals.filter(
      row =>
        (!style || sameId(row.style, style)) &&
        row.ctime >= start_time &&
        (!end_time || row.ctime.slice(0, 10) <= end_time),
    )
    return ok(page(rows, ask))
  },
  '/nomall/agent/getXAuser': ({ fields, world }) => {
    const member = world.members.find(one => one.mobile && one.mobile === fields.mobile)
    return member
      ? ok({
          login_uid: member.user_id,
          login_openid: `o-${member.user_id}`,
          login_avatar: '',
          login_nickname: member.name,
        })
      : refuse('该手机号未绑定小程序账号')
  },
  '/nomall/withdraw/agentWithdraw'({ fields, world, account }) {
    const {
      amount,
      pass = '',
      type,
      style = '',
      name = '',
      mobile = '',
      avatar = '',
      openid = '',
      wx_name = '',
    } = fields
    let password
    try {
      password = decrypt(pass, key, key)
    } catch {
      return refuse('密码错误')
    }
    if (password !== account?.password) return refuse('密码错误')
    const money = Number(amount)
    if (!(money > 0) || money > balanceOf(world, style).balance) return refuse('余额不足')
    world.withdrawals.unshift(
      withdrawals.make({
        id: world.nextId++,
        style: Number(style) || 1,
        type: Number(type),
        status: 1,
        ctime: timeAgo(0),
        money,
        name,
        mobile,
        avatar,
        openid,
        wx_name,
      }),
    )
    return ok()
  },

  '/nomall/cardc/machine_check': ({ world }) =>
    world.machines.some(machine => daysLeft(endOf(machine, world)) < 7) ? ok() : refuse('没有即将到期的设备'),
  '/nomall/agent/getSign': () => ok(),
  '/nomall/cardc/machine_time': ({ world }) =>
    list({
      machine: world.machines.map(machine => {
        const machine_vali_time = endOf(machine, world)
        const left = daysLeft(machine_vali_time)
        return { ...machine, machine_vali_time, status: left < 0 ? 0 : left < 30 ? 1 : 2 }
      }),
      service: [1, 2, 3].map(year => ({ id: year, year })),
    }),
  /** Nobody pays here, so the order counts as paid at once. */
  '/nomall/cardc/service_pay'({ fields, world }) {
    const { year, pay_money, machine_id } = JSON.parse(fields.json ?? '{}') as Record<string, string | number>
    const chosen = ids(String(machine_id))
    const machines = world.machines
      .filter(machine => chosen.includes(machine.machine_id))
      .map(machine => {
        const detail_time = endOf(machine, world)
        const [from = '', ...rest] = detail_time.split('-')
        return {
          machine_id: machine.machine_id,
          detail_time,
          detail_new_time: [Number(from) + Number(year), ...rest].join('-'),
        }
      })
    if (!machines.length) return refuse('请选择设备')
    const now = timeAgo(0)
    world.renewals.unshift(
      renewals.make({
        orders_id: world.nextId++,
        orders_time: now,
        orders_pay_time: now,
        orders_pay_money: Number(pay_money),
        orders_year: Number(year),
        machines,
      }),
    )
    return list({ timeStamp: '0', nonceStr: 'demo', package: 'prepay_id=demo', signType: 'MD5', paySign: 'demo' })
  },
  '/nomall/cardc/service_orders': whole('renewals', { view: row => ({ ...row, count: row.machines.length }) }),
  '/nomall/cardc/service_detail'({ fields, world }) {
    const order = world.renewals.find(row => sameId(row.orders_id, fields.order_id))
    if (!order) return refuse('订单不存在')
    return list(
      order.machines.map(({ machine_id, ...times }) => {
        const machine = world.machines.find(one => one.machine_id === machine_id)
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
