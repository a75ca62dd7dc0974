import { aList, needed, nullable, optional, recordsOf, type Certain } from './oddReplies'
import { counted, data, form, inData, link, list, one, page, post, put, read, rows, shaped, texts } from './operation'
import type { Amount, Id, Joined, OrderLine } from './records'

/** A consumer who is a member of the operator's. */
export interface MemberRecord {
  id: Id
  user_id: Id
  /** 1 normal, 2 blacklisted. */
  state: number
  /** Picture and name of the member's sign-in; where they are missing the other two hold. */
  login_avatar: string
  login_nickname: string
  avatar: string
  name: string
  balance: Amount
  /** Credit that can only be spent. */
  balance_gold: Amount
  integral: Amount
  /** How many people the member has brought. */
  member_poeple: number
  pay_money_total: Amount
  /** The member card; 0 or empty: none. */
  level_id: Id
  card_name: string
  member_card_num: number
  mobile: string
  create_date: string
}
/** One page; an empty one ends the list. */
export const getUserListNew = read('/new_admin/user_agent/list', 'agent_id page keyword', list<MemberRecord>())

export interface MemberDetail {
  avatar: string
  name: string
  uid: Id
  mobile: string
  card_level_id: Id
  card_name: string
  /** First and last day of the level, joined by a comma; "无限制": no limit. */
  time: string
  balance?: Amount
  /** Coins and points, community by community. */
  integral: { network_id: Id; network_title: string; coin: Amount; integral: Amount }[]
  /** 1 on, 2 off. The payment password comes enciphered. */
  pass: { on_off: number; password: string; ic_on_off: number; ic_card: string }
}
const userDetail = (...more: Certain<MemberDetail>[]) =>
  read(
    '/nomall/coupon/user_detail',
    'agent_id user_id',
    // No level would be made up where the server says nothing of it.
    shaped(one<MemberDetail>('time', { uid: needed, integral: aList }, ...more), member =>
      member.card_level_id !== undefined || !member.card_name ? member : undefined,
    ),
  )
export const getUserDetail = userDetail()
/** The same for who changes the balance: the log says what it was. */
export const getUserBalance = userDetail({ balance: nullable(0) })
/** The member's coupons, each in words. */
export const getUserCoupon = read('/new_admin/user_agent/coupon', 'user_id', texts())
/** `type`: 1 changes the level with its first and last day ("0000-00-00": no limit), 2 the balance. */
export const changeUserDetail = post(
  '/nomall/coupon/log_add',
  'agent_id user_id type log_before log_after log_time_before? log_time_after? log_remark',
)
export interface AdjustRecord {
  log_time: string
  log_before: Amount
  log_after: Amount
  log_time_before: string
  log_time_after: string
  log_remark: string
}
export const getAdjustRecord = read('/nomall/coupon/log_list', 'agent_id user_id type page', page<AdjustRecord>())

export interface ConsumeTotals {
  recharge_money: Amount
  pay_money: Amount
  pay_num: Amount
  balance_money: Amount
}
export interface ConsumeRecord {
  orders_id: Id
  /** The family of the machine. */
  orders_type: number
  orders_out: string
  orders_time: string
  orders_pay_time: string
  /** Where the first amount is missing or 0 the second one holds. */
  orders_money?: Amount
  orders_pay_money?: Amount
  /** What a recharge has given. */
  total_money?: Amount
  num?: number
  /** 1 not shipped, 2 shipped, 3 error, 4 shipping. */
  detail_out_result?: number
}
/** `type`: 1 recharges, from 2 on orders. */
export const getConsumeRecord = read(
  '/nomall/coupon/consumption_log',
  'agent_id user_id type page start end',
  // Who has bought nothing yet may have no totals.
  shaped(
    inData(form<{ list: ConsumeTotals; detail: unknown; count: number }>()),
    ({ list: totals, detail, count }) => ({
      totals: { ...totals } as ConsumeTotals,
      rows: recordsOf<ConsumeRecord>(detail),
      count: Number(count) || 0,
    }),
  ),
)
export interface MemberOrder {
  info: {
    orders_out: string
    orders_time: string
    orders_pay_time: string
    machine_code: string
    machine_address: string
  }
  detail: OrderLine[]
}
/** `type` is the family. */
export const getOrderDetail = read(
  '/nomall/coupon/consumption_detail',
  'user_id order_id type',
  shaped(data<Partial<MemberOrder>>({ detail: aList }), ({ info, detail = [] }) =>
    info ? { info, detail } : undefined,
  ),
)

