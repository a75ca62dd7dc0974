import { taiwanUrl } from '@/deployment'
import type { PaymentRequest } from '@/platform/phone'
import { needed, optionalRows } from './oddReplies'
import { bare, counted, data, form, get, inData, list, listWith, one, post, put, read, rows, shaped } from './operation'
import type { Amount, Id, Joined } from './records'

/** The operator as the platform knows it. */
export interface AgentProfile {
  agent_entry_status: number
  agent_adapay_status: number
  /** Only deployment 1 has it; missing: "NONE". */
  heli_status?: string
  /** Only deployment 2 has it. */
  agent_order_no?: string
  /** What the regional payment channel was set up with; empty: nothing. */
  bocmacau: Record<string, string> | '' | null
  /** The payment region: "cn", or the code of a regional channel. */
  pay_type?: string
  /** The bound phone number; what is no number, or 0, means none. */
  agent_tel: string | number | null
  /** Paths of the business licence and the food licence. */
  agent_job_pic?: string | null
  agent_ws_pic?: string | null
  /** Who hears of what by which way, as `msgSetting` has sent it; some of it may be missing. */
  agent_message?: unknown
}
const profile = '/nomall/agent/gen_agent'
export const getAgentMsg = read(profile, 'add_id', one<AgentProfile>())
/** The same for who saves a part of it: what is missing was never set, but a record that says nothing of him was not read. */
export const getProfileToEdit = read(
  profile,
  'add_id',
  shaped(one<AgentProfile>(), profile =>
    Object.keys(profile).some(name => name.startsWith('agent_')) ? profile : undefined,
  ),
)
export const changeLicense = put('/nomall/agent/gen_job', 'add_id job_pic ws_pic')
/** `staff_id` is the session's `account_id`. */
export const changeAgentPwd = put(
  '/nomall/replenishment/replenishment_password_update',
  'ident:1 staff_id password password_confirm',
)
/** Binds the one that is given; `phone` 0 unbinds the phone. */
export const setEmailOrPhone = put('/nomall/agent/email_add', 'type:1 add_id email? phone?')

interface Region {
  label: string
  value: string
}
/** A file of regions, without the envelope; `code` 1: it can be used. */
const regions = <T>(kind: string) =>
  get(
    `/static/cityData/${kind}.json`,
    '',
    shaped(bare<{ code: number; data: T }>(), file => (file.code === 1 ? file.data : undefined)),
  )
/** Provinces, their cities by the province's position, and areas by the positions of both. */
export const getCityData = {
  province: regions<Region[]>('province'),
  city: regions<Region[][]>('city'),
  area: regions<Region[][][]>('area'),
}

/** What the operator registered as a merchant with. Regions are names, pictures are paths. */
export interface MerchantRecord {
  /** 1 individual, 2 enterprise, 3 government institution. */
  add_merchant_type: number
  add_idcard_front: string
  add_idcard_reverse: string
  add_idcard_name: string
  add_idcard_number: string
  /** First and last day as eight digits each, joined by a comma. */
  add_idcard_validity: string
  add_license: string
  add_license_number: string
  add_license_name: string
  add_license_pro: string
  add_license_city: string
  add_license_area: string
  add_license_street: string
  /** 1 a private bank account, 2 a company's. */
  add_settlement: number
  add_bankcard: string
  add_bankcard_number: string
  /** The bank; the branch is `add_branchcard_title`, the holder `add_bankcard_name`. */
  add_bankcard_title: string
  add_bankcard_pro: string
  add_bankcard_city: string
  add_bankcard_area: string
  add_branchcard_title: string
  add_bankcard_name: string
  /** Of government institutions only. */
  add_cert_type: string
  /** The shop. */
  add_agent_title: string
  add_agent_pro: string
  add_agent_city: string
  add_agent_area: string
  add_agent_street: string
  add_agent_door: string
  add_agent_indoor: string
  add_agent_mobile: string
  add_agent_email: string
  /** The ways to pay that are switched on. */
  open_app: Joined
  /** Rates of paying by face; empty or 1: switched off. */
  open_rate: Amount
  wx_rate: Amount
  /** 1: the aggregated-payment merchant is in use. */
  agent_adapay_status: number
}

