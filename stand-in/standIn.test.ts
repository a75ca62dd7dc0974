import { describe, expect, it } from 'vitest'
import example from '../deployments/example.json'
import { encrypt, keyOf } from '../src/domain/cipher'
import { ids } from './answer'
import { drinksOf, drinkRow } from './answers/drinks'
import { storedLanes } from './answers/lanes'
import { dayFromNow } from './clock'
import { anOrder, sell, type Order } from './records/sales'
import { aGoods } from './records/goods'
import { createStandIn, isServerPath } from './standIn'
import type { Row } from './table'
import { structureOf, makeWorld, tables } from './world'

type Reply = { state?: number; status?: number; msg: string; data: Row & { list: Row[] } }

/** A client, by default signed in as `demo`. */
function visitor(world = makeWorld(), token = 'token') {
  world.tokens.token = 'demo'
  const { handle } = createStandIn(world)
  const send = (path: string, body: BodyInit) =>
    handle(new Request(`http://stand-in${path}`, { method: 'POST', headers: { Authorization: token }, body }))
  return {
    world,
    send,
    async ask(path: string, fields: Record<string, string> = {}): Promise<Reply> {
      return (await (await send(path, new URLSearchParams(fields))).json()) as Reply
    },
  }
}

describe('the stand-in', () => {
  const key = keyOf(example.sessionPassPhrase)
  const jm = (username: string, password: string) => encrypt(JSON.stringify({ username, password }), key, key)

  it('returns a token at sign-in, which is valid for the other paths', async () => {
    const { ask, world } = visitor(undefined, '')
    const { data } = await ask('/nomall/wx/agent_login', { jm: jm('demo', 'secret1') })
    const { token } = data.list as unknown as { token: string }
    expect(await visitor(world, token).ask('/nomall/machine/machine_group_list')).toMatchObject({ state: 1 })
  })
  it.each([
    ['a wrong password', jm('demo', 'secret2')],
    ["text that isn't encrypted", 'demo'],
  ])('refuses %s at sign-in', async (_, jm) => {
    expect(await visitor().ask('/nomall/wx/agent_login', { jm })).toMatchObject({ state: 0, msg: '账号或者密码错误' })
  })
  it('distinguishes an unknown token from an unknown path', async () => {
    expect(await visitor(undefined, 'old').ask('/nomall/wx/get_machine')).toMatchObject({ status: 1003 })
    expect((await visitor().ask('/nomall/wx/get_machines')).msg).toContain('/nomall/wx/get_machines')
  })
  it('locks out a stopped account at once, until it is started again', async () => {
    const { ask, world } = visitor()
    world.tokens.office = 'office'
    await ask('/new_admin/account/stop', { id: '12' })
    expect(await visitor(world, 'office').ask('/nomall/wx/get_machine')).toMatchObject({ status: 1003 })
    expect(await ask('/nomall/wx/agent_login', { jm: jm('office', 'desk123') })).toMatchObject({ state: 0 })
    await ask('/new_admin/account/start', { id: '12' })
    expect(await ask('/nomall/wx/agent_login', { jm: jm('office', 'desk123') })).toMatchObject({ state: 1 })
  })
  it.each(['clerk', 'office'])("hides the operator's documents, bank account and money from `%s`", async as => {
    const world = makeWorld()
    world.tokens[as] = as
    const paths = ['/nomall/agent/agent_info', '/adapay/merchant/getLicence', '/nomall/withdraw/getBalance']
    for (const path of paths) {
      const fields = { info_type: '1' }
      expect(await visitor(world).ask(path, fields)).toMatchObject({ state: 1 })
      expect(await visitor(world, as).ask(path, fields)).toMatchObject({ state: 403, data: {} })
    }
  })
  it.each([
    ['/new_admin/role/update', { id: '11', rule_id: '1,2,3,130' }],
    ['/new_admin/role/bind', { id: '13', bind_id: '12' }],
    ['/new_admin/account/update', { id: '12', role_id: '13' }],
    ['/nomall/account/account_role', { account_id: '12', role_id: '13' }],
  ])('refuses %s to an account that would raise its own permissions, but not to the operator', async (path, fields) => {
    const world = makeWorld()
    world.tokens.office = 'office'
    const rights = () => world.accounts.find(({ record }) => record.username === 'office')!.record.rule_id
    const [before, roles] = [rights(), structuredClone(world.roles)]
    expect(await visitor(world, 'office').ask(path, fields)).toMatchObject({ state: 0 })
    expect([rights(), world.roles]).toEqual([before, roles])
    expect(await visitor(world).ask(path, fields)).toMatchObject({ state: 1 })
    expect(rights()).not.toEqual(before)
  })
})