/** A payment from the consumption credit. */
export interface CoinRecord {
  create_date: string
  member_id: Id
  member_name: string
  money: Amount
  after_money: Amount
}
export const getConsumptionList = read('/new_admin/point/gold_list', 'agent_id page keyword', list<CoinRecord>())
/** Points that were exchanged for consumption credit. */
export interface PointRecord extends CoinRecord {
  point: Amount
  after_point: Amount
}
export const getIntegralList = read('/new_admin/point/list', 'agent_id page style:1 keyword', list<PointRecord>())

/** What members get for bringing others. */
export interface PromotionConfig {
  /** What the points are worth. */
  point: Amount
  /** Points for each invitation. */
  push_point: Amount
  /** Path of the picture that is shared. */
  push_image: string
}
export const getPromotionConfig = read(
  '/new_admin/config/list',
  'agent_id',
  one<PromotionConfig>({ point: nullable(''), push_point: nullable(''), push_image: optional('') }),
)

/** `id` is the member's row id. */
export const addToBlacklist = put('/new_admin/user_agent/stop', 'agent_id id')
export const removeBlacklist = put('/new_admin/user_agent/start', 'agent_id id')
export interface BlacklistRecord {
  blacklist_uid: Id
  avatar: string
  name: string
  mobile: string
  blacklist_reason: string
}
/** State 0 ends the list. */
export const blackList = read('/nomall/agent/blacklist', 'agent_id search page pagesize=10', rows<BlacklistRecord>())
export const removeBlackList = post('/nomall/agent/cancelBlacklist', 'agent_id uid')

export interface RechargePlan {
  recharge_id: Id
  recharge_title: string
  /** What a member pays, and what is given on top. */
  recharge_money: Amount
  recharge_free: Amount
  /** 1 on, 2 paused. */
  recharge_state: number
  /** The member level that comes with it; 0: none. */
  recharge_level_id: Id
  /** The coupons that come with it; empty or 0: none. */
  recharge_coupon_id: Joined
  total_count?: number
  total_money?: Amount
}
export const getRechargeList = read('/nomall/coupon/recharge', 'agent_id', list<RechargePlan>())
/** `recharge_id` 0 creates one; `card_id` is the level and `coupon_id` the coupons that come with it. */
export const changeRecharge = post(
  '/nomall/coupon/recharge_add',
  'agent_id recharge_id recharge_title recharge_money recharge_free card_id coupon_id',
)
/** `recharge_state`: 1 on, 2 paused, -1 deletes it. */
export const delRecharge = post('/nomall/coupon/recharge_status', 'recharge_id recharge_state')

/** The member levels. */
export const getVipCardList = read(
  '/nomall/coupon/card_list',
  'agent_id state',
  list<{ level_id: Id; level_name: string }>(),
)
/** A package of vouchers that members buy. */
export interface MemberCardRecord {
  recharge_id: Id
  recharge_title: string
  /** 1 on sale, 2 stopped. */
  recharge_state: number
  recharge_buy_people: number
  /** Its vouchers and its time, in words. */
  recharge_coupon: string
  recharge_time: string
}
export const getVipCardListNew = read('/new_admin/recharge/list', 'agent_id page keyword', list<MemberCardRecord>())
/** `json` is the JSON text of its two vouchers. */
export const addVipCardNew = post('/new_admin/recharge/create', 'title money free json agent_id')
/** `id` is the card's `recharge_id`. */
export const startVipCard = put('/new_admin/recharge/start', 'agent_id id')
export const stopVipCard = put('/new_admin/recharge/stop', 'agent_id id')
export const delVipCardNew = post('/new_admin/recharge/cope', 'agent_id id')

