import { isNothing } from './oddReplies'
import { answered, bare, data, form, get, list, one, post, read, type Reader, shaped, text } from './operation'
import type { Id } from './records'
import { request } from './request'

/**
 * Saves a `MerchantRecord`. `agreeProtocol`: 1 saves the first form, 2 the second, 3 submits both. If the reply has `state` 10, the
 * server also needs `bkCode`, the interbank number of the bank's branch.
 */
export const saveData = post(
  '/nomall/agent/agent_add',
  'add_id add_merchant_type add_idcard_front add_idcard_reverse add_idcard_name add_idcard_number add_idcard_validity add_license? add_license_number? add_license_name? add_license_pro? add_license_city? add_license_area? add_license_street? add_settlement add_bankcard add_bankcard_number add_bankcard_title add_bankcard_pro add_bankcard_city add_bankcard_area add_branchcard_title add_bankcard_name? add_cert_type? add_agent_title? add_agent_pro? add_agent_city? add_agent_area? add_agent_street? add_agent_door? add_agent_indoor? add_agent_mobile? add_agent_email? code? agreeProtocol bkCode?',
)
/** The texts recognised in the picture of a document. */
export interface RecognisedText {
  /** Front of an identity card. */
  name: string
  id: string
  /** Back of an identity card: dates of eight digits, or "长期" for no end. */
  start_date: string
  end_date: string
  /** The number and bank of a bank card. */
  card_no: string
  bank_name: string
  /** A business licence: number, company and legal representative. */
  bizlicense_no: string
  bizlicense_shopname: string
  bizlicense_username: string
}
/** `req_type`: 1 identity card (`idcard_type` 0 front, 1 back), 2 bank card, 3 business licence. */
export const identifyMessage = read(
  '/nomall/agent/index',
  'req_type idcard_type img',
  one<RecognisedText>(
    'name',
    'id',
    'start_date',
    'end_date',
    'card_no',
    'bank_name',
    'bizlicense_no',
    'bizlicense_shopname',
    'bizlicense_username',
  ),
)
export const getValidationNum = post('/nomall/agent/get_verify_code', 'mobile')
export const updateIDCard = post(
  '/nomall/agent/idcard_update',
  'agent_id add_idcard_front add_idcard_reverse add_idcard_validity',
)
export const updateSettlementCard = post(
  '/nomall/agent/bankcard_update',
  'agent_id authorization accountOpening updateAccountNo updateBankCode updateAccountName',
)

export const getBankList = read('/nomall/agent/gen_bank', 'add_id', list<{ bank_name: string }>())
/** The payment aggregator's banks, from a static file. */
export const get_bank_list = get(
  '/bank.json',
  '',
  shaped(bare<{ bank?: { bankName: string }[] }>(), file => file.bank),
)
export const getBranchList = read(
  '/nomall/agent/gen_bank_address',
  'province_id city_id bank_name',
  list<{ name: string }>(),
)
const bankCode: Reader<string> = { from: body => one<{ bank_code?: string }>().from(body)?.bank_code || null }
/** The interbank number of a bank's branch. If unknown, the answer has `isGone`. */
export const getBankCode = read(
  '/nomall/agent/getBankCode',
  'agent_id add_branchcard_title add_bankcard_title add_bankcard_pro add_bankcard_city',
  bankCode,
)