it('returns lists in pages of 20 or of the requested size', async () => {
  const { ask, world } = visitor()
  const rows = async (page: number, pagesize = '') =>
    (await ask('/new_admin/machine/device_list', { page: String(page), pagesize })).data.list.length
  world.machines.length = 47
  expect([await rows(1), await rows(3), await rows(4), await rows(2, '30')]).toEqual([20, 7, 0, 17])
})

it.each([
  {
    what: 'a group',
    save: ['/nomall/machine/machine_group_create', { group_id: '0', group_title: '北区' }],
    read: ['/nomall/machine/machine_group_list', {}],
    shows: { group_title: '北区', count: 0 },
  },
  {
    what: "a machine's name",
    save: ['/nomall/machine/machine_edit', { machine_id: '43', machine_title: '北门' }],
    read: ['/new_admin/machine/device_list', { machine_id: '43' }],
    shows: { machine_title: '北门', machine_type: 1 },
  },
  {
    what: 'goods, whose fields have other names in the reply',
    save: ['/nomall/goods/goods_create', { goods_title: '梅子', goods_price: '3.5' }],
    read: ['/new_admin/good/cloud_agent_list', { keyword: '梅子' }],
    shows: { master_title: '梅子', master_price: '3.50' },
  },
  {
    what: 'the goods of a lane',
    save: [
      '/new_admin/channel/update',
      { machine_id: '43', channel_id: '43002', master_id: '3', price: '8', stock: '1', capacity: '-1' },
    ],
    read: ['/nomall/channel/index', { machine_id: '43' }],
    shows: {
      channel_id: 43002,
      channel_goods_title: 'Fresh milk',
      channel_goods_price: '8.00',
      machine_is_warn: 0,
      channel_capacity: 8,
    },
  },
  {
    what: 'the goods of several lanes, each with its capacity',
    save: [
      '/new_admin/channel/set',
      { machine_id: '43', channel_id: '43001,43002', master_id: '3', price: '8', capacity: '5,7' },
    ],
    read: ['/new_admin/channel/list', { machine_id: '43' }],
    shows: { channel_id: 43002, goods_title: 'Fresh milk', cate: 'Dairy', goods_price: '8.00', channel_capacity: 7 },
  },
  {
    what: 'one field of a lane, sent to the older path',
    save: [
      '/nomall/channel/channel_machine_goods',
      { machine_id: '43', channel_name: '02', goods_id: '-1', channel_stock: '-1', channel_self: '1' },
    ],
    read: ['/new_admin/channel/list', { machine_id: '43' }],
    shows: { channel_id: 43002, goods_title: 'Coconut water', channel_stock: 8, channel_self: 1 },
  },
  {
    what: 'a template with its lanes',
    save: [
      '/nomall/template/template_add',
      {
        temp_id: '0',
        temp_name: 'New',
        type: '1',
        num: '2',
        channel_id: '03,05',
        channel_id_show: '01,02',
        channel_style: '1,2',
        channel_capacity: '5,1',
      },
    ],
    read: ['/nomall/template/template_index', {}],
    shows: {
      temp_name: 'New',
      temp_type: 1,
      temp_type_id: 1,
      temp_channel_new: [
        { channel_id: '03', channel_id_show: '01', channel_style: 1, channel_capacity: 5 },
        { channel_id: '05', channel_id_show: '02', channel_style: 2, channel_capacity: 1 },
      ],
    },
  },
  {
    what: 'a drink',
    save: ['/nomall/goods/collocation_update', { machine_id: '118', collocation_id: '0', collocation_title: '抹茶' }],
    read: ['/nomall/goods/cotton_collocation', { machine_id: '118' }],
    shows: { detail: expect.arrayContaining([expect.objectContaining({ coll_title: '抹茶' })]) },
  },
] as const)('saves $what', async ({ save, read, shows }) => {
  const { ask } = visitor()
  expect(await ask(save[0], save[1])).toMatchObject({ state: 1 })
  expect((await ask(read[0], read[1])).data.list).toContainEqual(expect.objectContaining(shows))
})

