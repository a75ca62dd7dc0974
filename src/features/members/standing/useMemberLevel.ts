import { reactive, toRef } from 'vue'
import { changeUserDetail, getVipCardList } from '@/api/members'
import type { Id } from '@/api/records'
import { dayOf, openDay } from '@/domain/dates'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isMainAccount } from '@/session/permission'
import { useSave } from '@/shared/page/useSave'
import { useLevelChoice } from '../useLevelChoice'

const none = 0

/** The level of a member and how long it is valid, as the address brings them and as they shall be. */
export function useMemberLevel() {
  const query = usePageQuery()
  const user_id = query.text('user_id')
  const day = (name: string) => query.text(name)?.split(' ')[0] || openDay
  const today = dayOf()
  const before = { level: query.number('vip_card_id') ?? none, since: day('before_time'), until: day('last_time') }
  const form = reactive({
    level: before.level as Id,
    forever: before.until === openDay,
    until: before.until === openDay ? today : before.until,
    reason: '',
  })

  const level = useLevelChoice(
    toRef(form, 'level'),
    () => getVipCardList({ state: 0 }),
    () => [{ level_id: none, level_name: t('own.vipDetail.noLevel') }],
  )
  if (user_id) void level.read()

  /** A level with its last day, for the question. */
  function named(id: Id, until: string): string {
    if (!Number(id)) return t('own.vipDetail.noLevel')
    const name = level.levels.value.find(({ level_id }) => sameId(level_id, id))?.level_name ?? id
    return `${name} · ${until === openDay ? t('pages.market.foreverValid').trim() : until}`
  }

  const { save, busy, maySave, faults } = useSave({ may: isMainAccount, about: ['level', user_id ?? ''] })
  function confirm() {
    const until = form.forever ? openDay : form.until
    return save({
      checks: [!form.reason && { text: t('own.vipDetail.reasonTip'), at: 'reason' }],
      question: t('own.vipDetail.ifChangeLevel', {
        before: named(before.level, before.until),
        after: named(level.toSave(), until),
      }),
      indicator: 'mask',
      moves: true,
      send: () =>
        changeUserDetail({
          user_id,
          type: 1,
          log_before: before.level,
          log_after: level.toSave(),
          log_time_before: before.since === openDay ? today : before.since,
          log_time_after: until,
          log_remark: form.reason,
        }),
      done: t('tips.changeSuccess'),
      refused: t('tips.changeError'),
      backAfter: 700,
    })
  }
  return {
    user_id,
    form,
    level,
    busy,
    maySave,
    faults,
    confirm,
  }
}
