/*
 * Loads and searches the members, and builds the actions of each row: opening the member's page,
 * blocking or unblocking, and showing the invitation picture. Blocking goes through a save that
 * asks first and then reloads the list, so the rows and their actions follow the server's state.
 * The picture is read separately, and has its own flag for being shown. The helpers for names and
 * states are exported so that other pages treat a member alike.
 */
import { ref } from 'vue'
import { addToBlacklist, getPromotionConfig, getUserListNew, removeBlacklist, type MemberRecord } from '@/api/members'
import { question, t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { usePagedList } from '@/shared/page/usePagedList'
import { useReading } from '@/shared/page/useReading'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'
import { memberTitle } from '../memberName'

const states = { normal: 1, blacklisted: 2 }
export const isBlacklisted = ({ state }: MemberRecord): boolean => Number(state) === states.blacklisted
/**
 * An empty nickname counts as missing, hence `||` instead of `??`. The result can still be empty;
 * `titleOf` then shows the id.
 */
export const nameOf = ({ login_nickname, name }: MemberRecord): string => login_nickname || name
export const titleOf = (member: MemberRecord): string => memberTitle(nameOf(member), member.user_id)

export function useMembers() {
  const list = usePagedList({
    load: (page, keyword) => getUserListNew({ page, keyword }),
    endsOn: 'empty',
    // A row has two ids: `id` identifies it here and in the requests that block, while `user_id`
    // opens the member's page.
    idOf: member => member.id,
  })
  onPageShow(() => void list.reload())

  const { save } = useSave({ may: 'asBlackList', changed: () => list.reload({ changed: true }) })
  // `isBlocked` is the present state, not the wanted one: true unblocks the member, false blocks
  // him. Only blocking is marked as dangerous.
  const block = (member: MemberRecord, isBlocked: boolean) =>
    save({
      called: titleOf(member),
      rows: [member.id],
      question: isBlocked ? t('own.blackList.ifRemove') : question('own.userList.addBlacklist'),
      danger: !isBlocked,
      indicator: true,
      send: () => (isBlocked ? removeBlacklist : addToBlacklist)({ id: member.id }),
      done: t(isBlocked ? 'own.blackList.removeSuccess' : 'own.userList.addBlacklistSuccess'),
    })

  const referral = useReading(() => getPromotionConfig(), { keeps: true })
  const showsReferral = ref(false)
  function showReferral() {
    // Not awaited, so the picture's dialog opens at once, and a failed reading can be retried
    // inside it.
    void referral.read()
    showsReferral.value = true
  }

  const { sheet, openerOf } = useRowActions<MemberRecord>(
    titleOf,
    member => [
      {
        title: t('own.pageTitles.userDetail'),
        right: 'memberSearch',
        // The whole record goes along, so that the page can show it when the server returns no
        // details.
        run: () => nav.open('managementItem_7/userDetail/userDetail', { user_id: member.user_id }, member),
      },
      Number(member.state) === states.normal && {
        title: t('own.userList.addBlacklist'),
        right: 'asBlackList',
        danger: true,
        run: () => block(member, false),
      },
      isBlacklisted(member) && { title: t('blackList.btn'), right: 'asBlackList', run: () => block(member, true) },
      { title: t('operate.promoteQrcode'), right: 'promoteQrcode', run: showReferral },
    ],
    row => row.id,
  )
  return { ...list, sheet, openerOf, referral, showsReferral }
}
