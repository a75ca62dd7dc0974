import { computed } from 'vue'
import { getUserCoupon, getUserDetail, type MemberRecord } from '@/api/members'
import { orNone } from '@/api/operation'
import { dayOf } from '@/domain/dates'
import { t } from '@/language'
import { nav, onPageShow, useAsker, usePageQuery } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { useReading } from '@/shared/page/useReading'
import { useRecord } from '@/shared/page/useRecord'
import { useRowActions } from '@/shared/page/useRowActions'

/** One member as he stands by now, and the ways to his balance, his level and what he bought. */
export function useMember() {
  const user_id = usePageQuery().text('user_id')
  /** What the list alone knows; missing after a reload. */
  const { given } = useAsker<MemberRecord, never>()
  const coupons = useReading(() => orNone(getUserCoupon({ user_id }), []), { keeps: true })
  const {
    value: member,
    failed,
    read,
    scroll,
  } = useRecord(() => {
    void coupons.read()
    return getUserDetail({ user_id })
  })
  if (user_id) onPageShow(() => void read())

  const log = (type: number) => nav.open('managementItem_7/userDetail/adjustRecord', { user_id, type })
  const { sheet, open } = useRowActions<'level' | 'balance'>(
    what => t(what === 'level' ? 'own.vipDetail.memberLevel' : 'own.userList.balance'),
    what =>
      what === 'level'
        ? [
            isOwner() && {
              title: t('own.vipDetail.adjust'),
              run: () => nav.open('managementItem_7/userDetail/vipDetail', { user_id }),
            },
            { title: t('own.adjustRecord.levelRecord'), run: () => log(1) },
          ]
        : [
            isOwner() && {
              title: t('own.balanceDetail.adjust'),
              run: () => nav.open('managementItem_7/userDetail/balanceDetail', { user_id }),
            },
            { title: t('own.adjustRecord.balanceRecord'), run: () => log(2) },
          ],
  )

  return {
    user_id,
    given,
    member,
    // What can't be read anew may have been changed since.
    scroll: computed(() => (failed.value ? { ...scroll.value, face: 'failed' as const } : scroll.value)),
    coupons,
    sheet,
    open,
    /** Whoever asks why a balance is what it is rarely means today alone. */
    openPurchases() {
      const first = new Date()
      first.setDate(first.getDate() - 29)
      void nav.open('managementItem_7/userDetail/consumeRecord', { user_id }, { first: dayOf(first), last: dayOf() })
    },
  }
}