export interface RechargeTotal {
  total_pay_money: Amount
  recharge_number: Amount
  recharge_pay_number: Amount
  /** Cash given back as change. */
  offline_cash_change: Amount
  total_goods_number: Amount
  total_recharge_money: Amount
}
export const getRechargeTotal = read(
  '/new_admin/recharge_order/total',
  'agent_id begin_time end_time machine_id= machine_group= machine_type=',
  counted<RechargeTotal>(),
)
/** What a recharge plan has brought. */
export interface RechargeSales {
  recharge_title: string
  recharge_money: Amount
  recharge_free: Amount
  recharge_number: Amount
  recharge_pay_number: Amount
  total_pay_money: Amount
  total_recharge_money: Amount
}
export const getRechargeStatic = read(
  '/new_admin/recharge_order/static',
  'agent_id begin_time end_time machine_id= machine_group= machine_type= page',
  page<RechargeSales>(),
)
export const exportRechargeReport = read(
  '/new_admin/recharge_order/export',
  'agent_id begin_time end_time machine_id= machine_group= machine_type=',
  link(),
)

/** A code for which a machine gives out goods. */
export interface PickupCodeRecord {
  self_id: Id
  self_orders_id: Id
  orders_out: string
  /** The family. */
  self_type: number
  self_code: string
  /** How many goods; where the first is missing or 0 the second holds. */
  num?: number
  self_goods_num: number
  /** 0 not used, 1 used, 2 expired, 3 void. */
  self_status: number
  self_create_time: string
  /** "0000-00-00 00:00:00": it never expires. */
  self_vali_time: string
  /** "0000-00-00 00:00:00": not used yet. */
  self_time: string
  machine_title: string
  machine_code: string
  machine_has_dev: number
  machine_has_screen: number
}
/** One page of 10; state 0 ends the list. `machine_code` holds a machine's id. */
export const offlineCardOrders = read(
  '/nomall/cardc/lists',
  'agent_id state page keywords machine_code? machine_place_id? machine_group_id? is_screen? machine_has_type? machine_has_dev?',
  page<PickupCodeRecord>('self_code', 'orders_out'),
)
/** `shopp_arr` and `stock_json` are JSON texts of the goods and of what each lane gives. */
export const createOfflineCard = post(
  '/nomall/machine/machine_remote_control',
  'code vali_time goods_num? channel_name? shopp_arr? stock_json? type:7 style:2',
)
/** What a customer may choose of a milk-tea machine's drink; `opt` 1: of this, too. */
export interface DrinkChoice {
  add: { goods_title: string; channel_id: Id; goods_id: Id; channel_name: string }[]
  /** How many add-ons at most. */
  coll_set: number
  sweet?: { type: number; opt: number }
  temp?: { type: number; opt: number }
}
export const getRecipeDetail = read('/tea', 'req_type:gen_goods_detail cate_id', one<DrinkChoice>({ add: aList }))
/** Makes codes void; `id` holds them, joined by commas. */
export const changeOfflineCard = post('/nomall/cardc/set', 'id state=3')

// No page starts what follows
/** The older list; for `req_type` 1 and 4 its rows come enciphered. */
export const getUserList = read(
  '/nomall/coupon/user_list',
  'agent_id req_type page keywords card_level sex date register_date',
)
/** Switches payment password or IC card on (1), with its value, or off (2); what is not named stays as it is. */
export const setPwdAndIC = put('/nomall/coupon/saveUserInfo', 'uid agent_id on_off? password? ic_on_off? ic_card?')
export const addBlackList = post('/nomall/agent/addBlacklist', 'agent_id uid blacklist_reason')
export const addVipCard = post(
  '/nomall/coupon/card_add',
  'agent_id level_id level_name level_time level_old_id level_set level_discount level_text',
)
export const delVipCard = post('/nomall/coupon/card_status', 'level_id status')
