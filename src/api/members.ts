import { aList, needed, nullable, optional, recordsOf, type FieldRules } from './oddReplies'
import { figures, data, form, inData, link, list, one, page, post, put, read, rows, shaped, texts } from './operation'
import type { Amount, Id, Joined, OrderLine } from './records'

export interface MemberRecord {
  id: Id
  user_id: Id
  /** 1 normal, 2 blacklisted. */
  state: number
  /** From the member's own sign-in. If missing, use `avatar` and `name`. */
  login_avatar: string
  login_nickname: string
  avatar: string
  name: string
  balance: Amount
  /** Consumption credit, which is never paid out. */
  balance_gold: Amount
  integral: Amount
  /** How many people the member has referred. */
  member_poeple: number
  pay_money_total: Amount
  /** 0 or empty: no level. */
  level_id: Id
  /** The level's name. */
  card_name: string
  /** How many member cards the member has bought. */
  member_card_num: number
  mobile: string
  create_date: string
}
/** An empty page ends the list. */
export const getUserListNew = read('/new_admin/user_agent/list', 'agent_id page keyword', list<MemberRecord>())

export interface MemberDetail {
  avatar: string
  name: string
  uid: Id
  mobile: string
  /** The member's level, and its name. */
  card_level_id: Id
  card_name: string
  /** First and last day of the level, joined by a comma. "无限制": no limit. */
  time: string
  balance?: Amount
  /** Coins and points in each community, a neighbourhood with its own shop. */
  integral: { network_id: Id; network_title: string; coin: Amount; integral: Amount }[]
  /** The encrypted payment password, and the IC card's number. `on_off` and `ic_on_off`: 1 on, 2 off. */
  pass: { on_off: number; password: string; ic_on_off: number; ic_card: string }
}
const userDetail = (...more: FieldRules<MemberDetail>[]) =>
  read(
    '/nomall/coupon/user_detail',
    'agent_id user_id',
    // Rejects a level's name without its id: the member would seem to have no level.
    shaped(one<MemberDetail>('time', { uid: needed, integral: aList }, ...more), member =>
      member.card_level_id !== undefined || !member.card_name ? member : undefined,
    ),
  )
