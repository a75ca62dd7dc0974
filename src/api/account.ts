import { taiwanUrl } from '@/deployment'
import type { PaymentRequest } from '@/platform/phone'
import { needed, optionalRows } from './oddReplies'
import { bare, figures, data, form, get, inData, list, listWith, one, post, put, read, rows, shaped } from './operation'
import type { Amount, Id, Joined } from './records'

/** The operator's profile. */
export interface AgentProfile {
  /** 0: the operator has entered no data for a regional payment channel, or the data isn't in force yet. */
  agent_entry_status: number
  /** 0: not registered with the payment aggregator. */
  agent_adapay_status: number
  /** In some deployments, the review of the application for a regional payment channel: "INIT" running, "OVERRULE" rejected. */
  heli_status?: string
  /** In some deployments, the number of that application. */
  agent_order_no?: string
  /** The credentials for the regional payment channel, if set up. */
  bocmacau: Record<string, string> | '' | null
  /** The payment region: "cn", or the code of a regional channel. */
  pay_type?: string
  /** The bound phone number. 0 or a text that isn't a number means none. */
  agent_tel: string | number | null
  /** The business licence and the food licence. */
  agent_job_pic?: string | null
  agent_ws_pic?: string | null
  /** The notification settings. Some may be missing. */
  agent_message?: unknown
}
const profile = '/nomall/agent/gen_agent'
export const getAgentMsg = read(profile, 'add_id', one<AgentProfile>())
/** The profile for editing. A reply without any `agent_` field is rejected. */
export const getProfileToEdit = read(
  profile,
  'add_id',
  shaped(one<AgentProfile>(), profile =>
    Object.keys(profile).some(name => name.startsWith('agent_')) ? profile : undefined,
  ),
)
export const changeLicense = put('/nomall/agent/gen_job', 'add_id job_pic ws_pic')
/** `staff_id` is an `account_id` (0: the operator's own account) or, with `ident` 2, a clerk's `staff_id`. */
export const changeAgentPwd = put(
  '/nomall/replenishment/replenishment_password_update',
  'ident=1 staff_id password password_confirm',
)
/** Binds an email address or a phone number. `phone` 0 unbinds the phone. */
export const setEmailOrPhone = put('/nomall/agent/email_add', 'type:1 add_id email? phone?')

interface Region {
  label: string
  value: string
}
/** A static file. `code` 1 means success. */
const regions = <T>(kind: string) =>
  get(
    `/static/cityData/${kind}.json`,
    '',
    shaped(bare<{ code: number; data: T }>(), file => (file.code === 1 ? file.data : undefined)),
  )
/** In the loaded data, `city[i]` has the cities of province `i`, and `area[i][j]` the areas of its city `j`. */
export const getCityData = {
  province: regions<Region[]>('province'),
  city: regions<Region[][]>('city'),
  area: regions<Region[][][]>('area'),
}

/** The operator's registration as a merchant. Regions are names, pictures are paths. */
export interface MerchantRecord {
  /** 1 individual, 2 enterprise, 3 government institution. */
  add_merchant_type: number
  add_idcard_front: string
  add_idcard_reverse: string
  add_idcard_name: string
  add_idcard_number: string
  /** First and last day, such as "20200101,20391231", or "20200101,长期" if it never expires. */
  add_idcard_validity: string
  add_license: string
  add_license_number: string
  add_license_name: string
  add_license_pro: string
  add_license_city: string
  add_license_area: string
  add_license_street: string
  /** 1 private bank account, 2 company account. */
  add_settlement: number
  add_bankcard: string
  add_bankcard_number: string
  /** The bank. Its branch is `add_branchcard_title`, the account's holder `add_bankcard_name`. */
  add_bankcard_title: string
  add_bankcard_pro: string
  add_bankcard_city: string
  add_bankcard_area: string
  add_branchcard_title: string
  add_bankcard_name: string
  /** Government institutions only. */
  add_cert_type: string
  /** The shop's name. */
  add_agent_title: string
  add_agent_pro: string
  add_agent_city: string
  add_agent_area: string
  add_agent_street: string
  add_agent_door: string
  add_agent_indoor: string
  add_agent_mobile: string
  add_agent_email: string
  /** The enabled payment methods. */
  open_app: Joined
  /** Alipay's fee rate for payment by face recognition. Empty or 1: disabled. */
  open_rate: Amount
  /** The same for the messaging platform. */
  wx_rate: Amount
  /** 1: payments go through the payment aggregator. */
  agent_adapay_status: number
}