it('refuses a list in place of a number, and names the field', async () => {
  const { ask } = visitor()
  const lane = { machine_id: '43', channel_id: '43002', master_id: '3', capacity: '8,8' }
  expect(await ask('/new_admin/channel/update', lane)).toMatchObject({
    state: 0,
    msg: expect.stringContaining('capacity'),
  })
})

it('moves the requested machines into a group, and all others out of it', async () => {
  const { ask, world } = visitor()
  await ask('/nomall/machine/machine_group_join', { group_id: '8', machine_id: '43,77' })
  await ask('/nomall/machine/machine_group_join', { group_id: '8', machine_id: '77' })
  expect(world.machines.filter(one => one.machine_group_id === 8).map(one => one.machine_id)).toEqual([77])
  expect(world.machines.find(one => one.machine_id === 43)?.machine_group_id).toBe(0)
})

it('shows a clerk only his own machines, in every list', async () => {
  const { ask, world } = visitor(undefined, 'clerk')
  world.tokens.clerk = 'clerk'
  world.clerks[0]!.machine_id = '43,118'
  const shown = async (path: string, fields: Record<string, string>) =>
    (await ask(path, fields)).data.list.map(machine => machine.machine_id)
  expect(await shown('/nomall/wx/get_machine', { agent_id: '31', wx_os: '2' })).toEqual([43, 118])
  expect(await shown('/nomall/wx/get_machine', { agent_id: '31' })).toEqual([43, 118])
  expect(await shown('/new_admin/machine/device_list', { agent_id: '7' })).toEqual([43, 118])
})

it('renews a machine once for each paid order', async () => {
  const { ask, world } = visitor()
  const end = async () => {
    const { machine } = (await ask('/nomall/cardc/machine_time')).data.list as unknown as { machine: Row[] }
    return String(machine.find(one => one.machine_id === 118)!.machine_vali_time)
  }
  const order = async () => {
    const { data } = await ask('/nomall/cardc/service_pay', { json: '{"year":2,"machine_id":"118"}' })
    return String((data.list as unknown as Row).package)
  }
  const year = Number((await end()).slice(0, 4))
  const [first, second] = [await order(), await order()]
  const ends = [await end()]
  for (const order of [first, first, second]) {
    await visitor(world, '').ask('/pay/notify', { package: order })
    ends.push(await end())
  }
  expect(ends.map(end => Number(end.slice(0, 4)) - year)).toEqual([0, 2, 2, 4])
  expect(world.renewals.slice(0, 2)).toMatchObject([{ orders_state: 20 }, { orders_state: 20 }])
})

it("lists the machines that sell certain goods, even if their lanes haven't been stored yet", async () => {
  const { ask, world } = visitor()
  const sellers = async () =>
    (await ask('/nomall/goods/goods_machine', { goods_id: '3' })).data.list.map(machine => machine.machine_id)
  expect(await sellers()).toContain(43)
  expect(world.lanes).toEqual({})
  world.lanes[43] = []
  expect(await sellers()).not.toContain(43)
})

it('restocks machines only if each of them has a clerk', async () => {
  const { ask, world } = visitor()
  const refused = await ask('/new_admin/channel/stock_machine', { machine_id: '43,203' }) // 203 has no clerk
  expect(refused.msg).toBe('未分配补货员')
  expect(world.machines[0]?.machine_is_warn).toBe(0)
  await ask('/new_admin/channel/stock_machine', { machine_id: '43' })
  expect(world.machines[0]?.machine_is_warn).toBe(1)
})

it('marks a machine as stocked once all its lanes with goods have enough stock', async () => {
  const { ask, world } = visitor()
  const { machine_id, ...machine } = world.machines[0]!
  const lanes = storedLanes(world, machine_id).filter(lane => lane.goods_id)
  const fill = (some: typeof lanes) =>
    ask('/new_admin/channel/stock', {
      machine_id: String(machine_id),
      channel_id: some.map(lane => lane.channel_id).join(),
      capacity: some.map(lane => lane.channel_capacity).join(),
    })
  expect([machine.machine_is_warn, lanes.length]).toEqual([0, 39])
  await fill(lanes.filter(lane => lane.machine_is_warn)) // 1: has enough stock
  expect(world.machines[0]!.machine_is_warn).toBe(0)
  await fill(lanes)
  expect(world.machines[0]!.machine_is_warn).toBe(1)
})