export interface BillRow {
  /** Date, a blank, time. */
  datetime: string
  /** How it was paid. */
  type: string
  money: Amount
  money_charge?: Amount
  refund_money: Amount
}
interface BillTotals {
  money: { money: Amount; refund_money: Amount; settlement_money?: Amount; money_charge?: Amount }
}
const agentInfo = '/nomall/agent/agent_info'
export const getData = {
  /** The merchant record, as far as it was filled in, and the balance of the wallet. */
  merchant: read(agentInfo, 'add_id info_type:1', {
    from: body => {
      const merchant = form<MerchantRecord>().from(body)
      return merchant && { merchant, blance: body.data?.blance as Amount | undefined }
    },
  }),
  /** The bill of a day, and its totals. */
  bill: read(agentInfo, 'add_id info_type:2 date?', listWith<BillRow, BillTotals>()),
}
/** The bill of a day of the region that has a server of its own. */
export const getDataTw = read(
  '/nomall/agent/tw_info',
  'add_id date',
  // A letter stands between date and time there.
  shaped(listWith<BillRow, BillTotals>(), ({ rows, money }) => ({
    rows: rows.map(row => ({ ...row, datetime: (row.datetime ?? '').replace(/[a-z]+/gi, ' ').trim() })),
    money,
  })),
  { https: taiwanUrl },
)

export const openAppPay = post('/nomall/agent/open_app', 'add_id pay_type')

/** What can be withdrawn, what has been, and the fee's rate. `style`: 1 weighing cabinets, 2 children's cars. */
export const getWithdrawalMoney = read(
  '/nomall/withdraw/getBalance',
  'agent_id style=',
  shaped(
    inData(
      counted<{ balance?: { balance?: Amount; ali_balance?: Amount } | null; accumulative?: Amount; rate?: Amount }>(),
    ),
    ({ balance, accumulative, rate }) => ({
      balance: balance?.balance ?? 0,
      ali_balance: balance?.ali_balance ?? 0,
      accumulative: accumulative ?? 0,
      rate: rate ?? 0,
    }),
  ),
)
export interface WithdrawalRecord {
  avatar: string
  name: string
  mobile: string
  ctime: string
  money: Amount
  /** 1 on its way, 2 done, 3 failed. */
  status: number
  /** 1 to the messaging platform's wallet, 2 to an Alipay account. */
  type: number
  openid: string
  wx_name: string
}
export const getWithdrawalRecord = read(
  '/nomall/withdraw/withdrawRecode',
  'agent_id start_time end_time page pagesize=10 style',
  rows<WithdrawalRecord>(),
)
/** The consumer account that a phone number is bound to, which money can go to. */
export const getUserWithdrawal = read(
  '/nomall/agent/getXAuser',
  'mobile',
  data<{ login_uid: Id; login_openid: string; login_avatar: string; login_nickname: string }>(),
)
/** `pass` is the enciphered password, `type` as in a withdrawal's record; `number` is the Alipay account. */
export const userWithdrawal = post(
  '/nomall/withdraw/agentWithdraw',
  'agent_id amount uid openid pass type name number style avatar= mobile= wx_name=',
)

/** Succeeds when a machine is near or past the end of its service period. */
export const checkTimeLimit = read('/nomall/cardc/machine_check', 'agent_id')

export interface ServicedMachine {
  machine_id: Id
  machine_code: string
  machine_title: string
  /** The end of its service period. */
  machine_vali_time: string
  /** 0 past it, 1 near it, 2 before it. */
  status: number
}
/** The machines with their service periods, and the years that can be bought. */
export const getValidMachine = read(
  '/nomall/cardc/machine_time',
  'agent_id',
  form<{ machine: ServicedMachine[]; service: { id: Id; year: number }[] }>({
    machine: optionalRows({ machine_id: needed }),
    service: optionalRows({ id: needed }),
  }),
)
/** `json`: id, uid, openid, money, pay_money, discount, rate, year, machine_id. */
export const payServiceRenewal = post('/nomall/cardc/service_pay', 'json', one<PaymentRequest>())

export interface RenewalOrder {
  orders_id: Id
  orders_out: string
  orders_time: string
  orders_pay_time: string
  orders_pay_method: string
  orders_trade: string
  orders_pay_money: Amount
  orders_rate: Amount
  orders_discount: Amount
  orders_state: number
  orders_year: number
  /** How many machines it renews. */
  count: number
}
export const getRenewalOrders = read(
  '/nomall/cardc/service_orders',
  'agent_id keywords',
  list<RenewalOrder>('orders_out'),
)
/** A machine that an order renews. */
export interface RenewedMachine {
  detail_machine_code: string
  detail_machien_name: string
  machine_has_type: number
  machine_has_dev: number
  machine_has_screen: number
  /** The old end of its service period, and the new one. */
  detail_time: string
  detail_new_time: string
}
export const renewalOrdersDetail = read(
  '/nomall/cardc/service_detail',
  'order_id',
  list<RenewedMachine>('detail_machine_code'),
)

// No page starts what follows
/** `pay_type`: "WXPAY" or "ALIPAY". */
export const openFacePay = post('/pay/network/rate', 'agent_id pay_type')
/** Succeeds when the operator has signed the electronic agreement. */
export const checkSign = read('/nomall/agent/getSign', 'agent_id')
export const checkRenewalOrders = read('/normal/cardc/service_payed', 'orders_id')
export const toSign = post('/nomall/agent/signing', 'agent_id')
export const delLicense = post('', '')
