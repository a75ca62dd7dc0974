import type { CandyRecord, CollocationRecord } from '@/api/drinks'
import type { Id } from '@/api/records'
import { baseUrl, imgUrl } from '@/deployment'
import { t } from '@/language'
import type { ListedDrink } from '@/shared/lanes/drinkTile'

/** An ice cream or a cotton candy that a machine makes from several of its lanes. */
export interface Mix extends ListedDrink {
  /** 0: the machine came with it. */
  id: Id
  /** Of an ice cream: the ids of its lanes, and the path of its picture. */
  lanes?: string[]
  cover?: string
}

/** Whether the operator has set it up. Mixes that the machine came with are read-only. */
export const isOwn = ({ id }: Pick<Mix, 'id'>): boolean => Number(id) !== 0

/** Pictures of mixes that the machine came with are on the platform's server, `baseUrl`. */
export const pictureOf = (cover: string, own: boolean): string => cover && (own ? imgUrl : baseUrl) + cover

export function iceCreamMix(record: CollocationRecord, at: number): Mix {
  const own = isOwn({ id: record.cate_id })
  const cover = own ? record.cate_pic || '' : `/tolvoImg/collocate_${at + 1}.png`
  return {
    id: record.cate_id,
    lanes: String(record.channel_id).split(','),
    cover,
    title: record.cate_title,
    picture: pictureOf(cover, own),
    retail: record.money ?? 0,
    discount: record.promotion_money ?? 0,
    member: record.member_money ?? 0,
  }
}

export function candyMix(record: CandyRecord): Mix {
  const good = Number(record.state) !== 0
  return {
    id: record.id,
    title: record.coll_title,
    picture: pictureOf(record.coll_pic || '', true),
    retail: record.money,
    discount: record.promotion_money,
    member: record.member_money,
    state: { good, text: t(good ? 'common.normal' : 'common.abnormal') },
  }
}