it.each([
  ['a coffee machine', '77', ['Cold brew coffee', 'Caffè latte']],
  ['a milk-tea machine', '118', ['Bubble tea']],
  ['an ice-cream machine', '131', ['Soft ice cream']],
  ['a juice machine', '224', ['Fresh-pressed juice']],
  ['a machine for mixing your own milk tea', '399', ['Bubble tea']],
  ["a children's car", '385', []],
])('offers the goods of %s for a promotion', async (_, machine_id, titles) => {
  const { data } = await visitor().ask('/nomall/Active/active_machine_goods', { machine_id, active_range: '1' })
  expect(data.list.map(one => one.goods_title)).toEqual(titles)
})
it('still offers milk tea for a promotion once a plan, whose drinks have no goods, was copied to the machine', async () => {
  const { ask } = visitor()
  await ask('/new_admin/yun/plan_copy', { co_id: '1', tar_machine_id: '118' })
  const { data } = await ask('/nomall/Active/active_machine_goods', { machine_id: '118', active_range: '1' })
  expect(data.list.map(one => one.goods_title)).toEqual(['Bubble tea'])
})

it('gives a new coupon to nobody', async () => {
  const { ask } = visitor()
  const held = async () => (await ask('/new_admin/user_agent/coupon', { user_id: '5002' })).data.list
  const before = await held()
  expect(before).not.toEqual([])
  await ask('/new_admin/coupon/create', { title: 'New', num: '5' })
  expect(await held()).toEqual(before)
})

it('adds up the orders of a day', async () => {
  const { ask, world } = visitor()
  sell(world)
  const day = world.orders!.at(-1)!.time.slice(0, 10)
  const sold = world.orders!.filter(order => order.time.startsWith(day))
  const { data } = await ask('/new_admin/order/total', { begin_time: `${day} 00:00:00`, end_time: `${day} 23:59:59` })
  const cents = sold.reduce((sum, order) => sum + Math.round(order.pay_money * 100), 0)
  expect(data.list).toMatchObject({ total_orders: sold.length, pay_money: (cents / 100).toFixed(2) })
})

