/*
 * Supplies the starting data of operators' accounts: profit shares, payouts, renewal orders and
 * one-of-a-kind records such as the profile and payment registrations. While the module loads,
 * `newSingles` lays the given fields over defaults to fill the map of operators. `accountRecords`
 * then copies that map deeply and builds the lists next to it, so a caller can change its result
 * without touching the constants here. It needs the machines first, because the renewal order
 * refers to their ids.
 */
import { dayFromNow, timeAgo } from '../clock'
import { table, type Row } from '../table'

/** `of`: the id of a community (`type` 1) or a place (2). `rate`: the percentage of its profit that an account gets. */
export interface Share {
  share_id: number
  share_title: string
  /**
   * Decides which set of ids `of` belongs to. The two sets overlap: `of` 1 is a community with
   * `type` 1 and a place with `type` 2, so compare both fields.
   */
  type: 1 | 2
  of: number
  /**
   * `restOf` subtracts the sum of these rates from 100: a single rate of 15 leaves the operator
   * 85, and an empty list leaves 100. Nothing here caps the sum, and above 100 the rest turns
   * negative.
   */
  detail: { id: number; rate: number }[]
}
/** The operator's own rate. */
export const restOf = ({ detail }: Share): number => 100 - detail.reduce((all, { rate }) => all + rate, 0)

/**
 * The position in this list becomes `share_id`, counted from 1, and also picks the `detail`, so a
 * row inserted in the middle renumbers the later shares and swaps their rates. Rows of `type` 1
 * repeat the titles of the communities in `accountRecords`.
 */
const shares: [title: string, type: Share['type'], of: number][] = [
  ['Central Station share', 2, 1],
  ['University campus share', 2, 2],
  ['Riverside “Old Dock” arts quarter, joint operation of the covered walkway', 2, 8],
  ['Riverside Gardens', 1, 1],
  ['Science Park Residences (phase 3)', 1, 2],
]

/**
 * Payouts. `status`: 1 running, 2 done, 3 failed. `style`: 1 from weighing cabinets, 2 from children's cars. `type`: 1 to the
 * messaging platform, 2 to Alipay. `openid`: the receiving account.
 */
