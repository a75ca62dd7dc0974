import { dayFromNow, timeAgo } from '../clock'
import { table, type Row } from '../table'

/** Who shares the profit of a community (`type` 1) or a place (2); `of` is its id. Rates in percent. */
export interface Share {
  share_id: number
  share_title: string
  type: 1 | 2
  of: number
  detail: { id: number; rate: number }[]
}
/** What the other accounts leave is the operator's. */
export const restOf = ({ detail }: Share): number => 100 - detail.reduce((all, { rate }) => all + rate, 0)

const shares: [title: string, type: Share['type'], of: number][] = [
  ['中央车站分成', 2, 1],
  ['大学城分成', 2, 2],
  ['滨江“老码头”文化创意街区步行道东侧连廊联合运营分成', 2, 8],
  ['滨江花园', 1, 1],
  ['科技园青年公寓（三期）', 1, 2],
]

/** `status`: 1 running, 2 done, 3 failed; `style`: 1 weighing cabinets, 2 children's cars. */
export const withdrawals = table('id', {
  id: 0,
  style: 1,
  type: 1,
  money: 0,
  status: 2,
  ctime: '',
  name: '',
  mobile: '',
  avatar: '',
  openid: '',
  wx_name: '',
})

export const renewals = table(
  'orders_id',
  {
    orders_id: 0,
    orders_out: '',
    orders_time: '',
    orders_pay_time: '',
    orders_pay_method: '微信支付',
    orders_trade: '',
    orders_pay_money: 30,
    orders_rate: 0,
    orders_discount: 0,
    orders_state: 20,
    orders_year: 1,
    /** The renewed machines with their old and their new end. */
    machines: [] as { machine_id: number; detail_time: string; detail_new_time: string }[],
  },
  id => ({ orders_out: `XF${String(id).padStart(8, '0')}` }),
)

const ways = { set: 1, mess: 1, mail: 0, wx: 0 }
const nobody = { name: '', phone: '', email: '' }
const staff = { set: 0, mess: 0, mail: 0, detail: [nobody, nobody, nobody] }

/** Records of which the operator has one each, by name. */
const singles: Record<'operator' | 'merchant' | 'aggregated' | 'second' | 'malaysia' | 'promotion', Row> = {
  operator: {
    agent_entry_status: 1,
    agent_adapay_status: 1,
    heli_status: 'NONE',
    agent_order_no: '',
    bocmacau: '',
    pay_type: 'cn',
    agent_tel: '13800138000',
    agent_job_pic: '/pictures/papers/licence.svg',
    agent_ws_pic: '',
    agent_message: {
      money: ways,
      goods: { ...ways, staff },
      bad: { ...ways, staff },
      system: { ...ways, staff },
    },
  },
  merchant: {
    add_merchant_type: 1,
    add_idcard_front: '/pictures/papers/front.svg',
    add_idcard_reverse: '/pictures/papers/back.svg',
    add_idcard_name: '王小明',
    add_idcard_number: '330100199001011234',
    add_idcard_validity: '20200101,长期',
    add_settlement: 1,
    add_bankcard: '/pictures/papers/card.svg',
    add_bankcard_number: '6222020200012345678',
    add_bankcard_title: '中国工商银行',
    add_bankcard_pro: '浙江省',
    add_bankcard_city: '杭州市',
    add_bankcard_area: '西湖区',
    add_branchcard_title: '中国工商银行杭州西湖支行',
    add_agent_title: '每日鲜便利',
    add_agent_pro: '浙江省',
    add_agent_city: '杭州市',
    add_agent_area: '西湖区',
    add_agent_street: '中山路 188 号',
    add_agent_door: '/pictures/shop/door.svg',
    add_agent_indoor: '/pictures/shop/room.svg',
    add_agent_mobile: '13800138000',
    add_agent_email: 'demo@example.com',
    open_app: 'PUBLIC',
    open_rate: '',
    wx_rate: '',
    agent_adapay_status: 0,
  },
  aggregated: {},
  second: { agent_is_new: 0, state: -1, mobile: '' },
  malaysia: { client_id: '', client_secret: '', private_key: '', public_key: '', store_id: '' },
  promotion: { point: 100, push_point: 20, push_image: '/pictures/invitations/1.svg' },
}

export const accountRecords = (machines: { machine_id: number }[]) => ({
  singles,
  refundLimit: 0,
  shares: shares.map(([share_title, type, of], n): Share => ({
    share_id: n + 1,
    share_title,
    type,
    of,
    detail: n % 2 ? [{ id: 12, rate: 20 }] : [{ id: 13, rate: 15 }],
  })),
  communities: [
    { network_id: 1, network_title: '滨江花园', network_out: 'SQ0001' },
    { network_id: 2, network_title: '科技园青年公寓（三期）', network_out: 'SQ0002' },
  ],
  withdrawals: Array.from({ length: 13 }, (_, n) =>
    withdrawals.make({
      id: n + 1,
      style: 1 + (n % 2),
      type: 1 + (n % 3 ? 0 : 1),
      money: 100 + n * 35.5,
      status: n ? 2 + (n % 6 === 5 ? 1 : 0) : 1,
      ctime: timeAgo(20 + n * 900),
      name: '王小明',
      mobile: '13800138000',
      wx_name: '小明',
    }),
  ),
  renewals: [
    renewals.make({
      orders_id: 1,
      orders_time: timeAgo(60 * 24 * 40),
      orders_pay_time: timeAgo(60 * 24 * 40),
      orders_trade: '4200001234202601',
      orders_pay_money: 60,
      machines: machines.slice(0, 2).map(({ machine_id }) => ({
        machine_id,
        detail_time: dayFromNow(-40),
        detail_new_time: dayFromNow(325),
      })),
    }),
  ],
})