describe('orders', () => {
  const at = (machine_id: number, order: Partial<Order> = {}) => {
    const world = makeWorld()
    return visitor({ ...world, orders: [anOrder({ id: 1, machine_id, ...order })] })
  }
  const { machines } = makeWorld()
  const [car, scales] = [9, 6].map(family => machines.find(one => one.machine_has_type === family)!.machine_id)

  it.each([
    ['more than was paid', { pay_money: 10 }, '10.01'],
    ['an amount of 0', {}, '0'],
    ['an invalid amount', {}, '1.2.3'],
    ['an order twice', { orders_state: 30 }, '1'],
    ['an unpaid order', { orders_state: 10, pay_money: 0 }, '1'],
  ])('refuses to refund %s', async (_, order, orders_refund_money) => {
    const { ask, world } = at(43, order)
    const before = { ...world.orders![0] }
    expect(await ask('/nomall/refund/refund', { orders_id: '1', orders_refund_money })).toMatchObject({ state: 0 })
    expect(world.orders![0]).toEqual(before)
  })
  it('returns the same discount on every path', async () => {
    const { ask, world } = visitor()
    sell(world)
    const reduced = [(one: Order) => one.active_lessen, (one: Order) => one.coupon_lessen, (one: Order) => one.discount]
    for (const has of reduced) {
      const { id, out } = world.orders!.find(order => order.pay_money && has(order))!
      const fields = { orders_id: String(id), orders_out: out }
      const order = (await ask('/new_admin/order/info', fields)).data.list as unknown as Record<string, number>
      const shown = order.money! - order.pay_money! + Number(order.active_lessen)
      const older = (await ask('/nomall/refund/get_order_detail', fields)) as unknown as { order_info: Row }
      expect(shown).toBeGreaterThan(0)
      expect(Number(older.order_info.active_discount)).toBeCloseTo(shown, 2)
    }
  })
  it('charges the extras of a drink for every cup', async () => {
    const { ask, world } = visitor()
    sell(world)
    const amounts = ['add_price', 'stamp_price', 'cap_price'] as const
    for (const extra of amounts) {
      const { id, num } = world.orders!.find(order => order[extra] && !order.active_id)!
      const { list } = (await ask('/new_admin/order/info', { orders_id: String(id) })).data
      const { money, detail } = list as unknown as { money: string; detail: Record<string, string>[] }
      const each = ['price', 'stamp_price', 'cap_price'].reduce((sum, name) => sum + Number(detail[0]![name]), 0)
      expect(Number(money)).toBeCloseTo(each * num, 2)
    }
  })
  it('charges a ride only once, for the minutes in the request', async () => {
    const { ask, world } = at(car!, { orders_state: 10, ask: 2, pay_money: 0 })
    const settle = () => ask('/nomall/car/accomplishAgentOrder', { orders_out: 'DD0000000001', time: '20' })
    expect([(await settle()).state, (await settle()).state]).toEqual([1, 0])
    // The first ten minutes cost 0.5 each, the others 0.3.
    expect(world.orders![0]).toMatchObject({ pay_money: 8, orders_state: 20, ask: 3 })
  })
  it('lists unpaid goods of a weighing cabinet until they are charged', async () => {
    const { ask } = at(scales!, { orders_state: 10, pay_money: 0 })
    const unpaid = async () => (await ask('/freshmall/Userorder/noPayOrder')).data as unknown as Row[]
    expect(await unpaid()).toMatchObject([{ orders_id: 1, orders_type: 6 }])
    expect(await ask('/freshmall/My/getOrdersDetail', { orders_id: '1' })).toMatchObject({ state: 1 })
    await ask('/freshmall/userorder/saveOrder', { orders_id: '1', type: '1', money: '0' })
    expect(await unpaid()).toEqual([])
  })
  it.each([
    ['/new_admin/order/list', { keyword: 'Grace Chen' }],
    ['/new_admin/order/list', { keyword: '13700000000' }],
    ['/new_admin/order/list', { machine_id: '860921043' }],
    ['/new_admin/order/list', { machine_id: '43' }],
    ['/nomall/refund/get_order_list_test', { wd: '860921043' }],
    ['/nomall/refund/get_order_list_test', { machine_place_id: '1', machine_group_id: '1', machine_has_type: '1' }],
    ['/nomall/refund/get_order_list_test', { star_time: '2026-01-02 00:00', end_time: '2026-01-02 23:59' }],
  ])('%s finds orders by %j', async (path, fields) => {
    const { ask, world } = at(43, { user_id: 5001, time: '2026-01-02 12:00:00' })
    world.orders!.push(anOrder({ id: 2, machine_id: 77, user_id: 5002, time: '2026-01-03 12:00:00' }))
    const reply = (await ask(path, fields)) as Partial<Reply> & { list?: Row[] }
    expect((reply.list ?? reply.data!.list).map(row => row.orders_id)).toEqual([1])
  })
})

it('puts the newest orders on the first page of the refund list, in no order within the page', async () => {
  const orders = Array.from({ length: 50 }, (_, n) => anOrder({ id: 50 - n, machine_id: 43 }))
  const { ask } = visitor({ ...makeWorld(), orders })
  const page = async (page: string) => {
    const { list } = (await ask('/nomall/refund/get_order_list_test', { page })) as unknown as { list: Row[] }
    return list.map(row => Number(row.orders_id))
  }
  const first = await page('1')
  expect(Math.min(...first)).toBe(31)
  expect(first[0]).not.toBe(50)
  expect(Math.max(...(await page('3')))).toBe(10)
})

it('leaves cash payments off the daily bill', async () => {
  const time = `${dayFromNow(0)} 08:00:00`
  const orders = [anOrder({ time, pay_money: 5 }), anOrder({ time, pay_money: 7, pay_type: 3 })]
  const { data } = await visitor({ ...makeWorld(), orders }).ask('/nomall/agent/agent_info', { info_type: '2' })
  expect(data).toMatchObject({ list: [{ money: '5.00' }], money: { money: '5.00' } })
})

it('allows one payout a day for each kind of machine', async () => {
  const { ask } = visitor()
  const key = keyOf(example.sessionPassPhrase)
  const pay = async (style: string, password = 'secret1') => {
    const pass = encrypt(password, key, key)
    return (await ask('/nomall/withdraw/agentWithdraw', { pass, style, type: '1', amount: '10', openid: 'o-7' })).state
  }
  expect([await pay('1', 'wrong'), await pay('1'), await pay('1'), await pay('2')]).toEqual([0, 1, 0, 1])
})