export const withdrawals = table('id', {
  id: 0,
  agent_id: 7,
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

/** Orders to renew the service of machines. `orders_state`: 10 unpaid, 20 paid. */
export const renewals = table(
  'orders_id',
  {
    orders_id: 0,
    orders_out: '',
    orders_time: '',
    orders_pay_time: '',
    orders_pay_method: 'WeChat Pay',
    orders_trade: '',
    orders_pay_money: 30,
    orders_rate: 0,
    orders_discount: 0,
    orders_state: 20,
    orders_year: 1,
    /** With the old and the new end of their service. */
    machines: [] as { machine_id: number; detail_time: string; detail_new_time: string }[],
  },
  id => ({ orders_out: `XF${String(id).padStart(8, '0')}` }),
)

/** Whether notifications are on, and go by SMS, e-mail and the messaging platform. */
const ways = { set: 1, mess: 1, mail: 0, wx: 0 }
/**
 * Fills the unused places of a `detail` list, which keeps three entries even when nobody is set.
 */
const nobody = { name: '', phone: '', email: '' }
/**
 * Used as it is for both `bad` and `system`. `goods` has its own `staff`, switched on, with the
 * storekeeper in the first place.
 */
const recipients = { set: 0, mess: 0, mail: 0, detail: [nobody, nobody, nobody] }
const storekeeper = { name: 'Sam Wang', phone: '13700137000', email: 'sam@example.com' }

/**
 * `operator`: the profile. `merchant`, `aggregated`, `second`, `malaysia`: registrations with payment providers. `promotion`: the
 * rewards of referrals.
 */
type Single = 'operator' | 'merchant' | 'aggregated' | 'second' | 'malaysia' | 'promotion'
/** An operator's records, one of each kind. */
export type Singles = Record<Single, Row>

/**
 * The order of the spreads matters. A kind in `given` replaces its default as a whole, but
 * `operator` comes after `...given` and merges field by field, so naming just `pay_type` keeps the
 * other defaults. The merge is one level deep: a given `agent_message` replaces the entire
 * default. The notification defaults are shared objects, not copies, so replace them instead of
 * writing into them.
 */
export const newSingles = (given: Partial<Singles> = {}): Singles => ({
  merchant: {},
  aggregated: {},
  second: { agent_is_new: 0, state: -1, mobile: '' },
  malaysia: { client_id: '', client_secret: '', private_key: '', public_key: '', store_id: '' },
  promotion: { point: 100, push_point: 20, push_image: '/pictures/invitations/1.svg' },
  ...given,
  operator: {
    agent_entry_status: 0,
    agent_adapay_status: 0,
    heli_status: 'NONE',
    agent_order_no: '',
    bocmacau: '',
    pay_type: '',
    agent_tel: '',
    agent_job_pic: '',
    agent_ws_pic: '',
    agent_message: {
      money: ways,
      goods: { ...ways, staff: { set: 1, mess: 1, mail: 0, detail: [storekeeper, nobody, nobody] } },
      bad: { ...ways, staff: recipients },
      system: { ...ways, staff: recipients },
    },
    ...given.operator,
  },
})

/**
 * Shared by operators 7 and 9; the latter overrides `agent_adapay_status`. That field is separate
 * from the one of the same name in `operator`: operator 7 has 0 here and 1 there.
 * `add_idcard_validity` joins start and end by a comma, and the end can be the word for
 * “long-term” instead of a date.
 */
const merchant = {
  add_merchant_type: 1,
  add_idcard_front: '/pictures/papers/front.svg',
  add_idcard_reverse: '/pictures/papers/back.svg',
  add_idcard_name: 'Alex Wang',
  add_idcard_number: '330100199001011234',
  add_idcard_validity: '20200101,长期',
  add_settlement: 1,
  add_bankcard: '/pictures/papers/card.svg',
  add_bankcard_number: '6222020200012345678',
  add_bankcard_title: 'Harbor Bank',
  add_bankcard_pro: 'Zhejiang',
  add_bankcard_city: 'Hangzhou',
  add_bankcard_area: 'Xihu',
  add_branchcard_title: 'Harbor Bank Xihu branch',
  add_agent_title: 'Daily Fresh 每日鲜',
  add_agent_pro: 'Zhejiang',
  add_agent_city: 'Hangzhou',
  add_agent_area: 'Xihu',
  add_agent_street: '188 Harbor Road',
  add_agent_door: '/pictures/shop/door.svg',
  add_agent_indoor: '/pictures/shop/room.svg',
  add_agent_mobile: '13800138000',
  add_agent_email: 'demo@example.com',
  open_app: '',
  open_rate: '',
  wx_rate: '',
  agent_adapay_status: 0,
}

/** By operator id. Each operator is at another stage of the payment registration. */
const singles: Record<number, Singles> = {
  7: newSingles({
    operator: {
      agent_entry_status: 1,
      agent_adapay_status: 1,
      pay_type: 'cn',
      agent_tel: '13800138000',
      agent_job_pic: '/pictures/papers/licence.svg',
    },
    merchant,
  }),
  8: newSingles(),
  9: newSingles({
    operator: { agent_entry_status: 1, agent_adapay_status: 1, pay_type: 'cn', agent_tel: '13800138009' },
    merchant: { ...merchant, agent_adapay_status: 1 },
    aggregated: {
      entry_mer_type: 2,
      usr_phone: '13800138009',
      cont_name: 'Alex Wang',
      cont_phone: '13800138009',
      customer_email: 'demo@example.com',
      mer_name: 'Daily Fresh Store',
      mer_short_name: 'Daily Fresh',
      license_code: '91330100MA2ABCDE0X',
      reg_addr: '188 Harbor Road, Xihu, Hangzhou, Zhejiang',
      cust_addr: '188 Harbor Road, Xihu, Hangzhou, Zhejiang',
      cust_tel: '13800138009',
      mer_start_valid_date: '20200101',
      mer_valid_date: '20991231',
      legal_name: 'Alex Wang',
      legal_idno: '330100199001011234',
      legal_mp: '13800138009',
      legal_start_cert_id_expires: '20200101',
      legal_id_expires: '20991231',
      card_id_mask: '6222020200012345678',
      card_name: 'Harbor Bank',
      bank_acct_type: 2,
      prov_code_name: 'Zhejiang',
      area_code_name: 'Hangzhou',
      agent_adapay_license: '/pictures/papers/licence.svg',
      agent_adapay_front: '/pictures/papers/front.svg',
      agent_adapay_back: '/pictures/papers/back.svg',
      agent_adapay_bank: '/pictures/papers/card.svg',
      agent_adapay_store: '/pictures/shop/door.svg',
      agent_adapay_room: '/pictures/shop/room.svg',
    },
  }),
  10: newSingles({
    operator: {
      agent_entry_status: 1,
      pay_type: 'tw',
      bocmacau: { merchantid: 'TW000010', trmno: 'T0000010', key: 'tw-secret-key-0010' },
    },
  }),
  11: newSingles({
    operator: { agent_entry_status: 1, pay_type: 'cn' },
    second: { agent_is_new: 1, state: 2, mobile: '13800138011', huifu_id: '6666000100000011' },
  }),
  12: newSingles({ second: { agent_is_new: 1, state: -1, mobile: '13800138012' } }),
}

/**
 * Remainders of `n` vary the payouts. Every third one, from the first, goes to Alipay, with an
 * e-mail address as `openid` and no avatar or `wx_name`. Every sixth has failed, so the failed
 * ones are Alipay payouts too: ids 1, 7 and 13. The amounts rise from 100 to 526. The renewal
 * covers up to two machines, from day -40 to day 325, which is 365 days and fits the default
 * `orders_year` of 1. Without machines its list is empty, but the order is still made.
 */
export const accountRecords = (machines: { machine_id: number }[]) => ({
  singles: structuredClone(singles),
  refundLimit: 0,
  shares: shares.map(([share_title, type, of], n): Share => ({
    share_id: n + 1,
    share_title,
    type,
    of,
    detail: n % 2 ? [{ id: 12, rate: 20 }] : [{ id: 13, rate: 15 }],
  })),
  communities: [
    { network_id: 1, network_title: 'Riverside Gardens', network_out: 'SQ0001' },
    { network_id: 2, network_title: 'Science Park Residences (phase 3)', network_out: 'SQ0002' },
  ],
  withdrawals: Array.from({ length: 13 }, (_, n) =>
    withdrawals.make({
      id: n + 1,
      style: 2 - (n % 2),
      type: 1 + (n % 3 ? 0 : 1),
      money: 100 + n * 35.5,
      status: n % 6 ? 2 : 3,
      ctime: timeAgo(1440 * n),
      name: 'Alex Wang',
      mobile: '13800138000',
      openid: n % 3 ? 'o-7' : 'wang@example.com',
      avatar: n % 3 ? '/pictures/members/1.svg' : '',
      wx_name: n % 3 ? 'Alex' : '',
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
