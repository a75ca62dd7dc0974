import { computed } from 'vue'
import { getUserCoupon, getUserDetail, type MemberDetail, type MemberRecord } from '@/api/members'
import { orNone } from '@/api/operation'
import { dayOf } from '@/domain/dates'
import { t } from '@/language'
import { nav, onPageShow, usePicking, usePageQuery } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { useReading } from '@/shared/page/useReading'
import { useRecord } from '@/shared/page/useRecord'
import { useRowActions } from '@/shared/page/useRowActions'
import { logTypes, mayReadLog } from '../standing/standing'
import { nameOf } from './useMembers'

/** Only the owner can change these. Each change is logged with its reason. */
export const changeable = {
  level: {
    title: 'own.vipDetail.memberLevel',
    adjust: 'own.vipDetail.adjust',
    editor: 'managementItem_7/userDetail/vipDetail',
    log: 'own.adjustRecord.levelRecord',
    type: logTypes.level,
  },
  balance: {
    title: 'own.userList.balance',
    adjust: 'own.balanceDetail.adjust',
    editor: 'managementItem_7/userDetail/balanceDetail',
    log: 'own.adjustRecord.balanceRecord',
    type: logTypes.balance,
  },
} as const
type Changeable = (typeof changeable)[keyof typeof changeable]

export function useMember() {
  const user_id = usePageQuery().text('user_id')
  /** The list's data, unless the browser has reloaded the page. */
  const { given } = usePicking<MemberRecord, never>()
  const coupons = useReading(() => orNone(getUserCoupon({ user_id }), []), { keeps: true })
  const {
    value: member,
    failed,
    read,
    scroll,
  } = useRecord(() => {
    void coupons.read()
    const detail = getUserDetail({ user_id })
    return given ? orNone<MemberDetail | undefined>(detail, undefined) : detail
  })
  if (user_id) onPageShow(() => void read())

  const name = computed(() => (given && nameOf(given)) || member.value?.name)
  const { sheet, openerOf } = useRowActions<Changeable>(
    ({ title }) => t(title),
    ({ adjust, editor, log, type }) => [
      isOwner() && { title: t(adjust), run: () => nav.open(editor, { user_id }, { name: name.value }) },
      mayReadLog(type) && {
        title: t(log),
        run: () => nav.open('managementItem_7/userDetail/adjustRecord', { user_id, type }, { name: name.value }),
      },
    ],
  )

  return {
    user_id,
    given,
    /** Undefined if the server returns no details. Then only `given` is known. */
    member,
    name,
    balance: computed(() => (member.value?.balance === undefined ? given : member.value)?.balance),
    // A failed reload hides the data, which may be stale.
    scroll: computed(() => (failed.value ? { ...scroll.value, status: 'failed' as const } : scroll.value)),
    coupons,
    sheet,
    openerOf,
    /** Opens the purchases of the last 30 days: today's alone rarely explain a balance. */
    openPurchases() {
      const first = new Date()
      first.setDate(first.getDate() - 29)
      const given = { name: name.value, range: { first: dayOf(first), last: '' } }
      void nav.open('managementItem_7/userDetail/consumeRecord', { user_id }, given)
    },
  }
}