describe('statistics', () => {
  const { ask, world } = visitor()
  const money = async (path: string, fields: Record<string, string>) => {
    const { list } = (await ask(path, fields)).data
    const rows = ([] as Row[]).concat(list)
    return Math.round(rows.reduce((all, row) => all + Number(row.pay_money) * 100, 0))
  }
  const total = '/new_admin/order/total'
  const week = { begin_time: `${dayFromNow(-6)} 00:00:00`, end_time: `${dayFromNow(0)} 23:59:59` }

  it.each([
    ['by day', '/new_admin/order/static'],
    ['by goods', '/new_admin/good/static'],
  ])('counts the same revenue %s as in total', async (_, path) => {
    const all = await money(total, week)
    expect(all).toBeGreaterThan(0)
    expect((await money(path, { ...week, page: '1' })) + (await money(path, { ...week, page: '2' }))).toBe(all)
  })

  it('divides the total revenue among the groups, and the revenue of a group among its machine families', async () => {
    const all = await money(total, week)
    const groups = await Promise.all(
      [1, 2, 3, 4, 5, 6, 7, 8].map(id => money(total, { ...week, machine_group: `${id}` })),
    )
    expect(groups.reduce((sum, one) => sum + one)).toBe(all)
    const families = await Promise.all(
      Array.from({ length: 18 }, (_, n) => money(total, { ...week, machine_group: '1', machine_type: `${n + 1}` })),
    )
    expect(families.reduce((sum, one) => sum + one)).toBe(groups[0])
  })

  it('counts only the sales under the requested profit-sharing agreement, and divides their profit among the accounts', async () => {
    const figures = async (fields: Record<string, string>) =>
      (await ask('/nomall/tongji/get_yingshou', { type: 'month', ...fields })) as unknown as Row & {
        orders_list: Row[]
      }
    const [all, one] = [await figures({}), await figures({ share_id: '2' })]
    expect(all.orders_list).toHaveLength(3)
    expect(one.orders_list).toMatchObject([{ m_share_id: 2, money: one.pay_money }])
    const [operator, office] = [
      one.orders_list[0]!,
      (await figures({ share_id: '2', account_id: '12' })).orders_list[0]!,
    ]
    expect(Number(operator.profit) + Number(office.profit)).toBeCloseTo(Number(one.orders_pro), 1)
  })

  /** The lines of the file behind a link. */
  async function linesOf(link: unknown) {
    const file = await createStandIn(world).handle(new Request(new URL(String(link), 'http://stand-in')))
    return (await file.text()).split('\n')
  }
  it('exports only the requested rows', async () => {
    const { url } = (await ask('/new_admin/good/export', { ...week, cate_id: '1' })).data
    const { list } = (await ask('/new_admin/good/static', { ...week, cate_id: '1', pagesize: '999' })).data
    const lines = await linesOf(url)
    expect(lines).toHaveLength(list.length + 1)
    expect(lines[0]).toContain('"Product","Units ordered"')
  })

  it.each([
    ['a place', '/nomall/tongji/exports', { etype: '1', machine_place_id: '2' }, '/nomall/tongji/get_yingshou', '2'],
    ['a community', '/nomall/tongji/networkProfitExports', { share_id: '4' }, '/nomall/tongji/networkProfit', '4'],
  ])('exports only the sales under the profit-sharing agreement of %s', async (_, path, fields, counted, share_id) => {
    const date = dayFromNow(0).slice(0, 7).replace('-', '')
    const lines = await linesOf((await ask(path, { ...fields, date })).data.list)
    const reply = await ask(counted, { type: 'month', share_id })
    const { orders_count, total_count } = { ...reply, ...reply.data } as Row
    expect(lines).toHaveLength(Number(orders_count ?? total_count) + 1)
  })

  it('escapes texts that a spreadsheet would run as formulas', async () => {
    const names = ['=1+1', '+86 138', '-5% today', '@home', '-5', 'Cola "-1" tin']
    world.goods.slice(0, names.length).forEach((goods, n) => (goods.master_title = names[n]!))
    const text = (await linesOf((await ask('/new_admin/good/export', week)).data.url)).join('\n')
    for (const cell of [`"'=1+1"`, `"'+86 138"`, `"'-5% today"`, `"'@home"`, '"-5"', '"Cola ""-1"" tin"'])
      expect(text).toContain(cell)
  })
})

