import { afterEach, expect, it, vi } from 'vitest'
import { usePhone } from '@/platform/phone'
import { agent } from '@/session/agent'
import * as drinks from './drinks'
import * as entry from './entry'
import * as goods from './goods'
import * as lanes from './lanes'
import * as machines from './machines'
import * as marketing from './marketing'
import * as members from './members'
import type { Answer } from './operation'
import * as orders from './orders'
import * as recipes from './recipes'
import * as restocking from './restocking'
import * as statistics from './statistics'

vi.hoisted(() => vi.stubGlobal('location', new URL('http://server')))
usePhone({ sendChange: (...change) => fetch(...change) })

/** An operation whose request or reply differs from the usual form. */
interface Case {
  name: string
  call: () => Promise<Answer<unknown>>
  /** Method, path and fields. */
  sent: string
  /** The reply's body. Default: a success without data. */
  reply?: unknown
  /** The reply's HTTP status. */
  http?: number
  /** The value that the operation returns. */
  gives?: unknown
  /** The operation reports a refusal. */
  refused?: true
}

/** The fields that `request` adds: the account and `os`, the kind of client. */
const account = 'account_id=12&account_level=2'
const usual = `${account}&os=3`
const done = { state: 1, msg: '', data: [] }
const data = (data: unknown) => ({ state: 1, msg: '', data })
const list = (list: unknown, more = {}) => data({ list, ...more })

const parameters = {
  code: 'A',
  code_list: 'A,B',
  gameSetup: 0,
  recharge: 0,
  countDown: 300,
  setMachinePwd: 1,
  machinePwd: '123456',
  machine_rep_pwd: '',
  disinfect: 0,
  disindectTime: 0,
  powerSaveMode: '0,1',
  powerSaveTime: '1,2',
  softness: 0,
  outOrder: 0,
  outFoodTimeList: '',
  machine_collocation_num: 1,
  wash_type: 0,
  wash_set: 0,
  juice_time: 0,
  machine_tax: '',
}
const lane = { channel_id: 5, channel_name: '01' }
const line = { goods_title: 'Cola' }
const period = { agent_id: 7, begin_time: '', end_time: '' }

