import { aList, needed, nullable, optionalRows } from './oddReplies'
import { link, list, listWith, one, post, put, read, shaped } from './operation'
import type { Amount, Id, Joined } from './records'

export interface CouponRecord {
  coupon_id: Id
  /** The content of an online coupon's QR code. */
  coupon_code: string
  coupon_title: string
  /** 0 online, 1 offline. */
  coupon_online: number
  /** 1 not started, 2 running, 3 expired, 4 paused, 5 ended. */
  coupon_state: number
  /** The value of the orders that used the coupon. */
  coupon_money: Amount
  /** The validity, in words. */
  coupon_use_time: string
  /** The discount and the minimum order, in words. */
  coupon_door_discount: string
  /** The number of coupons, the used ones, and the percentage used. */
  coupon_num: Amount
  coupon_stock_use: Amount
  coupon_stock_rate: Amount
  coupon_create_time: string
  /** How many coupons members have received. */
  received: Amount
}
/** An empty page ends the list. */
export const getCouponListNew = read(
  '/new_admin/coupon/list',
  'agent_id page keyword begin_time= end_time=',
  list<CouponRecord>(),
)
/** `cycle`: days of validity after receipt; 0: valid from `time_start` to `time_end`. `door`: the minimum order. */
export const createCoupon = post(
  '/new_admin/coupon/create',
  'title online cycle time_start time_end door discount num limit agent_id',
)
export const getCouponInfo = read(
  '/new_admin/coupon/info',
  'id',
  one<{ coupon_title: string; coupon_limit?: number }>({ coupon_title: nullable('') }),
)
/** `num`: how many coupons to add. */
export const updateCoupon = post('/new_admin/coupon/update', 'id title num limit')
export const stopCoupon = post('/new_admin/coupon/cope', 'id agent_id')
/** The address of a file with an offline coupon's codes. */
export const downloadCoupon = read('/new_admin/coupon/load', 'id agent_id', link())

const coupons = '/nomall/Coupon/index'
export interface CouponStock {
  coupon_id: Id
  coupon_title: string
  /** Days of validity after receipt. 0: the two dates apply. */
  coupon_cycle: number
  coupon_time_start: string
  coupon_time_end: string
  coupon_stock: Amount
}
export const checkCoupon = read(coupons, 'req_type:2 coupon_id', one<CouponStock>())
export const changeCouponStock = put(coupons, 'req_type:5 coupon_id coupon_stock')

/** A promotion, or a gift to new users or after a purchase. */
export interface ActivityRecord {
  active_id: Id
  active_title: string
  /** 1 not started, 2 running, 3 expired, 4 paused. */
  active_state: number
  /** First and last day. Both "0000-00-00": no limit. */
  active_time_start: string
  active_time_end: string
  /** The time of day. 00:00:00 to 23:59:59: all day. */
  active_spot_start: string
  active_spot_end: string
  /** The priority, unique among promotions. */
  active_first: number
  /** 1 machines, 2 communities (neighbourhoods with a shop of their own). */
  active_range: number
  /** How many machines or communities take part. */
  count: number
}
export interface ActivityDetail extends Omit<ActivityRecord, 'active_state' | 'count'> {
  /** The title in the second language. */
  active_alias_title: string
  /** The kind of minimum in `active_door`, such as money or pieces. Gifts and promotions number these kinds differently. */
  active_door_type: number
  active_door: Amount
  /**
   * The kind of `active_discount`: 1 price in tenths (8.5 saves 15 %), 2 money off, 3 free pieces, 4 the n-th piece at half price.
   */
  active_type: number
  active_discount: Amount
  /** The weekdays: 7 every day, 1 to 6 Monday to Saturday, 0 Sunday. */
  active_cycle: Joined
  /** How often a member can take part: 1 unlimited, 2 `active_limit` times in total or, if `active_day` is 1, per day. */
  active_style: number
  active_limit: number
  active_day: number
  /** The ids of its machines or communities. */
  detail: Id[]
  goods: Id[]
  coupon: { coupon_id: Id; coupon_title: string }[]
}
const activities = '/nomall/Active/index'
/** `active_id` 0 creates an activity. `type`: 1 promotion, 2 gift to new users, 3 gift after a purchase. */
export const setActive = post(
  activities,
  'req_type:1 active_id active_title active_door_type? active_door? active_type? active_discount? active_time_start active_time_end active_spot_start? active_spot_end? active_cycle? active_first? active_agent_id active_machine_id active_style? active_day? active_limit? active_goods_id? active_range type=1 coupon_id? active_alias_title?',
)
export const checkActive = read(
  activities,
  'req_type:2 active_id',
  one<ActivityDetail>('active_alias_title', {
    active_time_start: nullable(''),
    active_time_end: nullable(''),
    active_range: nullable(1),
    detail: aList,
    goods: aList,
    coupon: optionalRows({ coupon_id: needed }),
  }),
)
/** Returns 20 a page. `first`: the priorities in use. */
export const getActive = read(
  activities,
  'req_type:3 active_agent_id page state keywords type=1',
  shaped(
    listWith<ActivityRecord, { first: number[]; count: number }>({ first: aList }),
    ({ rows, first = [], count = 0 }) => ({
      rows,
      first,
      count,
    }),
  ),
)
/** `status`: 2 starts, 4 pauses, -1 deletes. */
export const changeActiveState = post(activities, 'req_type:4 active_id status')

// Unused from here on
export const changeCoupon = post(
  coupons,
  'req_type:1 coupon_id coupon_title coupon_type coupon_discount coupon_door coupon_time_start coupon_time_end coupon_cycle coupon_stock coupon_agent_id coupon_limit place_id',
)
export const delCoupon = post(coupons, 'req_type:3 coupon_id')
/** `coupon_state`: 2 starts, 4 pauses. */
export const putInCoupon = put(coupons, 'req_type:4 coupon_id coupon_state')
export const getCouponList = read(coupons, 'req_type:7 coupon_agent_id page keywords state')