it("doesn't let a browser display an uploaded SVG, which can hold scripts", async () => {
  const { send } = visitor()
  const form = new FormData()
  form.append('image', new File(['<svg/>'], 'a.svg', { type: 'image/svg+xml' }))
  const { data } = (await (await send('/nomall/wx/uploads', form)).json()) as { data: { list: string } }
  expect((await send(data.list, '')).headers.get('Content-Type')).toBe('application/octet-stream')
})

it('refuses an upload without a file', async () => {
  expect(await visitor().ask('/nomall/wx/uploads')).toMatchObject({ state: 0 })
})

describe('the initial records are consistent', () => {
  const world = makeWorld()
  sell(world)
  it.each([
    ['machines', 'machine_place_id', 'places'],
    ['machines', 'machine_group_id', 'groups'],
    ['machines', 'machine_customer_id', 'contacts'],
    ['clerks', 'machine_id', 'machines'],
    ['restockOrders', 'machine_id', 'machines'],
    ['restockOrders', 'staff_id', 'clerks'],
    ['goods', 'master_cate', 'categories'],
    ['goods', 'label', 'tags'],
    ['orders', 'machine_id', 'machines'],
    ['orders', 'master_id', 'goods'],
    ['orders', 'user_id', 'members'],
    ['orders', 'active_id', 'activities'],
    ['members', 'level_id', 'levels'],
    ['members', 'sp_member_id', 'members'],
    ['recharges', 'user_id', 'members'],
    ['recharges', 'recharge_id', 'rechargePlans'],
    ['pickupCodes', 'machine_id', 'machines'],
    ['activities', 'active_machine_id', 'machines'],
    ['activities', 'active_goods_id', 'goods'],
    ['activities', 'coupon_id', 'coupons'],
    ['adverts', 'machine_id', 'machines'],
    ['adverts', 'source_id', 'materials'],
    ['pushes', 'picture_machine_id', 'machines'],
    ['subAccounts', 'role_id', 'roles'],
    ['reminders', 'machine_id', 'machines'],
  ] as const)('%s.%s names existing %s', (name, field, target) => {
    const known = new Set((world[target] as Row[]).map(row => row[tables[target].id]))
    const rows = (world[name] as Row[]).filter(row => row.active_range !== 2) // 2: for communities, not machines
    const named = rows.flatMap(row => ids(String(row[field]))).filter(id => id !== 0)
    expect(named.length).toBeGreaterThan(0)
    expect(named.filter(id => !known.has(id))).toEqual([])
  })
  it('a member has the same name everywhere', () => {
    const names = new Map(world.members.map(({ user_id, name }) => [user_id, name]))
    expect(world.complaints.filter(({ member_id, member_name }) => names.get(member_id) !== member_name)).toEqual([])
    const promoters = world.recharges.map(one => one.tg_nickname).filter(Boolean)
    expect(promoters.length).toBeGreaterThan(0)
    expect(promoters.filter(name => ![...names.values()].includes(name))).toEqual([])
  })
  it('a member has the same points and coins in the list and on his page', async () => {
    const { ask } = visitor(world)
    const { balance_gold, integral, user_id } = world.members.find(one => one.balance_gold % 2 && one.integral % 2)!
    const { list } = (await ask('/nomall/coupon/user_detail', { user_id: String(user_id) })).data
    const parts = (list as unknown as { integral: { coin: number; integral: number }[] }).integral
    const sum = (name: 'coin' | 'integral') => parts.reduce((all, part) => all + part[name], 0)
    expect([sum('coin'), sum('integral')]).toEqual([balance_gold, integral])
  })
  it('every machine has another one of its model, to copy settings to', () => {
    const models = world.machines.map(one => [one.machine_has_type, one.machine_has_dev, one.machine_has_screen].join())
    expect(models.filter(model => models.indexOf(model) === models.lastIndexOf(model))).toEqual([])
  })
  it('a machine is short of goods exactly if one of its lanes is', () => {
    const short = world.machines.filter(machine => !machine.machine_is_warn)
    const lacking = world.machines.filter(one => storedLanes(world, one.machine_id).some(lane => !lane.machine_is_warn))
    expect(lacking).toEqual(short)
  })
  it('a recommended drink exists on its machine', () => {
    for (const { picture_machine_id, picture_goods_id } of world.pushes)
      expect(drinksOf(world, picture_machine_id).map(drink => drinkRow(drink).coll_goods_id)).toContain(
        picture_goods_id,
      )
  })
  it('a pick-up code and its order name the same machine and number of goods', async () => {
    const { ask } = visitor(world)
    for (const { self_orders_id, self_goods_num, machine_id } of world.pickupCodes) {
      const { machine_info, goods_list } = (await ask('/nomall/refund/get_order_detail', {
        orders_id: String(self_orders_id),
      })) as unknown as { machine_info: Row; goods_list: Row | Row[] }
      expect(machine_info.machine_id).toBe(machine_id)
      expect([goods_list].flat().reduce((sum, line) => sum + Number(line.detail_goods_num), 0)).toBe(self_goods_num)
    }
  })
})