/** The operator's registration with the payment aggregator. Pictures are paths, dates have eight digits. */
export interface AggregatorRegistration {
  /** 1 enterprise, 2 micro merchant. */
  entry_mer_type: Id
  usr_phone: string
  cont_name: string
  cont_phone: string
  customer_email: string
  mer_name: string
  mer_short_name: string
  license_code: string
  reg_addr: string
  cust_addr: string
  cust_tel: string
  mer_start_valid_date: string
  mer_valid_date: string
  legal_name: string
  legal_idno: string
  legal_mp: string
  legal_start_cert_id_expires: string
  legal_id_expires: string
  /** The bank card's number, and the bank's name. */
  card_id_mask: string
  card_name: string
  /** 1 company account, 2 private account. */
  bank_acct_type: Id
  prov_code_name: string
  area_code_name: string
  agent_adapay_license: string
  agent_adapay_front: string
  agent_adapay_back: string
  agent_adapay_bank: string
  agent_adapay_store: string
  agent_adapay_room: string
}
/** The registration, which may be incomplete. */
export const getMerchantInfo = read('/adapay/merchant/getLicence', 'agent_id', form<AggregatorRegistration>())
/** `type`: 1 asks about `accountOpening`, 2 about `settleIn`. The reply's `state` is 2 while that is in review. */
export const accountFind = read('/adapay/merchant/accountgFind', 'agent_id type')
/** Requests the registration with the payment aggregator. */
export const accountOpening = post(
  '/adapay/merchant/accountOpening',
  'agent_id entry_mer_type usr_phone cont_name cont_phone customer_email mer_name mer_short_name license_code reg_addr cust_addr cust_tel mer_start_valid_date mer_valid_date legal_name legal_type=0 legal_idno legal_mp legal_start_cert_id_expires legal_id_expires card_id_mask card_name bank_acct_type prov_code_name area_code_name agent_adapay_bank agent_adapay_front agent_adapay_back agent_adapay_license',
)
/** The registration's second step: the merchant's kind and region. */
export const settleIn = post(
  '/adapay/merchant/settleIn',
  'agent_id mer_type province_code_name city_code_name district_code_name',
)
/** `picture_type`: 01 business licence, 02 and 03 identity card, 04 shop, 05 bank card, 99 shop sign. */
export const addLicence = post('/adapay/merchant/addLicence', 'agent_id picture_type picture_path')
export const submitLicence = post('/adapay/merchant/submitLicence', 'agent_id')
/** Enables the payment aggregator for orders (`style` 1), service renewals (2) or orders in the mini-program (3). */
export const settleDiyIn = post(
  '/adapay/merchant/settleInDiy',
  'agent_id style mer_type province_code_name city_code_name district_code_name',
)
/** The regions for a bank account, from a static file. */
export const get_adapay_open = get('/adapay_open.json', '', bare<{ title: string; cities: { title: string }[] }[]>())

/** The regions for a business, by name: provinces, cities, districts. */
export type BusinessRegions = Record<string, { items?: Record<string, { items?: Record<string, unknown> }> }>
/** `adapay_pro.json` is a script. Reads the value that it assigns, without running it. */
const assigned: Reader<BusinessRegions> = {
  bare: true,
  from: body => {
    const [, json = ''] = /^\s*var threeSelectData\s*=(.*?);?\s*$/s.exec(String(body)) ?? []
    return JSON.parse(json) as BusinessRegions
  },
}
export const get_adapay_pro = get('/adapay_pro.json', '', assigned)

/** The operator's registration with the second payment provider. */
export interface SecondRegistration {
  /** 1: the operator uses this provider. */
  agent_is_new: number
  /** -1 none, 0 in review, 1 failed, 2 registered. */
  state: number
  mobile: string
  huifu_id?: string
}
export const notRegistered: SecondRegistration = { agent_is_new: 0, state: -1, mobile: '' }
export const checkAgentData = read(
  '/new_admin/huifu/find',
  'agent_id',
  // Without `agent_is_new`, the reply is malformed, unless the operator never registered.
  shaped(form<SecondRegistration>(), (record): SecondRegistration | undefined => {
    const state = isNothing(record.state) ? notRegistered.state : Number(record.state)
    const isRegistration = 'state' in record || 'agent_is_new' in record
    const neverRegistered = isNothing(record) || (isRegistration && state === notRegistered.state)
    return isNothing(record.agent_is_new) && !neverRegistered
      ? undefined
      : { ...notRegistered, ...record, state, agent_is_new: Number(record.agent_is_new || 0) }
  }),
)
/** Returns the link at which the operator registers. */
export const registerPayment = post('/new_admin/huifu/create', 'agent_id mobile', text())

/** The operator's credentials for the Malaysian payment channel. */
export interface MalaysianConfig {
  client_id: string
  client_secret: string
  private_key: string
  public_key: string
  store_id: string
}
export const checkMalaysiaData = read(
  '/pay/Malaysia/getConfigMalaysia',
  'agent_id',
  data<MalaysianConfig>('client_id', 'client_secret', 'private_key', 'public_key', 'store_id'),
)
export const malaysiaPutData = post(
  '/pay/Malaysia/configMalaysia',
  'agent_id client_id client_secret private_key public_key store_id id?',
)
/** `pay_type`: the regional payment channel, "mo", "tw", "sh" or "tl". `bocmacau`: its credentials, as JSON. */
export const aomenTaiwanPutData = post('/nomall/agent/macao_agent_add', 'add_id pay_type bocmacau')

// Unused from here on
const sendRecord = (url: string) => (record: Record<string, string | number>) =>
  answered(request({ url, method: 'POST', data: record }))
export const createMember = sendRecord('/adapay/merchant/create_member')
export const createSettleMember = sendRecord('/adapay/merchant/create_settle_member')
