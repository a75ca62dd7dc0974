import { computed, toRef } from 'vue'
import { changeUserDetail, getUserDetail, getVipCardList } from '@/api/members'
import { orNone } from '@/api/operation'
import type { Id } from '@/api/records'
import { dayOf, openDay } from '@/domain/dates'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { useEditor } from '@/shared/page/useEditor'
import { byMeaning } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { useLevelChoice } from '../useLevelChoice'
import { levelText, levelOf, type MemberLevel } from './standing'

export function useMemberLevel() {
  const query = usePageQuery()
  const user_id = query.text('user_id')
  const typed = useForm(
    { level: 0 as Id, validity: { forever: false, /** '' is today. */ until: '' }, reason: '' },
    { validity: byMeaning(({ forever, until }) => !forever && until) },
  )
  const form = typed.values
  const {
    value: member,
    scroll,
    foot,
    faults,
    save,
  } = useEditor({
    form: typed,
    load: () => getUserDetail({ user_id }),
    fill(now) {
      const { id, until } = levelOf(now)
      const forever = until === openDay
      return { level: id, validity: { forever, until: forever ? '' : until } }
    },
    isNew: !user_id,
    may: isOwner,
    record: ['level', user_id ?? ''],
    called: (): string | undefined => member.value?.name,
  })
  const before = computed((): MemberLevel =>
    member.value ? levelOf(member.value) : { id: 0, name: '', since: openDay, until: openDay },
  )

  const level = useLevelChoice(
    toRef(form, 'level'),
    () => orNone(getVipCardList({ state: 0 }), []),
    others => {
      const { id, name } = before.value
      const none = { level_id: 0, level_name: t('own.vipDetail.noLevel') }
      // An empty list may be a refusal, so the member can at least keep his level.
      return others.length || !Number(id) ? [none] : [none, { level_id: id, level_name: name || String(id) }]
    },
  )
  if (user_id) void level.read()

  /** The new level. */
  function after(): Omit<MemberLevel, 'since'> {
    const id = level.toSave()
    const name = level.levels.value.find(({ level_id }) => sameId(level_id, id))?.level_name ?? before.value.name
    return { id, name, until: form.validity.forever ? openDay : form.validity.until || dayOf() }
  }
  const confirm = () =>
    save({
      checks: () => [!form.reason && { text: t('own.vipDetail.reasonTip'), at: 'reason' }],
      question: () => t('own.vipDetail.ifChangeLevel', { before: levelText(before.value), after: levelText(after()) }),
      indicator: 'mask',
      moves: true,
      send: () =>
        changeUserDetail({
          user_id,
          type: 1,
          log_before: before.value.id,
          log_after: after().id,
          log_time_before: before.value.since === openDay ? dayOf() : before.value.since,
          log_time_after: after().until,
          log_remark: form.reason,
        }),
      done: t('tips.changeSuccess'),
      refused: t('tips.changeError'),
      backAfter: 700,
    })
  return { user_id, member, form, level, scroll, foot, faults, confirm }
}