export interface BillRow {
  datetime: string
  /** The payment method. */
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
  /** The merchant record, as far as it is filled in, and the wallet's balance. */
  merchant: read(agentInfo, 'add_id info_type:1', {
    from: body => {
      const merchant = form<MerchantRecord>().from(body)
      return merchant && { merchant, blance: body.data?.blance as Amount | undefined }
    },
  }),
  bill: read(agentInfo, 'add_id info_type:2 date?', listWith<BillRow, BillTotals>()),
}
/** A Taiwanese operator's bill, from the region's own server. */
export const getDataTw = read(
  '/nomall/agent/tw_info',
  'add_id date',
  // This server separates date and time by a letter.
  shaped(listWith<BillRow, BillTotals>(), ({ rows, money }) => ({
    rows: rows.map(row => ({ ...row, datetime: (row.datetime ?? '').replace(/[a-z]+/gi, ' ').trim() })),
    money,
  })),
  { https: taiwanUrl },
)

export const openAppPay = post('/nomall/agent/open_app', 'add_id pay_type')

/** The balances, the total of earlier payouts, and the fee per mille. `style`: 1 weighing cabinets, 2 children's cars. */
export const getWithdrawalMoney = read(
  '/nomall/withdraw/getBalance',
  'agent_id style=',
  shaped(
    inData(
      figures<{ balance?: { balance?: Amount; ali_balance?: Amount } | null; accumulative?: Amount; rate?: Amount }>(),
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
  /** 1 pending, 2 done, 3 failed. */
  status: number
  /** 1 wallet of the messaging platform, 2 Alipay account. */
  type: number
  openid: string
  wx_name: string
}
export const getWithdrawalRecord = read(
  '/nomall/withdraw/withdrawRecode',
  'agent_id start_time end_time page pagesize=10 style',
  rows<WithdrawalRecord>(),
)
/** For payouts from weighing cabinets: the account with this phone number in the customers' mini-program. */
export const getUserWithdrawal = read(
  '/nomall/agent/getXAuser',
  'mobile',
  data<{ login_uid: Id; login_openid: string; login_avatar: string; login_nickname: string }>(),
)
/** `pass` is the encrypted password, `number` the Alipay account, `type` as in `WithdrawalRecord`. */
export const userWithdrawal = post(
  '/nomall/withdraw/agentWithdraw',
  'agent_id amount uid openid pass type name number style avatar= mobile= wx_name=',
)

/** Succeeds if a machine's paid service period has ended or ends soon. */
export const checkTimeLimit = read('/nomall/cardc/machine_check', 'agent_id')

export interface ServicedMachine {
  machine_id: Id
  machine_code: string
  machine_title: string
  /** End of the service period. */
  machine_vali_time: string
  /** 0 ended, 1 ends soon, 2 running. */
  status: number
}
/** The machines with their service periods, and the offered renewals. */
export const getValidMachine = read(
  '/nomall/cardc/machine_time',
  'agent_id',
  form<{ machine: ServicedMachine[]; service: { id: Id; year: number }[] }>({
    machine: optionalRows({ machine_id: needed }),
    service: optionalRows({ id: needed }),
  }),
)
/** `json` is the JSON of `id`, `uid`, `openid`, `money`, `pay_money`, `discount`, `rate`, `year` and `machine_id`. */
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
  /** 20 paid, 30 refunded, others not paid. */
  orders_state: number
  orders_year: number
  /** Number of machines. */
  count: number
}
export const getRenewalOrders = read(
  '/nomall/cardc/service_orders',
  'agent_id keywords',
  list<RenewalOrder>('orders_out'),
)
export interface RenewedMachine {
  detail_machine_code: string
  detail_machien_name: string
  machine_has_type: number
  machine_has_dev: number
  machine_has_screen: number
  /** Previous and new end of the service period. */
  detail_time: string
  detail_new_time: string
}
export const renewalOrdersDetail = read(
  '/nomall/cardc/service_detail',
  'order_id',
  list<RenewedMachine>('detail_machine_code'),
)

// Unused from here on
/** `pay_type`: "WXPAY" or "ALIPAY". */
export const openFacePay = post('/pay/network/rate', 'agent_id pay_type')
/** Succeeds if the operator has signed the electronic agreement. */
export const checkSign = read('/nomall/agent/getSign', 'agent_id')
export const checkRenewalOrders = read('/normal/cardc/service_payed', 'orders_id')
export const toSign = post('/nomall/agent/signing', 'agent_id')
export const delLicense = post('', '')
