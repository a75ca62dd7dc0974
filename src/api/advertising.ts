import type { CollocationRecord } from './drinks'
import { aList, isNothing, neededNumber, nullable, optional, recordsOf } from './oddReplies'
import { list, listWith, one, post, put, read } from './operation'
import type { Amount, Id, Joined } from './records'
import { uploads } from './uploads'

/** When an advert shows. Both dates "0000-00-00": no limit. 00:00:00 to 23:59:59: all day. */
interface AdvertPeriod {
  advert_start_date: string
  advert_end_date: string
  advert_start_time: string
  advert_end_time: string
}
export interface AdvertRecord extends AdvertPeriod {
  advert_id: Id
  advert_title: string
  /** 1 picture, 2 video. */
  advert_style: number
  /** 1 not started, 2 running, 3 expired, 4 paused. */
  advert_state: number
  /** The priority, unique among the operator's adverts. */
  advert_first: number
  /** The number of machines, and of pictures or videos. */
  machine_num: number
  source_num: number
}
export interface AdvertDetail extends AdvertPeriod {
  advert_title: string
  advert_style: number
  /** Seconds per picture, 0 for a video. */
  advert_banner_time: Amount
  /** 1 to 3: on the machine's screen (standby, home, preparation). 4 and above: in the customers' mini-program. */
  advert_site: number
  /** The weekdays: 7 every day, 1 to 6 Monday to Saturday, 0 Sunday. */
  advert_cycle: Joined
  advert_first: number
  machine_id: Id[]
  /** The ids of its pictures, or of its video. */
  source_id: Id[]
}
/** `advert_type`: 0 ad plans (pictures or videos), 1 photo ads (in the mini-program). `first`: the priorities in use. */
export const getAdvertisingList = read(
  '/nomall/source/advert_list',
  'agent_id advert_type=0',
  listWith<AdvertRecord, { first: number[] }>({ first: aList }),
)
/** Ids arrive as an array or joined by commas. Throws if the field is missing. */
function idsOf(came: unknown): Id[] {
  if (came === undefined) throw new TypeError('no ids')
  return isNothing(came) ? [] : String(came).split(',').filter(Boolean)
}
export const checkAdvertising = read(
  '/nomall/source/advert_select',
  'advert_id',
  one<AdvertDetail>({
    advert_start_date: nullable(''),
    advert_end_date: nullable(''),
    advert_start_time: nullable(''),
    advert_end_time: nullable(''),
    advert_cycle: nullable(''),
    advert_site: neededNumber,
    advert_first: neededNumber,
    machine_id: idsOf,
    source_id: idsOf,
  }),
)
/** `advert_id` 0 creates an advert. */
export const addAdvertising = post(
  '/nomall/source/advert_create',
  'advert_agent_id advert_id advert_title advert_style advert_banner_time advert_site advert_start_date advert_end_date advert_start_time advert_end_time advert_cycle advert_first advert_machine_id advert_source_id advert_type=0',
)
/** `status`: 2 starts, 4 pauses, -1 deletes. */
export const changeAdvertisingState = post('/nomall/source/advert_del', 'advert_id status')

/** A picture or video for adverts. */
export interface MaterialRecord {
  source_id: Id
  /** 1 picture, 2 video. */
  source_type: number
  source_path: string
}
export const getMaterialList = read('/nomall/source/index', 'agent_id', list<MaterialRecord>())
/** Returns the stored file's path. `onSent` receives the progress, from 0 to 1. */
export const uploadMaterial = (file: File, onSent: (share: number) => void) => uploads(file, undefined, onSent)
/** `url` joins the paths of the stored files by commas. `type`: 1 pictures, 2 a video. */
export const addMaterial = post('/nomall/source/source_create', 'type agent_id url')
export const delMaterial = post('/nomall/source/source_del', 'agent_id source_id')

/** Advertises one drink on one machine's screen. Its period works as in `AdvertPeriod`. */
interface ProductPush {
  picture_title: string
  picture_start_date: string
  picture_end_date: string
  picture_start_time: string
  picture_end_time: string
  picture_first: number
}
export interface ProductPushRecord extends ProductPush {
  picture_id: Id
  /** As `advert_state`. */
  picture_state: number
}
export interface ProductPushDetail extends ProductPush {
  picture_cycle: Joined
  picture_machine_id: Id
  /** The id and the path of its picture. Id 0: none. */
  picture_source_id: Id
  url_path: string
  /** The `coll_goods_id` of the advertised drink. */
  picture_goods_id: Id
}
/** Returns 10 a page. `state`: 0 all, otherwise as `picture_state`. */
export const goodsPushList = read(
  '/nomall/source/advert_picture_list',
  'agent_id state page',
  list<ProductPushRecord>(),
)
const pushDetail = one<ProductPushDetail>({
  picture_start_date: nullable(''),
  picture_end_date: nullable(''),
  picture_start_time: nullable(''),
  picture_end_time: nullable(''),
  picture_cycle: nullable(''),
  picture_first: neededNumber,
  picture_machine_id: nullable(''),
  picture_goods_id: nullable(''),
  picture_source_id: optional(0),
})
export const goodsPushInfo = read('/nomall/source/advert_picture_select', 'picture_id', {
  from(body) {
    const push = pushDetail.from(body)
    const goods = body.data?.goods as { detail?: unknown } | null | undefined
    return push && { push, drinks: recordsOf<CollocationRecord>(goods?.detail) }
  },
})
export const goodsPushUpdate = post(
  '/nomall/source/advert_picture_create',
  'picture_id picture_title picture_start_date picture_end_date picture_start_time picture_end_time picture_cycle picture_first picture_machine_id picture_goods_id picture_agent_id picture_source_id',
)
/** `status`: as for `changeAdvertisingState`. */
export const goodsPushUpdateStatus = post('/nomall/source/advert_picture_del', 'picture_id status')

/** Saves a `PromotionConfig`: the reward for referrals. */
export const updatePromotionConfig = put('/new_admin/config/update', 'agent_id point push_point push_image')

/** A referred member, and the points for the referral. */
export interface ReferralRecord {
  member_id: Id
  member_name: string
  member_card: string
  member_point: Amount
  /** The member who made the referral. */
  sp_member_id: Id
  sp_member_name: string
  create_date: string
}
/** Pass both `begin_time` and `end_time`, or neither. */
export const getPromotionList = read(
  '/new_admin/spread/list',
  'agent_id keyword begin_time end_time page',
  list<ReferralRecord>(),
)