describe('refuses a pick-up code', () => {
  const pieces = (...sent: object[]) => ({ shopp_arr: JSON.stringify({ orderReqs: sent }) })
  const cola = { channel_id: 43002, goods_id: 543002, goods_num: 1 }
  const tea = { coll_goods_id: 118_000, goods_num: 1, temp: 0, sweet: 0, detail: [] }
  it.each<[string, machine: number, fields: Record<string, string>]>([
    ['no goods', 43, pieces()],
    ['goods that a lane does not hold', 43, pieces({ ...cola, goods_id: 5 })],
    ['more than ten pieces', 43, pieces(cola, { ...cola, goods_num: 10 })],
    ['more than four cups of juice', 224, { channel_name: '01', goods_num: '5' }],
    ['an add-on that a drink does not have', 118, pieces({ ...tea, detail: [{ channel_id: 118_001 }] })],
    ["a sweetness that the drink doesn't offer", 118, pieces({ ...tea, coll_goods_id: 118_007, sweet: 1 })],
    ['a machine that accepts no codes', 77, pieces(cola)],
  ])('for %s', async (_, machine, fields) => {
    const { ask, world } = visitor()
    const before = world.pickupCodes.length
    const code = String(860_921_000 + machine)
    const reply = await ask('/nomall/machine/machine_remote_control', { code, type: '7', style: '2', ...fields })
    expect([reply.state, world.pickupCodes.length]).toEqual([0, before])
  })
})

it("distinguishes the server's paths from the app's own files", () => {
  const asked = [
    '/',
    '/index.html',
    '/assets/start.js',
    '/src/main.ts',
    '/nomall/wx/uploads',
    '/pictures/1.png',
    '/pay.png',
  ]
  expect(asked.filter(isServerPath)).toEqual(['/nomall/wx/uploads', '/pictures/1.png', '/pay.png'])
})

it('continues a street in the next tile of the map', async () => {
  const streetsOf = async (column: number) => {
    const reply = await createStandIn().handle(new Request(`http://stand-in/tiles/16/${column}/27026.svg`))
    const streets = (await reply.text()).matchAll(/M(-?\d+) (-?\d+)L(-?\d+) (-?\d+)(?=[M"])/g)
    return [...streets].map(([, ...numbers]) => numbers.map(Number) as [number, number, number, number])
  }
  const crossing = (await streetsOf(54650)).filter(([from, , to]) => from < 256 && to > 256)
  expect(crossing.length).toBeGreaterThan(2)
  expect(await streetsOf(54651)).toEqual(
    expect.arrayContaining(crossing.map(([x1, y1, x2, y2]) => [x1 - 256, y1, x2 - 256, y2])),
  )
})

it('gives a machine the same initial lanes and drinks, even if goods have been added', () => {
  const [world, more] = [makeWorld(), makeWorld()]
  for (const master_cate of [1, 6]) more.goods.unshift(aGoods({ master_id: more.nextId++, master_cate }))
  for (const machine_id of [43, 118]) {
    expect(storedLanes(more, machine_id)).toEqual(storedLanes(world, machine_id))
    expect(drinksOf(more, machine_id)).toEqual(drinksOf(world, machine_id))
  }
})

it.each([
  ['ignores another value', { id: 2, machines: [] }, true],
  ['notices an added field', { id: 1, machines: [], title: '' }, false],
  ['notices a renamed field', { id: 1, machine: [] }, false],
  ['notices another type of value', { id: '1', machines: [] }, false],
])('compares only the structure of records: %s', (_, record, same) => {
  expect(JSON.stringify(structureOf(record)) === JSON.stringify(structureOf({ id: 1, machines: [] }))).toBe(same)
})