export const getUserDetail = userDetail()
/** Rejects a reply without `balance`, because a save also sends the old balance. */
export const getUserBalance = userDetail({ balance: nullable(0) })
export const getUserCoupon = read('/new_admin/user_agent/coupon', 'user_id', texts())
/**
 * Changes the level (`type` 1) or the balance (2) from `log_before` to `log_after`. `log_time_before` and `log_time_after`: the
 * level's first and last day ("0000-00-00": no limit).
 */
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
  /** The machine family. */
  orders_type: number
  orders_out: string
  orders_time: string
  orders_pay_time: string
  /** The price of a recharge, or an order's total before discounts. */
  orders_money?: Amount
  orders_pay_money?: Amount
  /** What a recharge added to the balance. */
  total_money?: Amount
  num?: number
  /** 1 not shipped, 2 shipped, 3 error, 4 shipping. */
  detail_out_result?: number
}
/** `type`: 1 recharges, 2 orders. */
export const getConsumeRecord = read(
  '/nomall/coupon/consumption_log',
  'agent_id user_id type page start end',
  // A member without purchases may have no totals.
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
/** `type` is the machine family. */
export const getOrderDetail = read(
  '/nomall/coupon/consumption_detail',
  'user_id order_id type',
  shaped(data<Partial<MemberOrder>>({ detail: aList }), ({ info, detail = [] }) =>
    info ? { info, detail } : undefined,
  ),
)

/** A payment with consumption credit. */
export interface CreditRecord {
  create_date: string
  member_id: Id
  member_name: string
  money: Amount
  after_money: Amount
}
export const getConsumptionList = read('/new_admin/point/gold_list', 'agent_id page keyword', list<CreditRecord>())
/** Points exchanged for consumption credit. */
export interface PointRecord extends CreditRecord {
  point: Amount
  after_point: Amount
}
export const getIntegralList = read('/new_admin/point/list', 'agent_id page style:1 keyword', list<PointRecord>())

/** The reward for members who refer others. */
export interface PromotionConfig {
  /** The exchange value of points. The app saves it unchanged. */
  point: Amount
  /** Points per referral. */
  push_point: Amount
  /** The background of the referral poster. */
  push_image: string
}
export const getPromotionConfig = read(
  '/new_admin/config/list',
  'agent_id',
  one<PromotionConfig>({ point: nullable(''), push_point: nullable(''), push_image: optional('') }),
)

/** `id` is the member's `id`, not his `user_id`. */
export const addToBlacklist = put('/new_admin/user_agent/stop', 'agent_id id')
export const removeBlacklist = put('/new_admin/user_agent/start', 'agent_id id')
export interface BlacklistRecord {
  blacklist_uid: Id
  avatar: string
  name: string
  mobile: string
  blacklist_reason: string
}
export const blackList = read('/nomall/agent/blacklist', 'agent_id search page pagesize=10', rows<BlacklistRecord>())
/** Like `removeBlacklist`, but takes a `blacklist_uid`. */
export const removeBlackList = post('/nomall/agent/cancelBlacklist', 'agent_id uid')

/** An offer to members: a payment of `recharge_money` earns the bonus `recharge_free`. */
export interface RechargePlan {
  recharge_id: Id
  recharge_title: string
  recharge_money: Amount
  recharge_free: Amount
  /** 1 on, 2 paused. */
  recharge_state: number
  /** The member level included. 0: none. */
  recharge_level_id: Id
  /** The coupons included. Empty or 0: none. */
  recharge_coupon_id: Joined
  total_count?: number
  total_money?: Amount
}
export const getRechargeList = read('/nomall/coupon/recharge', 'agent_id', list<RechargePlan>())
/** `recharge_id` 0 creates a recharge plan. `card_id` is the level. */
export const changeRecharge = post(
  '/nomall/coupon/recharge_add',
  'agent_id recharge_id recharge_title recharge_money recharge_free card_id coupon_id',
)
/** `recharge_state`: 1 switches on, 2 pauses, -1 deletes. */
export const delRecharge = post('/nomall/coupon/recharge_status', 'recharge_id recharge_state')

/** The levels that a member can have. `getVipCardListNew` returns the cards that members buy. */
export const getVipCardList = read(
  '/nomall/coupon/card_list',
  'agent_id state',
  list<{ level_id: Id; level_name: string }>(),
)
/** A package of vouchers for sale to members. */
export interface MemberCardRecord {
  recharge_id: Id
  recharge_title: string
  /** 1 on sale, 2 stopped. */
  recharge_state: number
  recharge_buy_people: number
  /** Vouchers and validity, as texts. */
  recharge_coupon: string
  recharge_time: string
}
export const getVipCardListNew = read('/new_admin/recharge/list', 'agent_id page keyword', list<MemberCardRecord>())
/** Creates a member card. `json` is the JSON of its vouchers. */
export const addVipCardNew = post('/new_admin/recharge/create', 'title money free json agent_id')
/** `id` is the card's `recharge_id`. */
export const startVipCard = put('/new_admin/recharge/start', 'agent_id id')
export const stopVipCard = put('/new_admin/recharge/stop', 'agent_id id')
export const delVipCardNew = post('/new_admin/recharge/cope', 'agent_id id')

export interface RechargeTotal {
  total_pay_money: Amount
  /** All recharges, and those that were paid. */
  recharge_number: Amount
  recharge_pay_number: Amount
  /** Cash returned as change. */
  offline_cash_change: Amount
  total_goods_number: Amount
  total_recharge_money: Amount
}
export const getRechargeTotal = read(
  '/new_admin/recharge_order/total',
  'agent_id begin_time end_time machine_id= machine_group= machine_type=',
  figures<RechargeTotal>(),
)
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

/** A code with which a member collects goods from a machine. */
export interface PickupCodeRecord {
  self_id: Id
  self_orders_id: Id
  orders_out: string
  /** The machine family. */
  self_type: number
  self_code: string
  /** The number of goods. If missing or 0, use `self_goods_num`. */
  num?: number
  self_goods_num: number
  /** 0 not used, 1 used, 2 expired, 3 void. */
  self_status: number
  self_create_time: string
  /** "0000-00-00 00:00:00": never expires. */
  self_vali_time: string
  /** "0000-00-00 00:00:00": not used yet. */
  self_time: string
  machine_title: string
  machine_code: string
  machine_has_dev: number
  machine_has_screen: number
}
/** Returns 10 a page. `machine_code` takes a machine's id. */
export const offlineCardOrders = read(
  '/nomall/cardc/lists',
  'agent_id state page keywords machine_code? machine_place_id? machine_group_id? is_screen? machine_has_type? machine_has_dev?',
  page<PickupCodeRecord>('self_code', 'orders_out'),
)
/** `shopp_arr`: the goods, as JSON. `stock_json`: the amount from each lane, as JSON. */
export const createOfflineCard = post(
  '/nomall/machine/machine_remote_control',
  'code vali_time goods_num? channel_name? shopp_arr? stock_json? type:7 style:2',
)
/** The choices that a milk tea offers. `type`: the default level. `opt` 1: the customer may change it. */
export interface DrinkChoice {
  add: { goods_title: string; channel_id: Id; goods_id: Id; channel_name: string }[]
  /** The maximum number of add-ons. */
  coll_set: number
  sweet?: { type: number; opt: number }
  temp?: { type: number; opt: number }
}
export const getRecipeDetail = read('/tea', 'req_type:gen_goods_detail cate_id', one<DrinkChoice>({ add: aList }))
/** Makes codes void. `id`: the codes, joined by commas. */
export const changeOfflineCard = post('/nomall/cardc/set', 'id state=3')

// Unused from here on
/** The older list of members. For `req_type` 1 and 4 its rows are encrypted. */
export const getUserList = read(
  '/nomall/coupon/user_list',
  'agent_id req_type page keywords card_level sex date register_date',
)
/** `on_off` and `ic_on_off`: 1 on, 2 off. Omitted fields stay unchanged. */
export const setPwdAndIC = put('/nomall/coupon/saveUserInfo', 'uid agent_id on_off? password? ic_on_off? ic_card?')
export const addBlackList = post('/nomall/agent/addBlacklist', 'agent_id uid blacklist_reason')
export const addVipCard = post(
  '/nomall/coupon/card_add',
  'agent_id level_id level_name level_time level_old_id level_set level_discount level_text',
)
export const delVipCard = post('/nomall/coupon/card_status', 'level_id status')
