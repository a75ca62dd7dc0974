import type { MemberDetail } from '@/api/members'
import type { Id } from '@/api/records'
import { dayOf, openDay } from '@/domain/dates'
import { t } from '@/language'
import { isOwner } from '@/session/permission'

/** A member's level. `id` 0: none. */
export interface MemberLevel {
  id: Id
  name: string
  /** First and last day; `openDay`: no limit. */
  since: string
  until: string
}

/** The kinds of logged changes, by the server's numbers. */
export const logTypes = { level: 1, balance: 2 }
/** Only the owner may see the logged changes of balances. */
export const mayReadLog = (type: number | undefined): boolean => type === logTypes.level || isOwner()

export function levelOf({ card_level_id, card_name, time }: MemberDetail): MemberLevel {
  const today = dayOf()
  // `time` is "first day,last day", or one word if there is no limit. It is empty if the member never had a level.
  const [since, until] = (time || `${today},${today}`).split(',').map(moment => moment.trim().split(' ')[0])
  return {
    id: card_level_id || 0,
    name: card_name,
    since: (until && since) || openDay,
    until: until || openDay,
  }
}

export const levelText = ({ id, name, until }: Omit<MemberLevel, 'since'>): string =>
  Number(id)
    ? `${name || id} · ${until === openDay ? t('pages.market.foreverValid').trim() : until}`
    : t('own.vipDetail.noLevel')