const cases: Case[] = [
  {
    name: 'loads the version record from a file',
    call: () => entry.checkAndroidVersion(),
    sent: `GET /apk/agent/release_v1/version.json?${usual}`,
    reply: { data: { versionName: '1.2.0' } },
    gives: { versionName: '1.2.0' },
  },

  {
    name: "sends `os` 2 with a machine's parameters",
    call: () => machines.changeParaSetting(parameters),
    sent: `POST /dev req_type=gen_machine_set&os=2&code=A&code_list=A,B&gameSetup=0&recharge=0&countDown=300&setMachinePwd=1&machinePwd=123456&machine_rep_pwd=&disinfect=0&disindectTime=0&powerSaveMode=0,1&powerSaveTime=1,2&softness=0&outOrder=0&outFoodTimeList=&machine_collocation_num=1&wash_type=0&wash_set=0&juice_time=0&machine_tax=&${account}`,
  },
  {
    name: 'dispenses goods by a JSON request',
    call: () =>
      machines.remoteOutGoods({
        code: 'A',
        channel_name: '03,04',
        goods_num: null,
        shopp_arr: [{ channel_id: 3, goods_id: 9, goods_num: 1 }],
      }),
    sent: 'POST /nomall/machine/machine_remote_control {"code":"A","channel_name":"03,04","type":7,"shopp_arr":[{"channel_id":3,"goods_id":9,"goods_num":1}],"style":1,"goods_num":null,"account_id":12,"account_level":2,"os":3}',
  },
  {
    name: 'dispenses juice without a list of goods',
    call: () => machines.remoteOutGoods({ code: 'A', channel_name: '01', shopp_arr: null, goods_num: 1 }),
    sent: 'POST /nomall/machine/machine_remote_control {"code":"A","channel_name":"01","type":7,"shopp_arr":null,"style":1,"goods_num":1,"account_id":12,"account_level":2,"os":3}',
  },
  {
    name: 'reads game settings from `data` itself, not from `data.list`',
    call: () => machines.getMachineInit({ code: 'A' }),
    sent: `POST /dev req_type=init&code=A&${usual}`,
    reply: data({ machine_game_total: 30, machine_game_set: 5, machine_game_price: '2.00', machine_game_pay: 1 }),
    gives: { machine_game_total: 30, machine_game_set: 5, machine_game_price: '2.00', machine_game_pay: 1 },
  },
  {
    name: "also returns a machine's fields under the names that other lists use",
    call: () =>
      machines.getMachineNew({
        keyword: '',
        machine_id: '',
        machine_type: 5,
        machine_group: '',
        machine_state: 0,
        agent_id: 7,
        page: 1,
      }),
    sent: `POST /new_admin/machine/device_list keyword=&machine_id=&machine_type=5&machine_group=&machine_state=0&agent_id=7&page=1&${usual}`,
    reply: list([{ machine_type: 5, machine_dev: 203, off_state: 2, machine_screen: 1 }], { count: '41' }),
    gives: {
      count: 41,
      rows: [
        {
          machine_type: 5,
          machine_dev: 203,
          off_state: 2,
          machine_screen: 1,
          machine_has_type: 5,
          machine_has_dev: 203,
          machine_off_state: 2,
          machine_has_screen: 1,
        },
      ],
    },
  },

  {
    name: "also returns a lane's fields under the names that the older list uses",
    call: () => lanes.getCargoWayListNew({ machine_id: 1, machine_dev: 2 }),
    sent: `POST /new_admin/channel/list machine_id=1&machine_dev=2&${usual}`,
    reply: list([{ ...lane, channel_name_show: '11', goods_id: 0, goods_title: '', goods_price: '2.50' }]),
    gives: [
      expect.objectContaining({ ...lane, new_channel_name: '11', channel_goods_id: 0, channel_goods_price: '2.50' }),
    ],
  },
  {
    name: 'reads lockers in use from `data` itself',
    call: () => lanes.checkCabinetCanUse({ machine_id: 1, channel_id: '5,6' }),
    sent: `POST /nomall/network/getOrdersMachine machine_id=1&channel_id=5,6&${usual}`,
    reply: data([{ channel_id: 5, use: 1 }]),
    gives: [{ channel_id: 5, use: 1 }],
  },
  ...[
    {
      name: 'assigning a template is refused by `state` 0',
      reply: { state: 0, msg: 'no' },
      refused: true,
    },
    { name: 'assigning a template succeeds without a `state`', reply: {}, gives: {} },
    { name: 'assigning a template is refused by HTTP status 500', reply: {}, http: 500, refused: true },
  ].map(
    what =>
      ({
        ...what,
        call: () => lanes.allocateMachineFormwork({ temp_id: 3, machine_id: '1,2' }),
        sent: `POST /nomall/template/template_machine temp_id=3&machine_id=1,2&${usual}`,
      }) as Case,
  ),

  ...[
    {
      name: 'reads drinks of a coffee machine',
      reply: data({ detail: [{ cate_id: 1 }] }),
      gives: [{ cate_id: 1 }],
    },
    { name: 'reads drinks of an ice-cream machine', reply: data([{ cate_id: 0 }]), gives: [{ cate_id: 0 }] },
  ].map(what => ({
    ...what,
    call: () => drinks.getCollocation({ code: 'A' }),
    sent: `POST /dev req_type=gen_cream_cate&code=A&${usual}`,
  })),
  {
    name: 'reads the cotton candies of a machine',
    call: () => drinks.getCandyCollocation({ machine_id: 1, coll_cate_id: '' }),
    sent: `POST /nomall/goods/cotton_collocation machine_id=1&coll_cate_id=&${usual}`,
    reply: list([{ detail: [{ id: 4 }] }]),
    gives: [{ id: 4 }],
  },
  {
    name: 'keeps each picture for latte art at its position',
    call: () => drinks.getLatteArtImgs({ machine_code: 'A' }),
    sent: `POST /new_admin/machine/stamp_pic_list machine_code=A&${usual}`,
    reply: list('/1.png,,/3.png'),
    gives: ['/1.png', '', '/3.png'],
  },

  {
    name: 'reads a machine and its restocking orders',
    call: () => restocking.getMachineRepOrder({ staff_id: 3, machine_id: 1 }),
    sent: `POST /nomall/replenishment/replenishment_machine_detail staff_id=3&machine_id=1&${usual}`,
    reply: list({ machine_code: 'A' }, { order: [{ rep_id: 8 }] }),
    gives: { machine: { machine_code: 'A' }, orders: [{ rep_id: 8 }] },
  },
  {
    name: 'reads the categories of cloud goods',
    call: () => goods.getCloudGoodsList(),
    sent: `POST /nomall/goods/yun_index page=1&keywords=&cate_id=&${usual}`,
    reply: list([{ goods_id: 1 }], { cate: [{ cate_id: 2 }] }),
    gives: [{ cate_id: 2 }],
  },
  {
    name: 'loads the presets for sweetness by GET',
    call: () => recipes.temperatureOrSweet({ agent_id: 7, type: 1 }),
    sent: `GET /nomall/collocation/sweet_set?agent_id=7&type=1&page=0&${usual}`,
    reply: list([{ title: 'Less' }]),
    gives: [{ title: 'Less' }],
  },

  {
    name: 'reads refunds from a reply without `state` and `data`',
    call: () => orders.getRefundList({ agent_id: 7, state: undefined, page: 1, wd: 'x', result: 2 }),
    sent: `POST /nomall/refund/get_order_list_test agent_id=7&page=1&wd=x&result=2&${usual}`,
    reply: { list: [{ orders_id: 1 }], count: { count: 30, refund_count: 4 } },
    gives: { rows: [{ orders_id: 1 }], count: 30, refund_count: 4 },
  },
  ...[
    { name: 'reads the lines of an order', reply: { order_info: {}, goods_list: [line, line] }, gives: [line, line] },
    {
      name: 'reads the only line of a juice order',
      reply: { order_info: {}, goods_list: line },
      gives: [line],
    },
  ].map(({ gives, ...what }) => ({
    ...what,
    gives: { order_info: {}, machine_info: {}, goods_list: gives },
    call: () => statistics.getOrderDetail({ orders_id: 1, type: 4 }),
    sent: `POST /nomall/refund/get_order_detail orders_id=1&type=4&${usual}`,
  })),
  {
    name: 'reports HTTP status 404 for an order as a refusal',
    call: () => orders.getRefundOrderDetail({ orders_id: 1, type: 4 }),
    sent: `POST /nomall/refund/get_order_detail orders_id=1&type=4&${usual}`,
    reply: { order_info: {}, goods_list: [] },
    http: 404,
    refused: true,
  },
  {
    name: 'loads the refund limit by GET',
    call: () => orders.settingRefund.read({ agent_id: 7 }),
    sent: `GET /nomall/refund/get_refund_set?agent_id=7&${usual}`,
    reply: { refund_set: 0 },
    gives: 0,
  },
  {
    name: 'saves a refund limit of 0',
    call: () => orders.settingRefund.save({ agent_id: 7, refund_set: 0 }),
    sent: `POST /nomall/refund/get_refund_set agent_id=7&refund_set=0&${usual}`,
  },
  {
    name: 'reads unpaid orders from `data` itself',
    call: () => orders.getAbnormalOrders({ agent_id: 7 }),
    sent: `POST /freshmall/Userorder/noPayOrder agent_id=7&door_type=1&${usual}`,
    reply: data([{ orders_id: 1, orders_out: 17 }]),
    gives: [{ orders_id: 1, orders_out: '17' }],
  },

  {
    name: 'loads profit shares by GET',
    call: () => statistics.profitOrCommission({ agent_id: 7, type: 2 }),
    sent: `GET /nomall/account/config?agent_id=7&style=1&type=2&${usual}`,
    reply: list([]),
    gives: [],
  },
  {
    name: "reads a place's orders from a reply without `state` and `data`",
    call: () =>
      statistics.placeStaOrders({
        agent_id: 7,
        type: 'today',
        start_time: '',
        end_time: '',
        share_id: 0,
        account_id: 12,
        page: 1,
      }),
    sent: `POST /nomall/tongji/place_order agent_id=7&type=today&start_time=&end_time=&share_id=0&account_id=12&page=1&is_commission=1&account_level=2&os=3`,
    reply: { detail: [{ orders_id: 1, time: '2026-05-01' }] },
    gives: [{ orders_id: 1, orders_time: '2026-05-01' }],
  },
  ...[
    { name: 'returns the full address of an export', reply: data({ url: '/a.csv' }), gives: 'http://server/a.csv' },
    { name: 'reports an export without an address as a refusal', reply: data({ url: '' }), refused: true as const },
  ].map(what => ({
    ...what,
    call: () => statistics.exportRevenueReport(period),
    sent: `POST /new_admin/order/export agent_id=7&begin_time=&end_time=&machine_id=&machine_group=&machine_type=&${usual}`,
  })),
  {
    name: 'leaves the address of a report unchanged if it includes the host',
    call: () => statistics.communityReport({ agent_id: 7, date: '202605', network_id: 2 }),
    sent: `POST /nomall/tongji/networkExports agent_id=7&date=202605&network_id=2&${usual}`,
    reply: list('https://files/a.csv'),
    gives: 'https://files/a.csv',
  },

  ...[
    { call: lanes.getCargoWayList, path: '/nomall/channel/index' },
    { call: lanes.getCargoWayListNew, path: '/new_admin/channel/list' },
  ].map(({ call, path }) => ({
    name: `removes the comma from a stock of 1,234: ${path}`,
    call: () => call({ machine_id: 7, machine_dev: 1 }),
    sent: `POST ${path} machine_id=7&machine_dev=1&${usual}`,
    reply: list([{ channel_id: 1, channel_stock: '1,234', channel_capacity: '12,000.00', channel_warn: 5 }]),
    gives: [{ channel_id: 1, channel_stock: '1234', channel_capacity: '12000.00', channel_warn: 5 }],
  })),
  {
    name: "switches a member's payment password off, and sends no other settings",
    call: () => members.setPwdAndIC({ uid: 5, agent_id: 7, on_off: 2 }),
    sent: `POST /nomall/coupon/saveUserInfo uid=5&agent_id=7&on_off=2&${usual}`,
  },
  {
    name: "reads a member's recharges with their totals",
    call: () => members.getConsumeRecord({ agent_id: 7, user_id: 5, type: 1, page: 1, start: 'a', end: 'b' }),
    sent: `POST /nomall/coupon/consumption_log agent_id=7&user_id=5&type=1&page=1&start=a&end=b&${usual}`,
    reply: list({ pay_num: 2 }, { detail: [{ orders_id: 1 }], count: 2 }),
    gives: { totals: { pay_num: 2 }, rows: [{ orders_id: 1 }], count: 2 },
  },
  {
    name: 'reads an empty blacklist',
    call: () => members.blackList({ agent_id: 7, search: '', page: 1 }),
    sent: `POST /nomall/agent/blacklist agent_id=7&search=&page=1&pagesize=10&${usual}`,
    reply: data(null),
    gives: [],
  },

  {
    name: 'sends no `os` with coupons',
    call: () => marketing.putInCoupon({ coupon_id: 3, coupon_state: 4 }),
    sent: `POST /nomall/Coupon/index req_type=4&coupon_id=3&coupon_state=4&${account}`,
  },
  {
    name: 'reads activities, and the priorities in use',
    call: () => marketing.getActive({ active_agent_id: 7, page: 1, state: 0, keywords: '' }),
    sent: `POST /nomall/Active/index req_type=3&active_agent_id=7&page=1&state=0&keywords=&type=1&${account}`,
    reply: list([{ active_id: 1 }], { first: [1, 4] }),
    gives: { rows: [{ active_id: 1 }], first: [1, 4], count: 0 },
  },
]

afterEach(() => vi.unstubAllGlobals())

it.each(cases)('$name', async ({ call, sent, reply = done, http = 200, gives, refused }) => {
  agent.agent_info = { identity: 1, account_id: 12, account_level: 2, token: 'token' }
  const requests: string[] = []
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    requests.push([method, decodeURIComponent(address.replace('http://server', '')), body].filter(Boolean).join(' '))
    return Response.json(reply, { status: http })
  })

  const answer = await call()

  expect(requests.map(decodeURIComponent)).toEqual([sent])
  expect(answer).toMatchObject({ ok: !refused })
  expect(answer.lost).toBeUndefined()
  expect(answer.ok && answer.value).toEqual(refused ? false : gives)
})
