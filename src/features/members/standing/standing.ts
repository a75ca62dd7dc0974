import type { MemberDetail } from '@/api/members'
import type { Id } from '@/api/records'
import { dayOf, openDay } from '@/domain/dates'
import { t } from '@/language'
import { isOwner } from '@/session/permission'

/** A member's level; `id` 0: none. */
export interface Standing {
  id: Id
  name: string
  /** First and last day; `openDay`: no limit. */
  since: string
  until: string
}

/** What was changed by hand at a member, as the server tells it apart. */
export const logged = { level: 1, balance: 2 }
/** Why a member has the money that he has is the owner's business, as changing it is. */
export const mayReadLog = (type: number | undefined): boolean => type === logged.level || isOwner()

/** The level that a member has by now. */
export function standingOf({ card_level_id, card_name, time }: MemberDetail): Standing {
  const today = dayOf()
  // Without a limit it is one word; who never had a level has none.
  const [since, until] = (time || `${today},${today}`).split(',').map(moment => moment.trim().split(' ')[0])
  return {
    id: card_level_id || 0,
    name: card_name,
    since: (until && since) || openDay,
    until: until || openDay,
  }
}

/** A level with its last day. */
export const levelText = ({ id, name, until }: Omit<Standing, 'since'>): string =>
  Number(id)
    ? `${name || id} · ${until === openDay ? t('pages.market.foreverValid').trim() : until}`
    : t('own.vipDetail.noLevel')
