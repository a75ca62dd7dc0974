import type { CollocationRecord } from './drinks'
import { aList, isNothing, neededNumber, nullable, optional, recordsOf } from './oddReplies'
import { list, listWith, one, post, put, read } from './operation'
import type { Amount, Id, Joined } from './records'
import { uploads } from './uploads'

/** When an advert shows. Both dates "0000-00-00": no limit; from 00:00:00 to 23:59:59: all day. */
interface AdvertPeriod {
  advert_start_date: string
  advert_end_date: string
  advert_start_time: string
  advert_end_time: string
}
/** A plan or a photo ad as the list shows it. */
export interface AdvertRecord extends AdvertPeriod {
  advert_id: Id
  advert_title: string
  /** 1 picture, 2 video. */
  advert_style: number
  /** 1 not yet put in, 2 running, 3 expired, 4 paused. */
  advert_state: number
  /** Priority; no two adverts of the operator share one. */
  advert_first: number
  machine_num: number
  source_num: number
}
/** One advert for its editor. */
export interface AdvertDetail extends AdvertPeriod {
  advert_title: string
  advert_style: number
  /** How many seconds each picture stays; 0 for a video. */
  advert_banner_time: Amount
  /** 1 standby, 2 home and 3 making window of the machine's app, from 4 on the consumers' mini-program. */
  advert_site: number
  /** 7 every day, 1 to 6 Monday to Saturday, 0 Sunday. */
  advert_cycle: Joined
  advert_first: number
  machine_id: Id[]
  source_id: Id[]
}
/** Every plan, or with `advert_type` 1 every photo ad; `first` are the priorities in use. State 0: there is none. */
export const getAdvertisingList = read(
  '/nomall/source/advert_list',
  'agent_id advert_type=0',
  listWith<AdvertRecord, { first: number[] }>({ first: aList }),
)
/** They have to come, joined or as a list, which as a text is joined; either may be empty. */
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
/** `advert_id` 0 creates one. */
export const addAdvertising = post(
  '/nomall/source/advert_create',
  'advert_agent_id advert_id advert_title advert_style advert_banner_time advert_site advert_start_date advert_end_date advert_start_time advert_end_time advert_cycle advert_first advert_machine_id advert_source_id advert_type=0',
)
/** `status`: 2 put in, 4 pause, -1 delete. */
export const changeAdvertisingState = post('/nomall/source/advert_del', 'advert_id status')

/** A picture or a video that adverts are made of. */
export interface MaterialRecord {
  source_id: Id
  /** 1 picture, 2 video. */
  source_type: number
  source_path: string
}
export const getMaterialList = read('/nomall/source/index', 'agent_id', list<MaterialRecord>())
/** Stores the file of a material; gives its path. `onSent` hears how much of it has left, from 0 to 1. */
export const uploadMaterial = (file: File, onSent: (share: number) => void) => uploads(file, undefined, onSent)
/** `url` names the stored files, joined by commas; `type`: 1 pictures, 2 a video. */
export const addMaterial = post('/nomall/source/source_create', 'type agent_id url')
export const delMaterial = post('/nomall/source/source_del', 'agent_id source_id')

/** One goods shown on one machine's screen; its period reads like an advert's. */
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
  /** As of an advert. */
  picture_state: number
}
export interface ProductPushDetail extends ProductPush {
  picture_cycle: Joined
  picture_machine_id: Id
  /** The material, and its path; 0: none. */
  picture_source_id: Id
  url_path: string
  /** The `coll_goods_id` of the pushed drink. */
  picture_goods_id: Id
}
/** `state` is the position of the list's tab. Ten a page. */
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
/** The push, and the drinks of its machine. */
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
/** `status` as of an advert. */
export const goodsPushUpdateStatus = post('/nomall/source/advert_picture_del', 'picture_id status')

/** `push_image`: path of the poster's background. `getPromotionConfig` reads the settings back. */
export const updatePromotionConfig = put('/new_admin/config/update', 'agent_id point push_point push_image')

/** The points that a member gets for bringing in another one. */
export interface ReferralRecord {
  member_id: Id
  member_name: string
  member_card: string
  member_point: Amount
  /** Who brought the member in. */
  sp_member_id: Id
  sp_member_name: string
  create_date: string
}
/** Both days, or neither. */
export const getPromotionList = read(
  '/new_admin/spread/list',
  'agent_id keyword begin_time end_time page',
  list<ReferralRecord>(),
)
